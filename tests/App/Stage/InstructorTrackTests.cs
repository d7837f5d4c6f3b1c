/*
 * Checks how timeline tracks act on the instructor: how shots move cameras, how clips switch parts
 * of him, which dance he is bound to and how light reaches him. Most tests fill or bind a
 * director's tracks, call Show to bring a performer on stage, move the time by hand or with Run,
 * and read the result from the managers. Those managers are reached through static instances, so a
 * step sees what earlier steps in the same test left there. Where tracks are read by Show, they
 * have to be added before it.
 */
using DALU2;
using DALU2.Live.CameraShot;
using DALU2.Live.Character;

namespace Tests.App.Stage;

/// <summary>What the tracks of a show do with the instructor on the stage.</summary>
public sealed class InstructorTrackTests : SmallStage
{
    [Fact]
    public async Task Shots_lead_cameras_to_tall_men_and_a_cut_throws_no_hair_about()
    {
        var body = new CameraShotCharacterBodyData();
        // The body for which the shot was made: hip at .9 and head at 1.5, both at x 1 and z 2.
        // The expected movements come from comparing the performer with it.
        body.SetCharacterBodyPosition(0, CharacterBodyType.Hip, new(1, .9f, 2));
        body.SetCharacterBodyPosition(0, CharacterBodyType.Head, new(1, 1.5f, 2));
        CameraShotAngle near = new() { CharacterIndices = [0], CameraShotCharacterBodyData = body, IsScaledByCharacter = true },
            high = new() { CharacterIndices = [0], CameraShotCharacterBodyData = body, Frame = 100, AdjustRate = 0, PositionOffset = new(0, 1, 0) },
            free = new() { PositionOffset = new(0, 0, 3) };
        var cameras = LiveTimelineManager.Instance.MVDirectorSet.GetSubDirector(LiveTimelineManager.CameraAnimationTrackName)!;
        var track = cameras.Asset!.Add<CameraShotTimelineTrack>("");
        // Two angles in one clip blend into each other. The clip after it has a single angle
        // without a performer, so its offset of 3 is the whole movement.
        track.AddClip(new CameraShotTimelineClip { CameraShot = new() { CameraShotAngles = { near, high } } }, 0, 1);
        track.AddClip(new CameraShotTimelineClip { CameraShot = new() { CameraShotAngles = { free } }, CameraNearClipPlane = 2 }, 1, 1);
        await Show(Tall);
        var camera = stage.Object.Find<Vemlo.LiveSceneManager>()!.CameraTransform;
        var springs = Instructor.CharacterRoot.Object.Find<SpringManager>()!;
        // He came with the first shot. A quarter of the way softly: 0.15625 of the difference.
        (double Time, Vector3 Way, bool IsCut)[] moments =
            [(0, new(0, .3f, .4f), false), (.25, new(0, .409375f, .3375f), false), (1, new(0, 0, 3), true), (1.5, new(0, 0, 3), false)];
        // The first way fits a performer 1.2 times as tall: his head rises from 1.5 to 1.8, which
        // is .3 up, and a distance of 2 becomes 2.4, which is .4 back. The blend goes on to (0, 1,
        // 0). A quarter of the way, 3 × .25² − 2 × .25³ = .15625, so y is .3 + .15625 × .7 =
        // .409375 and z is .4 − .15625 × .4 = .3375.
        foreach (var (time, way, isCut) in moments)
        {
            // Cleared before each moment, so that only this evaluation can raise it. It is
            // expected at 1 s, where the second clip takes over, and not at 1.5 s within the same
            // clip.
            springs.RemoveRootPositionMovementOneFrame = false;
            cameras.Time = time;
            cameras.Evaluate();
            // Placed after the evaluation, so that the camera stands level with the head and 2
            // away from it, whatever the evaluation did to it.
            camera.Position = new(1, 1.5f, 4);
            var actual = LiveCameraManager.Instance.GetCameraMovement(0);
            Assert.True(Vector3.Distance(way, actual) < 1e-4f, $"At {time} s the camera moves by {actual}.");
            // The second value says whether the clip brings its own near plane, which only the
            // clip from 1 s on does.
            Assert.Equal(
                (isCut, time >= 1),
                (springs.RemoveRootPositionMovementOneFrame,
                    LiveCameraManager.Instance.GetCameraShotState(0).OverrideCameraNearClipPlane));
        }
        // When all are equally tall, the camera keeps to the dance.
        LiveCharacterManager.Instance.IsCharacterNormalScale = true;
        // Back to the moment that gave (0, .3, .4) before, so the difference comes from the scale
        // alone.
        cameras.Time = 0;
        cameras.Evaluate();
        Assert.InRange(LiveCameraManager.Instance.GetCameraMovement(0).Length(), 0, 1e-4f);
        // Two heights give two weights that add up to one, with more for the taller. They are
        // compared with a tolerance because they are floats.
        Assert.Equal(
            [.3f, .7f], new CameraShotAngle { UseScaleWeight = true }.ComputeCameraTargetHeightWeights([.9f, 1.2f]),
            (a, b) => MathF.Abs(a - b) < 1e-6f);
    }

