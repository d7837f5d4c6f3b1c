using System.Text;
using DALU2;
using DALU2.Live;
using DALU2.Live.CameraShot;
using DALU2.Live.Character;
using DaluFramework;
using Engine;
using Tavit;
using Vemlo;
using Vemlo.Tables;
using Xunit;
using Character = Vemlo.Character;

namespace Tests.App.Stage;

/// <summary>The real stage with instructors who are little more than a skeleton.</summary>
public sealed class StageTests : SmallGame
{
    const string Body = """
        <Object name="Body">
          <Animator /> <SpringManager /> <DrivenKeyController /> <Object name="MODEL"> <Object name="M_Mth_B_Def"> <SkinnedRenderer /> </Object> </Object>
          <Object name="Reference"> <Object name="Hips" LocalPosition="1,0.9,2"> <Object name="Spine"> <Object name="Spine1">
            <Object name="Spine2"> <Object name="Spine3"> <Object name="Neck">
              <Object name="Head" LocalPosition="0,0.6,0" />
            </Object> </Object> </Object>
          </Object> </Object> </Object> </Object>
        </Object>
        """;

    /// <summary>The cameras, without the stadium that they see.</summary>
    const string Picture = """
        <Object name="StagePicture">
          <LiveMainCameraEffect _spaceEffect="#effects" _bloomEffect="#effects" _opaqueCamera="#opaque" _transparentCamera="#opaque" />
          <LiveCameraManager /> <PictureWatch />
          <StageLooks _bloom="#effects" _softStage="#effects" _floorShadow="#effects">
            <_looks> <StageLook /> <StageLook /> <StageLook /> <StageLook /> <StageLook /> <StageLook /> </_looks>
          </StageLooks>
          <Object id="effects"> <LiveSpaceEffect _camera="#opaque" /> <LiveBloomEffect /> <SoftStage /> <FloorShadow /> </Object>
          <Object id="opaque"> <Camera /> </Object>
          <LiveShaderSettingManager />
          <Object name="Background"> <Object name="Unmirrored"> <Object name="Floor">
            <MeshRenderer /> <InstancedMaterialRendererGroup />
          </Object> <Object name="Masts" /> </Object> </Object>
          <Object name="Concert"> <Object name="Screens"> <Object name="BesideWords" /> </Object> </Object>
        </Object>
        """;

    static readonly Character Usual = new(1, AssetAddress: "small/usual"), Small = new(2, AssetAddress: "small/small"),
        Tall = new(3, AssetAddress: "small/tall"), Missing = new(4, AssetAddress: "small/missing");

    static readonly string[] Motions = ["nod", "wave", "lost"];

    readonly LiveSceneView stage;

    public StageTests()
    {
        Loop.Begin();
        Ship(new(
            new TalkAnimationTable([.. Motions.Select((m, i) => new TalkAnimation(i + 1, m, m, m == "wave", m, $"small/{m}"))]),
            new PropTable([new(1, "ball", "small/ball")]),
            new TalkPropAnimationTable([new(1, 2, 1, false, "wave", "small/ball/wave")])));
        Content.AddViews();
        var picture = new AssetPack();
        picture.Add("Live/DefaultLiveScene/Templates/StagePicture", AssetType.Markup, Encoding.UTF8.GetBytes(Picture));
        Resources.Add(picture);
        SmallHost.Instance.Offer(
            ("small/usual", Man(1, 1)), ("small/small", Man(.92f, 1.1f)), ("small/tall", Man(1.2f, 1)),
            ("small/nod_1", Clip("nod")), ("small/wave_1", Clip("wave")), ("small/wave_2", Clip("waving", loop: true)),
            ("small/ball", new Template("<Object name='Ball'><Animator /></Object>", "ball")), ("small/ball/wave_1", Clip("ball")));
        var loading = LiveSceneView.LoadAsync();
        Assert.True(loading.IsCompletedSuccessfully, $"{loading.Exception}");
        stage = loading.Result;
    }

    static LiveCostumeSet Man(float size, float head)
    {
        var sizes = new CharaScalerData
        {
            scaleEntries = [new() { name = "Reference", localScale = new(size) }, new() { name = "Head", localScale = new(head) }],
        };
        return new()
        {
            CharacterName = "Man", CostumeTemplate = new(Body, "body"),
            IntercomTemplate = new("<Object name='Headset'><MeshRenderer /></Object>", "headset"),
            BaseTemplate = new("<Object name='Man'><CharaScalerDataHolder charaScalerData='sizes' /></Object>", "head", new Sizes(sizes)),
        };
    }

