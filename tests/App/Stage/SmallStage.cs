/*
 * Builds a running stage from markup and tiny assets in memory, on which derived tests load
 * instructors and play gestures. The constructor ships the tables, adds the views and the picture,
 * and fills SmallHost, so that all of it is there when the stage starts to load. Afterwards a test
 * calls Show to bring in a character and Run to let time pass, and reads the outcome from stage or
 * Instructor. Dispose takes the stage down before the game beneath it.
 */
using DALU2;
using DALU2.Live.Character;
using Vemlo;
using Vemlo.Tables;
using Character = Vemlo.Character;

namespace Tests.App.Stage;

/// <summary>The real stage with instructors who are little more than a skeleton.</summary>
public abstract class SmallStage : SmallGame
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
        <Object id="picture" name="StagePicture">
          <LiveMainCameraEffect _spaceEffect="#effects" _bloomEffect="#effects" _opaqueCamera="#opaque" _transparentCamera="#opaque" />
          <LiveCameraManager _mainCameraEffect="#picture" _subCameraEffects="#side" /> <PictureWatch />
          <StageLooks _bloom="#effects" _softStage="#effects" _floorShadow="#effects">
            <_looks> <StageLook /> <StageLook /> <StageLook /> <StageLook /> <StageLook /> <StageLook /> </_looks>
          </StageLooks>
          <Object id="effects"> <LiveSpaceEffect _camera="#opaque" /> <LiveBloomEffect /> <SoftStage /> <FloorShadow /> </Object>
          <Object id="opaque"> <Camera /> </Object>
          <Object id="side"> <Camera enabled="false" /> <LiveSubCameraEffect _camera="#side" /> </Object>
          <LiveShaderSettingManager />
          <Object name="Background"> <Object name="Unmirrored"> <Object name="Floor">
            <MeshRenderer /> <InstancedMaterialRendererGroup />
          </Object> <Object name="Masts" /> </Object> </Object>
          <Object name="Song"> <Object name="Light"> <ColorObject /> </Object> <Object name="SecondLight"> <ColorObject /> </Object> </Object>
          <Object name="Concert"> <Object name="Screens"> <Object name="BesideWords" /> </Object> </Object>
        </Object>
        """;

    /// <summary>
    /// Missing has an address that the constructor doesn't offer, so loading him fails.
    /// </summary>
    protected static readonly Character Usual = new(1, AssetAddress: "small/usual"), Small = new(2, AssetAddress: "small/small"),
        Tall = new(3, AssetAddress: "small/tall"), Missing = new(4, AssetAddress: "small/missing");

    /// <summary>
    /// "lost" gets a row in the animation table but no clip, which makes its loading fail. Only
    /// "wave" is offered a second, looping clip.
    /// </summary>
    static readonly string[] Motions = ["nod", "wave", "lost"];

    protected readonly LiveSceneView stage;

    protected SmallStage()
    {
        Loop.Begin();
        Ship(new(
            new TalkAnimationTable([.. Motions.Select((m, i) => new TalkAnimation(i + 1, m, m, m == "wave", m, $"small/{m}"))]),
            new PropTable([new(1, "ball", "small/ball")]),
            new TalkPropAnimationTable([new(1, 2, 1, true, "wave", "small/ball/wave")])));
        Content.AddViews();
        var picture = new AssetPack();
        picture.AddMarkup("Live/DefaultLiveScene/Templates/StagePicture", Picture);
        Resources.Add(picture);
        SmallHost.Instance.Offer(
            ("small/usual", Man(1, 1)), ("small/small", Man(.92f, 1.1f)), ("small/tall", Man(1.2f, 1)),
            ("small/nod_1", Clip("nod")), ("small/wave_1", Clip("wave")), ("small/wave_2", Clip("waving", loop: true)),
            ("small/ball", new Template("<Object name='Ball'><Animator /><Object name='GodNull' /></Object>", "ball")), ("small/ball/wave_1", Clip("ball")),
            ("small/ball/wave_2", Clip("rolling", loop: true)));
        var loading = LiveSceneView.LoadAsync();
        // The constructor can't await, so the load has to be finished when LoadAsync returns; that
        // works because SmallHost completes requests at once.
        Assert.True(loading.IsCompletedSuccessfully, $"{loading.Exception}");
        stage = loading.Result;
    }

    /// <summary>
    /// The size scales the skeleton from Reference down, the other number only the head. So the
    /// small man's hips, 0.9 high, come to 0.9 × 0.92 = 0.828.
    /// </summary>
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

    /// <summary>
    /// Both positions of the hips are equal and match the skeleton, so a playing clip leaves them
    /// at (1, 0.9, 2). At half a second, a clip lasts 30 steps of Run.
    /// </summary>
    protected static AnimationClip Clip(string name, bool loop = false) => new()
    {
        Name = name, Length = .5f, Loop = loop,
        Poses = [new("Reference/Hips", 2) { Positions = [new(1, .9f, 2), new(1, .9f, 2)] }],
    };

    protected static CharacterView Instructor => LiveCharacterManager.Instance.GetCharacterView(0)!;

    /// <summary>
    /// The steps before and after the scene change let the loop take up first the new character and
    /// then the new scene before a test measures anything.
    /// </summary>
    protected async Task Show(Character character, string motion = "nod", LiveSceneType scene = LiveSceneType.Home)
    {
        Assert.True(await stage.LoadCharacter(character, motion));
        Loop.Step();
        stage.SetSceneType(scene);
        stage.UpdateSceneState();
        Loop.Step();
    }

    protected static void Run(double seconds)
    {
        // A step counts as a sixtieth of a second, and a broken number is rounded up: 0.05 s makes
        // 3 steps, 0.01 s makes 1.
        for (int i = 0; i < seconds * 60; i++) Loop.Step();
    }

    public override void Dispose()
    {
        // A test may have disposed the stage already, so it has to bear a second call.
        stage.Dispose();
        Loop.Step();
        base.Dispose();
    }
}