    [Fact]
    public async Task In_a_narrow_window_only_its_own_camera_steps_back_from_a_group()
    {
        var cameras = LiveTimelineManager.Instance.MVDirectorSet.GetSubDirector(LiveTimelineManager.CameraAnimationTrackName)!;
        // Both cameras get the same shot of the same two performers and differ in their index
        // alone, so any difference in scale comes from the index.
        for (int i = 0; i < 2; i++)
        {
            var track = cameras.Asset!.Add<CameraShotTimelineTrack>("");
            track.CameraIndex = i;
            track.AddClip(new CameraShotTimelineClip { CameraShot = new() { CameraShotAngles = { new() { CharacterIndices = [0, 1] } } } }, 0, 1);
        }
        await Show(Usual);
        // The window is 4:3. A camera that steps back does so by 4/3, which is also what 16:9
        // divided by 4:3 gives; the other one stays at exactly 1.
        LiveMainCameraEffect.Instance!.UpdateCameraTarget(4f / 3);
        cameras.Evaluate();
        Assert.Equal(4f / 3, LiveCameraManager.Instance.GetCameraShotState(0).CurrentScale, .01f);
        Assert.Equal(1, LiveCameraManager.Instance.GetCameraShotState(1).CurrentScale);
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
        // The flag's track is bound by hand to the object that it moves. The others find the
        // performer by what their clips name.
        director.Bind(director.Asset!.Find("Flag")!, show.Get<CharacterAttach>());
        Transform moved = show.Transform.Find("moved")!, flag = show.Transform.Find("flag")!;
        // Single also makes sure that there is just one such renderer; with none or several the
        // test would stop here.
        Renderer mouth = Instructor.CharacterRenderers.Single(renderer => renderer.Object.Name == "M_Mth_B_Def"),
            headset = Instructor.IntercomRenderers.Single();
        var springs = Instructor.CharacterRoot.Object.Get<SpringManager>()!;
        var keys = Instructor.CharacterRoot.Object.Get<DrivenKeyController>()!;

        director.Play();
        AssertFirstClips(.5);
        // What happens once doesn't happen again, neither later in the clip nor after a pause.
        keys.Enabled = true;
        // Time stands at .5 s during the pause and reaches .7 s after it, still within the first
        // clips.
        director.Pause();
        Run(.2);
        director.Play();
        Run(.2);
        Assert.True(keys.Enabled);

        // Now at 1.2 s, in the second clips. The multiplier of 1 applies only above the threshold
        // of 1.1, which the tall performer passes.
        Run(.5);
        Assert.Equal((true, true, 1f), (mouth.Enabled, headset.Enabled, springs.rootPositionMovementMultiplier.X));
        // The second clip of the flag is not enabled, so moving its source from 1 to 2 must leave
        // the flag at 1.2.
        moved.LocalPosition = new(2, 0, 0);
        Run(.1);
        Assert.Equal(1.2f, flag.Position.X, 1e-5f);

        // The source has to be back at 1 before the time is, or the flag would not come to 1.2
        // again.
        moved.LocalPosition = new(1, 0, 0);
        director.Time = 0;
        // Going back to the start begins the clips anew, so the driven keys, turned on by hand
        // before, are off again.
        AssertFirstClips(.1);
        show.DestroyNow();

        void AssertFirstClips(double seconds)
        {
            // Put at the origin first, because the flag may still stand at 1.2 from an earlier run
            // and would pass without being moved.
            flag.Position = default;
            Run(seconds);
            Assert.Equal((false, false, .5f, false), (mouth.Enabled, headset.Enabled, springs.rootPositionMovementMultiplier.X, keys.Enabled));
            // The source lies 1 from its base, and 1 × 1.2 for the tall performer gives 1.2. The
            // entry for performer 7, whom the stage doesn't have, adds nothing.
            Assert.Equal(1.2f, flag.Position.X, 1e-5f);
        }
    }