    sealed class Sizes(DataAsset data) : IAssetSource
    {
        object? IAssetSource.Load(string name, Type type) => data;
    }

    static AnimationClip Clip(string name, bool loop = false) => new()
    {
        Name = name, Length = .5f, Loop = loop,
        Poses = [new("Reference/Hips", 2) { Positions = [new(1, .9f, 2), new(1, .9f, 2)] }],
    };

    CharacterView Instructor => LiveCharacterManager.Instance.GetCharacterView(0)!;

    async Task Show(Character character, string motion = "nod", LiveSceneType scene = LiveSceneType.Home)
    {
        Assert.True(await stage.LoadCharacter(character, motion));
        Loop.Step();
        stage.SetSceneType(scene);
        stage.UpdateSceneState();
        Loop.Step();
    }

    static void Run(double seconds)
    {
        for (int i = 0; i < seconds * 60; i++) Loop.Step();
    }

    [Theory]
    [InlineData(false, 1, .828, 2)]
    [InlineData(true, .92, .828, 1.84)]
    public async Task A_small_man_stands_on_the_floor_where_his_motion_wants_him(bool isFixed, double x, double y, double z)
    {
        await Show(Small);
        stage.Object.Find<Vemlo.LiveSceneManager>()!.SetCharacterPivotType(isFixed);
        Loop.Step();
        var hips = Instructor.GetBodyTransform("Hips")!.Position;
        Assert.True(Vector3.Distance(new((float)x, (float)y, (float)z), hips) < 1e-4f, $"His hips are at {hips}.");
        Assert.Equal(1.1f, Instructor.CharacterHead.LocalScale.X);
    }

    [Fact]
    public async Task The_camera_goes_with_the_instructors_size()
    {
        var asset = new LiveSceneSettingAsset
        {
            CameraState = new() { Position = new(0, 1, 2), FieldOfView = 30 },
            LargeCharacterCameraStateOffset = new() { Position = new(0, .1f, 0) },
            SmallCharacterCameraStateOffset = new() { Position = new(0, -.2f, 0) },
            VerticalLongCameraStateOffset = new() { FieldOfView = 8 },
            HorizontalLongCameraStateOffset = new() { FieldOfView = -4 },
        };
        (float Scale, float Aspect, float Height, float Angle)[] cases =
        [
            (1, 16 / 9f, 1, 30), (1.2f, 16 / 9f, 1.2f, 30), (.95f, 16 / 9f, .9f, 30),
            (1, 4 / 3f, 1, 38), (1, 1, 1, 38), (1, 2.1666667f, 1, 26),
        ];
        foreach (var (scale, aspect, height, angle) in cases)
        {
            var state = asset.For(scale, aspect);
            Assert.Equal(height, state.Position.Y, .0001);
            Assert.Equal(angle, state.FieldOfView, .001);
        }
        await Show(Usual);
        float usual = stage.GetCameraState(LiveSceneType.Home).Position.Z;
        await Show(Tall);
        Assert.True(stage.GetCameraState(LiveSceneType.Home).Position.Z > usual + .3f);
    }

    [Fact]
    public async Task Shots_lead_cameras_to_tall_men_and_a_cut_throws_no_hair_about()
    {
        var body = new CameraShotCharacterBodyData();
        body.SetCharacterBodyPosition(0, CharacterBodyType.Hip, new(1, .9f, 2));
        body.SetCharacterBodyPosition(0, CharacterBodyType.Head, new(1, 1.5f, 2));
        CameraShotAngle near = new() { CharacterIndices = [0], CameraShotCharacterBodyData = body, IsScaledByCharacter = true },
            high = new() { CharacterIndices = [0], CameraShotCharacterBodyData = body, Frame = 100, AdjustRate = 0, PositionOffset = new(0, 1, 0) },
            free = new() { PositionOffset = new(0, 0, 3) };
        var cameras = LiveTimelineManager.Instance.MVDirectorSet.GetSubDirector(LiveTimelineManager.CameraAnimationTrackName)!;
        var track = cameras.Asset!.Add<CameraShotTimelineTrack>("");
        track.AddClip(new CameraShotTimelineClip { CameraShot = new() { CameraShotAngles = { near, high } } }, 0, 1);
        track.AddClip(new CameraShotTimelineClip { CameraShot = new() { CameraShotAngles = { free } }, CameraNearClipPlane = 2 }, 1, 1);
        await Show(Tall);
        var camera = stage.Object.Find<Vemlo.LiveSceneManager>()!.CameraTransform;
        var springs = Instructor.CharacterRoot.Object.Find<SpringManager>()!;
        // He came with the first shot. A quarter of the way softly: 0.15625 of the difference.
        (double Time, Vector3 Way, bool IsCut)[] moments =
            [(0, new(0, .3f, .4f), false), (.25, new(0, .409375f, .3375f), false), (1, new(0, 0, 3), true), (1.5, new(0, 0, 3), false)];
        foreach (var (time, way, isCut) in moments)
        {
            springs.RemoveRootPositionMovementOneFrame = false;
            cameras.Time = time;
            cameras.Evaluate();
            camera.Position = new(1, 1.5f, 4);
            var actual = LiveCameraManager.Instance.GetCameraMovement(0);
            Assert.True(Vector3.Distance(way, actual) < 1e-4f, $"At {time} s the camera moves by {actual}.");
            Assert.Equal((isCut, time >= 1), (springs.RemoveRootPositionMovementOneFrame, LiveCameraManager.Instance.GetCameraShotState(0).OverrideCameraNearClipPlane));
        }
        Assert.Equal([.3f, .7f], new CameraShotAngle { UseScaleWeight = true }.ComputeCameraTargetHeightWeights([.9f, 1.2f]), (a, b) => MathF.Abs(a - b) < 1e-6f);
    }

