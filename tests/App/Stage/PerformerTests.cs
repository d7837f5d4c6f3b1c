using DALU2;
using DALU2.Live;
using DALU2.Live.Character;
using Engine;
using Tavit;
using Tests.Engine;
using Xunit;

namespace Tests.App.Stage;

/// <summary>A man of 1.2 times the usual size, one of 0.9 and one of the usual size. In their dance each stands a metre beside the one before.</summary>
public sealed class PerformerTests : WorldTest
{
    const string Body = """
        <Object name="Body"> <Animator /> <Object name="MODEL" />
          <Object name="Reference"> <Object name="Hips" LocalPosition="0,0.9,0"> <Object name="Neck"> <Object name="Head" LocalPosition="0,0.7,0">
            <Object name="Look Pivot" /> <Object name="Neck" />
          </Object> </Object>
          <Object name="LeftShoulder" LocalPosition="-0.2,0.5,0"> <Object name="LeftArm"> <Object name="LeftForeArm" LocalPosition="-0.15,-0.25,0.1">
            <Object name="LeftHand" LocalPosition="-0.15,0.05,0.1" /> </Object> </Object> </Object>
          <Object name="RightShoulder" LocalPosition="0.2,0.5,0"> <Object name="RightArm"> <Object name="RightForeArm" LocalPosition="0.15,-0.25,0.1">
            <Object name="RightHand" LocalPosition="0.15,0.05,0.1" /> </Object> </Object> </Object>
          <Object name="LeftLeg"> <Object name="LeftFoot"> <Object name="LeftToeBase" /> </Object> </Object>
          <Object name="RightLeg"> <Object name="RightFoot"> <Object name="RightToeBase" /> </Object> </Object> </Object> </Object>
          <Object name="C_3_C_FaceLookTargetSwitch" /> <Object name="C_3_C_FaceLookLocatorSwitch" /> <Object name="C_3_FaceLookLocator" />
        </Object>
        """;

    static readonly float[] Sizes = [1.2f, .9f, 1];

    readonly CharacterPositionTimelineClip places = new();

    sealed record Man(int Id, LiveCostumeSet CostumeSet) : ILiveCharacterModelData
    {
        public int CharacterId => Id;
    }

    sealed record Thing(int CharacterIndex, Template? PropTemplate, string ParentBoneName = "") : ILiveMotionPropModelData;

    static Man Make(int index) => new(index, new()
    {
        CharacterName = $"Man {index}", CostumeTemplate = new(Body, "body"),
        BaseTemplate = new($"<Object name='Man {index}'><CharaScalerDataHolder charaScalerData='{index}' /></Object>", "head", new Scales()),
    });

    sealed class Scales : IAssetSource
    {
        object? IAssetSource.Load(string name, Type type) => new CharaScalerData
        {
            scaleEntries = [new() { name = "Reference", localScale = new(Sizes[int.Parse(name)]) }],
        };
    }

    static LiveCharacterManager Performers => LiveCharacterManager.Instance;

    static TimelineBranch Branch => LiveTimelineManager.Instance.CurrentTimelineBranch!;

    static CharacterView Get(int index) => Branch.CharacterManager.GetCharacterView(index)!;

    public PerformerTests()
    {
        var root = new Template("""
            <Object name="Stage">
              <LiveApplication /> <LiveStageObjectManager /> <LiveCharacterManager />
              <LiveTimelineManager> <_directorSet _masterDirector="#master"> <_subDirectorInfos> <DirectorInfo _name="Camera" _director="#places" /> </_subDirectorInfos> </_directorSet> </LiveTimelineManager>
              <Object id="master"> <Director playsOnLoad="false"> <asset length="10" /> </Director> <Camera /> </Object>
              <Object id="places"> <Director playsOnLoad="false" /> </Object>
            </Object>
            """, "stage").Instantiate();
        var timeline = new TimelineAsset();
        timeline.Add<CharacterPositionTimelineTrack>("").AddClip(places, 0, 10);
        LiveTimelineManager.Instance.MVDirectorSet.GetSubDirector("Camera")!.Asset = timeline;
        LiveApplication.Instance.Initialize(new(), root.Find<Camera>()!);
    }