    [Fact]
    public async Task A_performer_dances_the_tracks_that_were_made_for_him()
    {
        await Show(Usual);
        var timelines = LiveTimelineManager.Instance;
        var moves = timelines.MVDirectorSet.GetSubDirector(LiveTimelineManager.CharacterDirectorName)!;
        // An empty asset leaves only the tracks that the test adds, so the lists compared below
        // are complete.
        moves.Asset = new();
        foreach (string name in new[] { "Dance", "Dance_N", "Dance_B", "Dance_C" }) moves.Asset.Add<AnimationTrack>(name).AddClip(Clip(name), 0, 1);
        // The two spellings, "MAN" and "Man", both have to match the performer "man", so case
        // doesn't count.
        BindTrackCondition isMan = new() { TargetCharacterName = "MAN" }, isNotMan = new() { TargetCharacterName = "Man", ReverseCondition = true },
            wearsSuit = new() { Condition = BindTrackConditionType.IsTargetCostume, TargetCostumeName = "Suit" };
        (string MadeFor, string[]? Labels, BindTrackCondition[] Conditions, string Expected)[] cases =
        [
            ("man", null, [isNotMan], "Dance"), ("Somebody", null, [isNotMan], "Dance_N"), ("Somebody", ["C"], [isMan], "Dance_C"),
            ("Somebody", null, [isMan], "Dance_B"), ("man", null, [isMan, wearsSuit], "Dance"),
        ];
        // A dance made for him is taken as it is, and one made for somebody else falls back to
        // Dance_N. Conditions that hold choose label B instead, and a label given to Initialize
        // goes before B. In the last case he is the man but wears no "Suit", and one failed
        // condition is enough to drop the label.
        foreach (var (madeFor, labels, conditions, expected) in cases)
        {
            // Runs on the same asset each time, so every case also has to undo the bindings and
            // mutes of the one before.
            timelines.Initialize([], labels, new()
            {
                characterBindings = { new() { track = "Dance", defaultCharacterAsset = madeFor } },
                bindTrackSettings = { new() { conditions = [.. conditions], targetTrackLabel = "B" } },
            }, autoUpdateTimelineBranch: false, DirectorWrap.Loop);
            // Collects all tracks bound to his animator, so a second one left over from an earlier
            // case would fail the test.
            string[] bound = [.. moves.Asset.RootTracks.Where(track => moves.GetBinding(track) == Instructor.Animator).Select(track => track.Name)];
            Assert.Equal([expected], bound);
            // The track that he dances is the only one that isn't muted.
            Assert.Equal(bound, moves.Asset.RootTracks.Where(track => !track.Muted).Select(track => track.Name));
        }
    }