    /// <summary>What he wears and what swings on him, and a flag that goes with him for a second.</summary>
    const string ShowMarkup = """
        <Object>
          <Director playsOnLoad="false"> <asset> <tracks>
            <CharacterActivationTimelineTrack> <clips>
              <TimelineClip duration="1"> <asset> <CharacterActivationTimelineClip IsActive="false" TargetTransformNames="M_Mth_B_Def" /> </asset> </TimelineClip>
              <TimelineClip start="1" duration="2"> <asset> <CharacterActivationTimelineClip TargetTransformNames="M_Mth_B_Def" /> </asset> </TimelineClip>
            </clips> </CharacterActivationTimelineTrack>
            <CharacterActivationTimelineTrack> <clips>
              <TimelineClip duration="1"> <asset> <CharacterActivationTimelineClip IsActive="false" TargetType="Intercom" /> </asset> </TimelineClip>
              <TimelineClip start="1" duration="2"> <asset> <CharacterActivationTimelineClip TargetType="Intercom" /> </asset> </TimelineClip>
            </clips> </CharacterActivationTimelineTrack>
            <CharacterAttachTimelineTrack name="Flag"> <clips>
              <TimelineClip duration="1"> <asset> <CharacterAttachTimelineClip IsEnabled="true" /> </asset> </TimelineClip>
              <TimelineClip start="1" duration="2"> <asset> <CharacterAttachTimelineClip /> </asset> </TimelineClip>
            </clips> </CharacterAttachTimelineTrack>
            <CharacterSpringTimelineTrack> <clips>
              <TimelineClip duration="1"> <asset> <CharacterSpringTimelineClip IsEnabled="true" RootPositionMovementMultiplier="0.5,0.5,0.5" EnableDrivenKeys="false" /> </asset> </TimelineClip>
              <TimelineClip start="1" duration="2"> <asset> <CharacterSpringTimelineClip IsEnabled="true" RootPositionMovementMultiplier="1,1,1">
                <Conditions> <CharacterCondition Condition="LargerThanThreshold" Threshold="1.1" /> </Conditions>
              </CharacterSpringTimelineClip> </asset> </TimelineClip>
            </clips> </CharacterSpringTimelineTrack>
            <CharacterSwitchTimelineTrack CostumeName="home"> <clips>
              <TimelineClip duration="3"> <asset> <CharacterSwitchTimelineClip LiveCharacterId="2" /> </asset> </TimelineClip>
            </clips> </CharacterSwitchTimelineTrack>
          </tracks> </asset> </Director>
          <CharacterAttach _movement="#moved" _target="#flag" _updateMethod="AfterAnimation"> <_characterDatas>
            <CharacterData BasePosition="#base" Weight="#share" /> <CharacterData BasePosition="#base" Weight="#nothing" CharacterIndex="7" />
          </_characterDatas> </CharacterAttach>
          <Object id="base" /> <Object id="moved" LocalPosition="1,0,0" /> <Object id="share" LocalPosition="1,0,0" /> <Object id="nothing" /> <Object id="flag" />
        </Object>
        """;