    static void Begin(params ILiveMotionPropModelData?[] props)
    {
        Performers.Initialize([Make(0), Make(1), Make(2)], [], new(), forceActualScale: true);
        LiveTimelineManager.Instance.Initialize(props, null, new(), false, DirectorWrap.Loop);
        for (int i = 0; i < 3; i++) Get(i).CharacterPositionRoot.LocalPosition = new(i, .9f, 0);
        Performers.Place();
    }

    static void AssertNear(Vector3 expected, Vector3 actual) => Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"{actual} isn't {expected}.");

    [Fact]
    public void Who_stands_twice_in_a_section_is_there_twice_and_who_cannot_be_made_leaves_his_place_free()
    {
        var broken = new Man(1, new() { CharacterName = "Nobody" });
        Performers.Initialize([Make(0), broken, Make(2)], [2, 0, 2, 2], new(), false);
        Assert.Equal([2, 0, 3, 4], Performers.LiveSppPositions);
        Assert.Equal((3, 5), (Performers.MvCharactersCount, Performers.AllCharactersCount));
        Assert.Equal(["Man 0", null, "Man 2", "Man 2", "Man 2", null], Enumerable.Range(0, 6).Select(i => Performers.GetCharacterView(i)?.Costume.CharacterName));
        Performers.Initialize([], [], new(), false);
        Assert.Equal(0, Performers.AllCharactersCount);
    }

    [Fact]
    public void Performers_of_all_sizes_keep_the_places_that_the_dance_fastens()
    {
        places.CharacterPositionSettingLists.Add(new() { Settings = { Fastened(CharacterPositionSetting.PivotTypeEnum.WorldPosition, 1) } });
        places.CharacterPositionSettingLists.Add(new() { Settings = { Fastened(CharacterPositionSetting.PivotTypeEnum.OtherCharacter, 1) } });
        places.CharacterPositionOffsetLists.AddRange([new(), new(), new() { Offsets = { new() { PositionOffsetZ = Curve.Constant(0, 1, 3) } } }]);
        Begin();
        // A metre from his pivot is 1.2 m for the first one. The second one's pivot is the same, and nobody took it away.
        AssertNear(new(1 - 1.2f, 1.08f, 0), Get(0).CharacterPositionRoot.Position);
        AssertNear(new(1, .81f, 0), Get(1).CharacterPositionRoot.Position);
        AssertNear(new(2, .9f, 3), Get(2).CharacterPositionRoot.Position);

        Performers.IsRecordingNormalScale = true;
        Performers.Place();
        AssertNear(new(0, .9f, 0), Get(0).CharacterPositionRoot.Position);

        // Following each other they would go round for ever.
        places.CharacterPositionSettingLists[0].Settings[0] = Fastened(CharacterPositionSetting.PivotTypeEnum.OtherCharacter, 1, other: 1);
        places.CharacterPositionOffsetLists.Clear();
        Performers.Place();
        AssertNear(new(2, .9f, 3), Get(2).CharacterPositionRoot.Position);

        // Fastened to nobody he stands where he is, and so do the others.
        foreach (int nobody in new[] { -1, 3 })
        {
            places.CharacterPositionSettingLists[0].Settings[0] = Fastened(CharacterPositionSetting.PivotTypeEnum.OtherCharacter, 1, nobody);
            Performers.Place();
            AssertNear(new(0, .9f, 0), Get(0).CharacterPositionRoot.Position);
            AssertNear(new(2, .9f, 0), Get(2).CharacterPositionRoot.Position);
        }

        static CharacterPositionSetting Fastened(CharacterPositionSetting.PivotTypeEnum how, float x, int other = 0) =>
            new() { PivotType = how, OtherCharacterIndex = other, PivotPositionX = Curve.Constant(0, 1, x) };
    }

    [Fact]
    public void Props_keep_their_numbers_and_go_with_those_whose_weights_count()
    {
        var ball = new Template("<Object name='Ball'><Animator /><Object name='GodNull'><Object name='Ball' LocalPosition='0,1,0' /></Object></Object>", "ball");
        Begin(new Thing(1, null), null, new Thing(1, ball), new Thing(-1, ball), new Thing(0, ball, "Head"));
        var props = Branch.PropManager;
        Assert.Equal((5, 2, 1), (props.AllPropsCount, props.GetPropsCount(1), props.GetPropsCount(-1)));
        Assert.Equal((null, props.GetPropViewFromAll(2)), (props.GetPropView(1, 0), props.GetPropView(1, 1)));
        Assert.Equal("Prop (MV 3: Stage, ball)", props.GetPropView(-1, 0)!.Object.Name);
        AssertNear(Get(0).CharacterHead.Position, props.GetPropView(0, 0)!.Animator.Transform.Position);

        var his = props.GetPropView(1, 1)!;
        (PropSetting? Setting, float Scale, float Height)[] cases =
        [
            (null, .9f, .9f),
            (new() { ScaleCharacterWeights = [.5f, .5f], PositionCharacterWeights = [1] }, 1.05f, 1.2f),
            (new() { ScaleWeight = .5f, PositionCharacterWeights = [1], PositionVerticalWeight = .5f }, .95f, 1.1f),
            (new() { PositionCharacterWeights = [1], PositionLimitUpperDistance = .05f, PositionLimitWeight = 1, PositionOffset = new(0, 1, 0) }, .9f, 2.05f),
            (new() { PivotType = PropSetting.PivotTypeEnum.None }, .9f, 1),
        ];
        foreach (var (setting, scale, height) in cases)
        {
            his.Setting = setting;
            props.UpdateProps();
            var thing = his.Animator.Transform.Find("GodNull/Ball")!;
            Assert.Equal((scale, height), (his.Animator.Transform.Parent!.LocalScale.X, thing.Position.Y), (a, b) => Math.Abs(a.Item1 - b.Item1) + Math.Abs(a.Item2 - b.Item2) < 1e-4f);
        }
    }

    [Theory]
    [InlineData("", true, true)]
    [InlineData("_isSPP='true'", false, false)]
    [InlineData("_propIndex='1'", false, false)]
    [InlineData("_filterTargetMaterials='true'", false, true)]
    public void A_prop_takes_values_for_all_its_materials_or_some(string settings, bool first, bool second)
    {
        Begin(new Thing(1, new("<Object name='Ball'> <MeshRenderer /> </Object>", "ball")));
        var ball = Branch.PropManager.GetPropView(1, 0)!.Renderers[0];
        var shader = new Shader("Ball", "#pass\n#vertex\nvoid main() { }\n#fragment\nvoid main() { }");
        ball.Materials = [new(shader), new(shader)];
        var group = new Template($"""
            <Object> <PropRendererGroup _characterIndex="1" {settings}> <_targetMaterialFilters>
              <TargetMaterialFilter RendererName="Ball" MaterialIndex="1" /> <TargetMaterialFilter RendererName="Bat" />
            </_targetMaterialFilters> </PropRendererGroup> </Object>
            """, "group").Instantiate().Get<PropRendererGroup>()!;
        group.SetFloat("_Glow", 3);
        LiveApplication.Initialized = true;
        Loop.Step();
        Assert.Equal((first, second), (ball.SlotValues(0).Has("_Glow"), ball.SlotValues(1).Has("_Glow")));
    }

    [Fact]
    public void Tears_come_with_a_performer_and_again_with_the_next()
    {
        var view = new SceneObject("Tears").Add<NamidaView>();
        Loop.Step();
        for (int i = 0; i < 2; i++)
        {
            Begin();
            // The one before goes at the end of the frame.
            Loop.Step();
            Get(0).CharacterRoot.Object.Add<NamidaMaterialHolder>().namidaMaterial = new(new Shader("Tears", "#pass\n#vertex\nvoid main() { }\n#fragment\nvoid main() { }"));
            Loop.Step();
            var tears = Get(0).CharacterRoot.Object.Get<NamidaController>()!;
            Assert.True(tears.areNamidaRenderersActive);
            view.Enabled = false;
            Assert.False(tears.areNamidaRenderersActive);
            view.Enabled = true;
        }
    }

    [Fact]
    public void Heads_tip_to_what_they_look_at_until_another_part_of_the_show_begins()
    {
        Begin();
        var look = new SceneObject("Look").Add<CharacterLookAt>();
        look.CharacterLookAtSettings.Add(new() { OtherCharacterIndex = 1 });
        look.IsEnabled = true;
        var (head, toggle) = (Get(0).CharacterHead, Get(0).CharacterRoot.Object.Get<AutoLookAtTargetToggle>()!);
        foreach (var (kind, limit, share, expected) in new[]
        {
            // His eyes are 48 cm above the other's, a metre away.
            (CharacterLookAt.HeadAngleTypeEnum.HeadPosition, 10f, .5f, 5f), (CharacterLookAt.HeadAngleTypeEnum.HeadPosition, 90f, 1f, 25.6410f),
            (CharacterLookAt.HeadAngleTypeEnum.CharacterScale, 10f, .5f, 7.1429f),
        })
        {
            (look.HeadAngleType, look.HeadDownAngleLimit, look.HeadJointWeight) = (kind, limit, share);
            Performers.ResetJoints();
            Performers.Place();
            Assert.Equal(expected, Turn.ToAngles(head.LocalRotation).X, .01f);
        }
        Assert.Equal(Get(1).GetBodyTransform(CharacterBodyType.LookPivot), toggle.overrideTarget);

        Branch.CharacterManager.SwitchCharacters();
        Performers.ResetJoints();
        Performers.Place();
        Assert.Equal((Quaternion.Identity, null), (head.LocalRotation, toggle.overrideTarget));
    }

    /// <summary>The first one's right hand. The target is a metre above the floor, the hand 10 cm before it, the base half a metre below.</summary>
    [Theory]
    [InlineData("<CharacterIKSettingDefault _handPosition='#hand' _targetPosition='#target' />", 1, .12f)]
    [InlineData("<CharacterIKSettingDefault _targetPosition='#target' _handPosition='#target' _usePairCharacter='true' _pairCharacterIndex='1' />", 1.05f, 0)]
    [InlineData("""
        <CharacterIKSettingDefault _targetPosition='#target' _handPosition='#target' _usePairCharacter='true' _pairCharacterIndex='1'
          _usePairCharacterBasePosition='true' _pairCharacterBasePosition='#base' />
        """, .95f, 0)]
    [InlineData("""
        <CharacterIKSettingDefault _targetPosition='#target' _handPosition='#target' _positionAdjustment='true' _positionAdjustmentHeightLarger='.02'
          _positionAdjustmentHeightSmaller='9' />
        """, 1.04f, 0)]
    [InlineData("""
        <CharacterIKSettingHandPosition _normalSizeHandPosition='#hand' _normalSizeTargetPosition='#target' _positionType='OtherCharacter'
          _otherCharacterIndex='1' _otherCharacterNormalSizeBasePosition='#base' />
        """, .95f, .12f)]
    [InlineData("<CharacterIKSettingHandShake> <_characterDatas> {0} {1} </_characterDatas> </CharacterIKSettingHandShake>", 1.05f, .12f)]
    [InlineData("<CharacterIKSettingHandShake _characterScaleWeight='.75'> <_characterDatas> {0} {1} </_characterDatas> </CharacterIKSettingHandShake>", 1.125f, .12f)]
    [InlineData("<CharacterIKSettingHandVerticalGathering> <_characterDatas> {0} {1} </_characterDatas> </CharacterIKSettingHandVerticalGathering>", .97f, 0)]
    // The first one's hand sinks by .1 × .25 / .75² onto the smaller man's.
    [InlineData("""
        <CharacterIKSettingVerticalCross _upperSmallCharacterFactor='.1'> <_characterDatas> {0} {1} </_characterDatas> </CharacterIKSettingVerticalCross>
        """, 1.00556f, 0)]
    [InlineData("<CharacterIKSettingStandard _settingType='HandShake'> <_characterDatas> {0} {1} </_characterDatas> </CharacterIKSettingStandard>", 1.05f, .12f)]
    [InlineData("""
        <CharacterIKSettingStandard _settingType='HandCross' _topSmallCharacterFactor='.1'> <_characterDatas> {1} {0} </_characterDatas> </CharacterIKSettingStandard>
        """, 1.00556f, .1f)]
    public void A_hand_comes_to_where_the_sizes_of_those_who_meet_ask_for_it(string setting, float height, float ahead)
    {
        Begin();
        const string Data = "<CharacterData BodyType='RightHand' HandPosition='#hand' TargetPosition='#target' CharacterIndex='";
        var limb = new Template($"""
            <Object> <CharacterIK BodyType="RightHand"> <_characterIKSettings> {string.Format(null, setting, Data + "0' />", Data + "1' />")} </_characterIKSettings> </CharacterIK>
              <Object id="hand" LocalPosition="0,1,0.1" /> <Object id="target" LocalPosition="0,1,0" /> <Object id="base" LocalPosition="0,0.5,0" />
            </Object>
            """, "test").Instantiate().Get<CharacterIK>()!;
        AssertNear(new(0, height, ahead), limb._characterIKSettings[0].ComputePositionAndRotation(Limb.Find(Branch, 0, limb.BodyType)!.Value).Position);
    }

    /// <summary>In their dance the first one's right hand touches the second one's left hand.</summary>
    [Fact]
    public void Hands_that_meet_in_the_dance_meet_whatever_the_sizes_and_as_long_as_they_should()
    {
        Begin();
        LiveApplication.Initialized = true;
        var timeline = new TimelineAsset();
        var director = new SceneObject("Limbs").Add<Director>();
        foreach (var (index, hand) in new[] { (0, CharacterIKSetting.CharacterBodyType.RightHand), (1, CharacterIKSetting.CharacterBodyType.LeftHand) })
        {
            var limb = new SceneObject("Limb").Add<CharacterIK>();
            (limb.CharacterIndex, limb.BodyType, limb._characterIKSettings) = (index, hand, [new CharacterIKSettingV2()]);
            var track = timeline.Add<CharacterIKTimelineTrack>("");
            track.AddClip(new CharacterIKTimelineClip
            {
                Setting = { Enabled = true, PivotType = CharacterIKSettingV2.PivotType.Character, PositionCharacterWeights = [.5f, .5f] },
            }, 1, 2).EaseIn = 1;
            director.Bind(track, limb);
        }
        timeline.Add<LiveCharacterIKDisableTimelineTrack>("").AddClip(new LiveCharacterIKDisableTimelineClip(), 2.5, .1);
        director.Asset = timeline;

        float apart = Apart(0);
        Assert.InRange(apart, .1f, 1);
        Assert.InRange(Apart(1.5), apart * .3f, apart * .7f);
        Assert.InRange(Apart(2), 0, .003f);
        for (int i = 0; i < 50; i++) Apart(2);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 50; i++) Apart(2);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        // Frames in which no timeline speaks
        Assert.InRange(Pose(), 0, .003f);
        Assert.Equal(apart, Apart(2.5), .001f);
        // The end is held, and so are the hands.
        Assert.InRange(Apart(3), 0, .003f);
        director.Stop();
        Assert.Equal(apart, Pose(), .001f);

        float Apart(double time)
        {
            director.Time = time;
            director.Evaluate();
            return Pose();
        }

        static float Pose()
        {
            Performers.ResetJoints();
            Performers.Place();
            return Vector3.Distance(Get(0).GetBodyTransform("RightHand")!.Position, Get(1).GetBodyTransform("LeftHand")!.Position);
        }
    }

    [Fact]
    public void Soft_shadows_fade_as_somebody_leaves_the_floor()
    {
        Begin();
        var shadows = new SceneObject("Shadows").Add<CharacterShadowMeshView>();
        LiveApplication.Initialized = true;
        var man = Get(2);
        // The others are in the air.
        foreach (int i in (int[])[0, 1]) PlaceLegs(Get(i), 1, 1);
        (float Hips, float Ankle, float Knee, int Quads)[] cases = [(.9f, .08f, .45f, 10), (.9f, .2242f, .6f, 8), (.9f, .38f, .8f, 0), (.6f, .08f, .45f, 11), (-1, .08f, .45f, 0)];
        foreach (var (hips, ankle, knee, quads) in cases)
        {
            man.CharacterPositionRoot.LocalPosition = new(2, hips, 0);
            PlaceLegs(man, ankle, knee);
            Loop.Step();
            var corners = shadows.Object.Get<MeshRenderer>()!.Mesh!.Positions;
            Assert.Equal(quads, corners.Chunk(4).Count(quad => quad[0] != quad[3]));
            if (quads > 0 && ankle < .2f) AssertNear(new(2.5f, .0001f, .5f), corners[0]);
        }

        // Toes that point to +x.
        static void PlaceLegs(CharacterView view, float ankle, float knee)
        {
            foreach (string side in (string[])["Left", "Right"])
            {
                float x = view.CharacterPositionRoot.Position.X;
                view.GetBodyTransform(side + "Leg")!.Position = new(x, knee, 0);
                view.GetBodyTransform(side + "Foot")!.Position = new(x - .05f, ankle, 0);
                view.GetBodyTransform(side + "ToeBase")!.Position = new(x + .05f, ankle, 0);
            }
        }
    }
}