    /// <summary>A still picture shows what would play there, too.</summary>
    [Fact]
    public async Task A_jump_into_an_override_brings_it_and_one_out_of_it_takes_it_away()
    {
        await Show(Usual);
        var timelines = LiveTimelineManager.Instance;
        var moves = timelines.MVDirectorSet.GetSubDirector(LiveTimelineManager.CharacterDirectorName)!;
        moves.Asset = new();
        moves.Asset.Add<AnimationTrack>("Dance").AddClip(Clip("dance"), 0, 10);
        var arms = moves.Asset.Add<AnimationTrack>("Dance:1");
        // The override lasts from 2 to 3 s, within a dance of 10 s.
        arms.AddClip(Clip("arms"), 2, 1);
        timelines.Initialize([], null, new()
        {
            characterBindings = { new() { track = "Dance", defaultCharacterAsset = "man" } },
            createTrackSettings = { new() { trackPath = "Dance:1", isOverrideTrack = true } },
        }, autoUpdateTimelineBranch: false, DirectorWrap.Hold);
        // The times jump into the clip, past its end, back into it from behind and to the very
        // start, so neither direction may rely on playing through the edge. Outside the clip the
        // override has no binding at all.
        foreach (var (time, isSeen) in new[] { (2.5, true), (4, false), (2.2, true), (0, false) })
        {
            timelines.EvaluateTimelineManually(time);
            // The time is compared with itself only so that a failure names it.
            Assert.Equal((time, isSeen), (time, moves.GetBinding(arms) != null));
        }
    }

    [Fact]
    public void A_look_leaves_the_light_of_which_it_says_nothing_as_the_scene_has_it()
    {
        var scene = new Template("<Object> <CharacterLightingView> <Light HighlightGlow='3' ShadowColor='FF0000' /> </CharacterLightingView> </Object>", "lights").Instantiate();
        // A reference to the view's own light, not a copy. Without it the checks below would not
        // see what StageLooks writes, and the 9 would never reach the view.
        ref var light = ref scene.Get<CharacterLightingView>()!.Light;
        StageLooks.Instance.Renew();
        // The look gives a shadow color, so red turns white; it says nothing of the glow, which
        // keeps the scene's 3.
        Assert.Equal((3, Color.White), (light.HighlightGlow, light.ShadowColor));
        // Changed while the look is on, to show that GiveBack restores the scene's value and
        // doesn't just leave what it finds.
        light.HighlightGlow = 9;
        StageLooks.GiveBack();
        Assert.Equal(3, light.HighlightGlow);
        scene.DestroyNow();
    }

    [Fact]
    public async Task A_performers_own_light_reaches_what_he_holds()
    {
        await Show(Usual);
        // The animation brings the ball that he holds, so it must be loaded and playing before the
        // prop is looked up.
        Assert.True(await stage.LoadTalkAnimation("wave"));
        stage.PlayTalkAnimation("wave", null, pauseAfterPlay: false);
        // Two personal lights, red for him and blue for performer 7. If the index were ignored,
        // blue could end up on him.
        var lights = new Template("""
            <Object> <CharacterLightingView KeyLight="#lamp" RimLight="#lamp" _personalLightingViews="#his #theirs" /> <Object id="lamp" />
              <Object id="his"> <PersonalLightingView KeyLightColorEnabled="true" KeyLightWeight="1"> <Light KeyLightColor="FF0000" /> </PersonalLightingView> </Object>
              <Object id="theirs"> <PersonalLightingView CharacterIndex="7" KeyLightColorEnabled="true" KeyLightWeight="1"> <Light KeyLightColor="0000FF" /> </PersonalLightingView> </Object>
            </Object>
            """, "lights").Instantiate();
        // The lights take effect with the next frame, so each change is followed by a step before
        // it is read.
        Loop.Step();
        var ball = LiveTimelineManager.Instance.CurrentTimelineBranch!.PropManager.GetPropViewFromAll(0)!;
        Color red = new(1, 0, 0);
        // The ball keeps the key light in its costume color, so that is the field to compare with
        // his.
        Assert.Equal((red, red), (Instructor.CharaLighting.Light.KeyLightColor, ball.PropLighting.Light.KeyLightCostumeColor));
        // The personal views are still in the scene after this; white shows that the reset alone
        // has ended their effect.
        CharacterLightingView.Instance.ResetPersonalLighting();
        Loop.Step();
        Assert.Equal((Color.White, Color.White), (Instructor.CharaLighting.Light.KeyLightColor, ball.PropLighting.Light.KeyLightCostumeColor));
        lights.DestroyNow();
    }
}