    [Fact]
    public async Task Tracks_of_a_show_steer_the_performers_whom_they_name()
    {
        await Show(Tall);
        var show = new Template(ShowMarkup, "show").Instantiate();
        var director = show.Get<Director>()!;
        director.Bind(director.Asset!.Find("Flag")!, show.Get<CharacterAttach>());
        Transform moved = show.Transform.Find("moved")!, flag = show.Transform.Find("flag")!;
        Renderer mouth = Instructor.CharacterRenderers.Single(renderer => renderer.Object.Name == "M_Mth_B_Def"), headset = Instructor.IntercomRenderers.Single();
        var springs = Instructor.CharacterRoot.Object.Get<SpringManager>()!;
        var keys = Instructor.CharacterRoot.Object.Get<DrivenKeyController>()!;

        director.Play();
        AssertFirstClips(.5);
        // What happens once doesn't happen again, neither later in the clip nor after a pause.
        keys.Enabled = true;
        director.Pause();
        Run(.2);
        director.Play();
        Run(.2);
        Assert.True(keys.Enabled);

        Run(.5);
        Assert.Equal((true, true, 1f), (mouth.Enabled, headset.Enabled, springs.rootPositionMovementMultiplier.X));
        moved.LocalPosition = new(2, 0, 0);
        Run(.1);
        Assert.Equal(1.2f, flag.Position.X, 1e-5f);

        moved.LocalPosition = new(1, 0, 0);
        director.Time = 0;
        AssertFirstClips(.1);
        show.DestroyNow();

        void AssertFirstClips(double seconds)
        {
            flag.Position = default;
            Run(seconds);
            Assert.Equal((false, false, .5f, false), (mouth.Enabled, headset.Enabled, springs.rootPositionMovementMultiplier.X, keys.Enabled));
            Assert.Equal(1.2f, flag.Position.X, 1e-5f);
        }
    }

    [Fact]
    public async Task A_performer_dances_the_tracks_that_were_made_for_him()
    {
        await Show(Usual);
        var timelines = LiveTimelineManager.Instance;
        var moves = timelines.MVDirectorSet.GetSubDirector(LiveTimelineManager.CharacterDirectorName)!;
        moves.Asset = new();
        foreach (string name in new[] { "Dance", "Dance_N", "Dance_B", "Dance_C" }) moves.Asset.Add<AnimationTrack>(name).AddClip(Clip(name), 0, 1);
        BindTrackCondition isMan = new() { TargetCharacterName = "MAN" }, isNotMan = new() { TargetCharacterName = "Man", ReverseCondition = true },
            wearsSuit = new() { Condition = BindTrackConditionType.IsTargetCostume, TargetCostumeName = "Suit" };
        (string MadeFor, string[]? Labels, BindTrackCondition[] Conditions, string Expected)[] cases =
        [
            ("man", null, [isNotMan], "Dance"), ("Somebody", null, [isNotMan], "Dance_N"), ("Somebody", ["C"], [isMan], "Dance_C"),
            ("Somebody", null, [isMan], "Dance_B"), ("man", null, [isMan, wearsSuit], "Dance"),
        ];
        foreach (var (madeFor, labels, conditions, expected) in cases)
        {
            timelines.Initialize([], labels, new()
            {
                characterBindings = { new() { track = "Dance", defaultCharacterAsset = madeFor } },
                bindTrackSettings = { new() { conditions = [.. conditions], targetTrackLabel = "B" } },
            }, false, DirectorWrap.Loop);
            string[] bound = [.. moves.Asset.RootTracks.Where(track => moves.GetBinding(track) == Instructor.Animator).Select(track => track.Name)];
            Assert.Equal([expected], bound);
            Assert.Equal(bound, moves.Asset.RootTracks.Where(track => !track.Muted).Select(track => track.Name));
        }
    }

    [Fact]
    public async Task A_performers_own_light_reaches_what_he_holds()
    {
        await Show(Usual);
        Assert.True(await stage.LoadTalkAnimation("wave"));
        stage.PlayTalkAnimation("wave", null, false);
        var lights = new Template("""
            <Object> <CharacterLightingView _keyLight="#lamp" _rimLight="#lamp" _personalLightingViews="#his #theirs" /> <Object id="lamp" />
              <Object id="his"> <PersonalLightingView KeyLightColor="FF0000" KeyLightColorEnabled="true" KeyLightWeight="1" /> </Object>
              <Object id="theirs"> <PersonalLightingView CharacterIndex="7" KeyLightColor="0000FF" KeyLightColorEnabled="true" KeyLightWeight="1" /> </Object>
            </Object>
            """, "lights").Instantiate();
        Loop.Step();
        var ball = LiveTimelineManager.Instance.CurrentTimelineBranch!.PropManager.GetPropViewFromAll(0)!;
        Color red = new(1, 0, 0);
        Assert.Equal((red, red), (Instructor.CharaLighting.keyLightSkinColor, ball.PropLighting.keyLightCostumeColor));
        CharacterLightingView.Instance.ResetPersonalLighting();
        Loop.Step();
        Assert.Equal((Color.White, Color.White), (Instructor.CharaLighting.keyLightSkinColor, ball.PropLighting.keyLightCostumeColor));
        lights.DestroyNow();
    }

