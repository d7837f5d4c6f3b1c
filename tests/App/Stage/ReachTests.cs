/*
 * Checks that heads turn to other performers and that hands meet although the sizes differ. The
 * heads and the meeting hands go through whole frames: ResetJoints brings the joints back to their
 * pose, then Place applies looking and reaching. The test of single hand settings asks
 * ComputePositionAndRotation directly. The first performer has size 1.2 and the second .9, and the
 * expected numbers rest on these two.
 */
using DALU2.Live.Character;

namespace Tests.App.Stage;

/// <summary>Heads and hands find what they are meant for.</summary>
public sealed class ReachTests : ThreePerformers
{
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
            // Each case has to start from the unturned head, or the turn of the one before would
            // count as well.
            Performers.ResetJoints();
            Performers.Place();
            // The limit comes before the weight. The angle to the other's eyes is atan(.48) =
            // 25.64°; limited to 10 and halved it gives 5, while with a limit of 90 and full
            // weight it stays as it is.
            Assert.Equal(expected, Turn.ToAngles(head.LocalRotation).X, .01f);
        }
        Assert.Equal(Get(1).GetBodyTransform(CharacterBodyType.LookPivot), toggle.overrideTarget);
        Performers.IsReachOff = true;
        Performers.Place();
        Assert.Null(toggle.overrideTarget);
        look.IsEnabled = true;
        Performers.Place();

        // Looking was on again just before, so it is the switch that has to end it: both the turn
        // and the target must be gone.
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
        // A hand that is 10 cm ahead is .1 × 1.2 = .12 ahead for the first one. Meeting in the
        // middle, the height is (1.2 + .9) / 2 = 1.05, and with a weight of .75 it is .75 × 1.2 +
        // .25 × .9 = 1.125. With a base, only half a metre takes the other's size: .5 + .45 = .95.
        // The adjustment adds .02 for each tenth above normal size, 1.04 for 1.2; the value for
        // smaller ones must not count.
        Begin();
        // The text stops inside the last attribute, so that the index and the end of the tag can
        // be added for each of the two.
        const string Data = "<CharacterData BodyType='RightHand' HandPosition='#hand' TargetPosition='#target' CharacterIndex='";
        var limb = new Template($"""
            <Object> <CharacterIK BodyType="RightHand"> <_characterIKSettings> {string.Format(null, setting, Data + "0' />", Data + "1' />")} </_characterIKSettings> </CharacterIK>
              <Object id="hand" LocalPosition="0,1,0.1" /> <Object id="target" LocalPosition="0,1,0" /> <Object id="base" LocalPosition="0,0.5,0" />
            </Object>
            """, "test").Instantiate().Get<CharacterIK>()!;
        // Value throws if the limb isn't found, so a missing hand fails the test, too.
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
            // Nobody is so tall.
            track.AddClip(new CharacterIKTimelineClip
            {
                Setting = { Enabled = true, Conditions = [new() { Condition = CharacterConditionType.LargerThanThreshold, Threshold = 2 }] },
            }, 1, 1.5);
            // Each track moves only the limb it is bound to, so both hands need a track of their
            // own.
            director.Bind(track, limb);
        }
        // Reaching is off from 2.5 to 2.6, in the middle of the first clip, which lasts from 1 to
        // 3.
        timeline.Add<LiveCharacterIKDisableTimelineTrack>("").AddClip(new LiveCharacterIKDisableTimelineClip(), 2.5, .1);
        director.Asset = timeline;

        float apart = Apart(0);
        // Without reaching, the sizes must keep the hands apart, or the checks below would prove
        // nothing.
        Assert.InRange(apart, .1f, 1);
        // Halfway through the ease-in of one second, about half the distance is left. The clip
        // whose condition nobody meets runs at the same time and must not disturb this.
        Assert.InRange(Apart(1.5), apart * .3f, apart * .7f);
        Assert.InRange(Apart(2), 0, .003f);
        // These rounds let one-time work such as compiling and filling caches happen before memory
        // is measured.
        for (int i = 0; i < 50; i++) Apart(2);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 50; i++) Apart(2);
        // A frame that has settled must not allocate anything on this thread.
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        // Frames in which no timeline speaks
        Assert.InRange(Pose(), 0, .003f);
        Assert.Equal(apart, Apart(2.5), .001f);
        // The end is held, and so are the hands.
        Assert.InRange(Apart(3), 0, .003f);
        director.Stop();
        // Stopping lets go of the hands, unlike reaching the end: they are as far apart as in the
        // dance alone.
        Assert.Equal(apart, Pose(), .001f);

        float Apart(double time)
        {
            director.Time = time;
            director.Evaluate();
            return Pose();
        }

        // Makes a frame without evaluating the director, so that it also shows what remains of the
        // last evaluation.
        static float Pose()
        {
            Performers.ResetJoints();
            Performers.Place();
            return Vector3.Distance(Get(0).GetBodyTransform("RightHand")!.Position, Get(1).GetBodyTransform("LeftHand")!.Position);
        }
    }
}
