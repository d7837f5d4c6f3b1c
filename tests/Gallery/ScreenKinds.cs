using DALU2;
using DALU2.Live;
using Engine;
using Vemlo;

namespace Gallery;

/// <summary>
/// Kinds of screens that no song uses yet, around an instructor who dances: a mixture of layers, glass, a lens, panels, blocks on which a picture is
/// thrown, a sky of cells, and a title over the finished picture.
/// </summary>
public class ScreenKinds : StageExhibit
{
    public override string About => "Screens of glass, panels, blocks and cells around an instructor.";

    public override async Task Build()
    {
        var panels = (await Open("Live/ScreenKinds")).Find<PanelColorView>()!;
        Color[] colors = [Color.Parse("FF4FA0"), Color.Parse("7CE4FF"), Color.Parse("44208C")];
        EachFrame(() => panels.SetColorAnimation(PanelColorView.AnimationType.ScrollBottomToTop, colors, 2, true, MathF.Floor((float)Time.Now * 8)));
    }

    /// <summary>Screens and their show, whose tracks move the objects of their names.</summary>
    protected static async Task<SceneObject> Open(string template)
    {
        var stage = await OpenStage(15, "motions/jumpingjack_2", LiveSceneType.Training);
        stage.CurrentCharacterAnimator!.Speed = 1;
        stage.UpdateCameraState(new() { Position = new(0, 2, 7.6f), LookAtPosition = new(0, 1.9f, -1), FieldOfView = 40 });
        var screens = Resources.Load<Template>(template)!.Instantiate();
        var show = screens.Get<Director>()!;
        foreach (var track in show.Asset!.OutputTracks) show.Bind(track, screens.Transform.Find(track.Name)!.Object);
        show.Rebuild();
        return screens;
    }
}

/// <summary>Screens of the older kind, on a floor of lamps that takes the shadows away where it shines.</summary>
public sealed class OlderScreens : ScreenKinds
{
    public override string About => "Older screens, and a floor of lamps that swallows shadows.";

    public override async Task Build()
    {
        var screens = await Open("Live/OlderScreens");
        screens.Find<PanelColorView>()!.SetColorAnimation(PanelColorView.AnimationType.Grid, [Color.Parse("FFB43C"), Color.Parse("5C8CFF"), Color.Parse("141A5C")]);
        LiveStageObjectManager.Instance.Add(screens.Find<LiveFloorScreen>()!);
        Resources.Load<Template>("Live/SoftShadows")!.Instantiate();
        Scene.FindAnywhere<FloorShadow>()!.Enabled = false;
    }
}