    [Fact]
    public async Task A_head_tips_by_size_and_never_further_from_frame_to_frame()
    {
        await Show(Tall);
        Run(3);
        var head = Turn.ToAngles(Quaternion.Conjugate(Instructor.CharacterRoot.Rotation) * Instructor.CharacterHead.Rotation);
        Assert.Equal(9.0909, head.X, .01);
    }

    [Fact]
    public async Task Gestures_go_over_into_their_loop_unless_somebody_waits_for_their_end()
    {
        await Show(Usual);
        Assert.False(stage.IsMotionPlaying);
        Assert.True(await stage.LoadTalkAnimation("wave"));
        int ends = 0;
        stage.PlayTalkAnimation("wave", () => ends++, false);
        Assert.True(stage.IsMotionPlaying);
        Run(2);
        Assert.Equal((1, "wave", false), (ends, stage.CurrentCharacterAnimator!.Current!.Clip.Name, stage.IsMotionPlaying));
        stage.PlayTalkAnimation("wave", null, false);
        Run(2);
        Assert.Equal(("waving", false), (stage.CurrentCharacterAnimator.Current!.Clip.Name, stage.IsMotionPlaying));
        var ball = LiveTimelineManager.Instance.CurrentTimelineBranch!.PropManager.GetPropViewFromAll(0)!;
        Assert.Equal("ball", ball.Animator.Current!.Clip.Name);
        // With the next gesture he puts it away.
        Assert.True(await stage.LoadTalkAnimation("nod"));
        stage.PlayTalkAnimation("nod", null, false);
        Assert.Equal(0, LiveTimelineManager.Instance.CurrentTimelineBranch!.PropManager.AllPropsCount);
    }

    [Fact]
    public async Task The_camera_moves_from_where_it_is_while_he_gets_ready_and_nothing_keeps_the_game_waiting()
    {
        await Show(Usual);
        var camera = stage.Object.Find<Vemlo.LiveSceneManager>()!.CameraTransform;
        float height = camera.Position.Y;
        foreach (bool isInterrupted in new[] { false, true })
        {
            var start = stage.PlayTrainingStartAnimation("nod");
            Run(.25);
            Assert.False(start.IsCompleted);
            Assert.InRange(camera.Position.Y, height + .0001f, height + .01f);
            if (isInterrupted) stage.PlayTalkAnimation("nod", null, false);
            Run(isInterrupted ? .05 : .3);
            Assert.True(start.IsCompleted);
            stage.UpdateSceneState();
            Loop.Step();
            Assert.Equal(height, camera.Position.Y);
        }
    }

    [Fact]
    public async Task What_is_loaded_stays_and_what_fails_takes_nothing_along()
    {
        await Show(Usual);
        await Show(Small);
        await Show(Usual);
        Assert.Equal(["small/usual", "small/nod_1", "small/small"], SmallHost.Instance.Journal);
        await Assert.ThrowsAsync<AssetLoadTimeoutException>(() => stage.LoadCharacter(Missing, "nod"));
        await Assert.ThrowsAsync<AssetLoadTimeoutException>(() => stage.LoadTalkAnimation("lost"));
        Assert.DoesNotContain(SmallHost.Instance.Journal, j => j.StartsWith('-'));
        stage.PlayTalkAnimation("nod", null, false);
        Run(.1);
        Assert.True(stage.IsMotionPlaying);

        int objects = Count();
        for (int i = 0; i < 5; i++) await Show(i % 2 == 0 ? Tall : Usual);
        Assert.Equal(objects, Count());
        stage.Dispose();
        Loop.Step();
        Assert.Contains("-small/usual", SmallHost.Instance.Journal);

        static int Count() => Scene.Active.FindAll<Component>(inactive: true).Count;
    }

    [Fact]
    public async Task Frames_allocate_nothing()
    {
        await Show(Usual);
        Assert.True(await stage.LoadTalkAnimation("wave"));
        stage.PlayTalkAnimation("wave", null, false);
        LiveTimelineManager.Instance.Play();
        Run(3);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Run(2);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    public override void Dispose()
    {
        stage.Dispose();
        Loop.Step();
        base.Dispose();
    }
}
