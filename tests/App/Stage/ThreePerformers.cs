/*
 * Sets up a bare stage with a camera and an empty position clip for tests of three performers who
 * dance together. The constructor creates the managers from a template and puts the clip into the
 * "Camera" director. A derived test can fill places and calls Begin, which makes the performers,
 * starts the timelines and puts everyone in position. Get relies on Begin having run.
 */
using DALU2;
using DALU2.Live.Character;

namespace Tests.App.Stage;

/// <summary>A man of 1.2 times the usual size, one of 0.9 and one of the usual size. In their dance each stands a metre beside the one before.</summary>
public abstract class ThreePerformers : WorldTest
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
          <Object name="C_3_C_FaceLookTargetSwitch" /> <Object name="C_3_C_FaceLookLocatorSwitch" /> <Object name="C_3_FaceLookLocator" /> <Object name="C_3_C_TearSwitch" />
        </Object>
        """;

    /// <summary>
    /// The index is the performer's number, which Make writes into the markup as the name of his
    /// size data and Scales parses back. With three sizes, Make takes 0 to 2.
    /// </summary>
    static readonly float[] Sizes = [1.2f, .9f, 1];

    protected readonly CharacterPositionTimelineClip places = new();

    protected static LiveCharacterModel Make(int index) => new(index, index, new()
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

    protected static LiveCharacterManager Performers => LiveCharacterManager.Instance;

    protected static TimelineBranch Branch => LiveTimelineManager.Instance.CurrentTimelineBranch!;

    protected static CharacterView Get(int index) => Branch.CharacterManager.GetCharacterView(index)!;

    protected ThreePerformers()
    {
        // The managers are reached through their Instance properties below, so the template has to
        // be instantiated first.
        var root = new Template("""
            <Object name="Stage">
              <LiveApplication /> <LiveStageObjectManager /> <LiveCharacterManager />
              <LiveTimelineManager> <_directorSet _masterDirector="#master"> <_subDirectorInfos> <DirectorInfo _name="Camera" _director="#places" /> </_subDirectorInfos> </_directorSet> </LiveTimelineManager>
              <Object id="master"> <Director playsOnLoad="false"> <asset length="10" /> </Director> <Camera /> </Object>
              <Object id="places"> <Director playsOnLoad="false" /> </Object>
            </Object>
            """, "stage").Instantiate();
        var timeline = new TimelineAsset();
        // The clip covers the same ten seconds as the master's asset, so it applies during the
        // whole loop.
        timeline.Add<CharacterPositionTimelineTrack>("").AddClip(places, 0, 10);
        LiveTimelineManager.Instance.MVDirectorSet.GetSubDirector("Camera")!.Asset = timeline;
        LiveApplication.Instance.Initialize(new(), root.Find<Camera>()!);
    }

    protected static void Begin(params ILiveMotionPropModelData?[] props)
    {
        // Performers come before the timelines, and positions are written only when Get can find
        // views in the current branch. Place comes last, with x at 0, 1 and 2 and everyone at 0.9,
        // the height of the hips in Body.
        Performers.Initialize([Make(0), Make(1), Make(2)], [], new(), forceActualScale: true);
        LiveTimelineManager.Instance.Initialize(props, null, new(), autoUpdateTimelineBranch: false, DirectorWrap.Loop);
        for (int i = 0; i < 3; i++) Get(i).CharacterPositionRoot.LocalPosition = new(i, .9f, 0);
        Performers.Place();
    }

    /// <summary>
    /// The length of the whole difference counts, not each axis, and a failure shows both points.
    /// </summary>
    protected static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"{actual} isn't {expected}.");
}
