using DALU2;

namespace Gallery;

/// <summary>
/// Kinds of screens that no song uses yet, around an instructor who dances: a mixture of layers, glass, a lens, panels, blocks on which a picture is
/// thrown, a sky of cells, and a title over the finished picture. Switches do to all screens what they can do.
/// </summary>
public sealed class ScreenKinds : SwitchBoard
{
    public override string About => "Screens of glass, panels, blocks and cells around an instructor.";

    public override async Task Build()
    {
        var screens = await Open("Live/ScreenKinds");
        screens.Find<SpotLightShadowSource>()!.SetCameraEnabled(true);
        var panels = screens.Find<StudioStagePanelColorView>()!;
        Color[] colors = [Color.Parse("FF4FA0"), Color.Parse("7CE4FF"), Color.Parse("44208C")];
        Offer(screens, "Lamps", ScreenViewCaps.Grid, static (screen, isOn) => screen.SetGrid(isOn, 24));
        Offer(screens, "Dimmed", ScreenViewCaps.ColorLimit, static (screen, isOn) => screen.SetColorLimit(isOn ? .25f : 2));
        ShowSwitches("");
        EachFrame(() => panels.SetColorAnimation(PanelColorView.AnimationType.ScrollBottomToTop, colors, 2, loop: true, MathF.Floor((float)Time.Now * 8)));
    }

    void Offer(SceneObject screens, string name, ScreenViewCaps needed, Action<ScreenViewBase, bool> act) => Offer(name, [], isOn =>
    {
        foreach (var screen in screens.FindAll<ScreenViewBase>())
            if (screen.Caps.HasFlag(needed)) act(screen, isOn);
    });

    /// <summary>Layers play as if a show let them.</summary>
    public static async Task<SceneObject> Open(string template)
    {
        var stage = await OpenStage(15, "motions/jumpingjack_2", LiveSceneType.Training);
        stage.CurrentCharacterAnimator!.Speed = 1;
        stage.UpdateCameraState(new() { Position = new(0, 2, 7.6f), LookAtPosition = new(0, 1.9f, -1), FieldOfView = 40 });
        var screens = Resources.Load<Template>(template)!.Instantiate();
        var films = screens.FindAll<TextureMovieLayer>().ToArray();
        var (side, seen) = (screens.Find<LiveSubCameraEffect>(), screens.Transform.Find("seen")?.Object.Get<UvAnimationLayer>());
        LiveApplication.Instance.CurrentPlaySetting = new LivePlaySetting { LiveMultiEffectId = 1 };
        EachFrame(() =>
        {
            foreach (var film in films) film.Setting?.Play((float)Time.Now, 0);
            // What its own camera sees hangs beside it.
            if (side != null) seen!.Setting!.Texture = side.Show();
        });
        return screens;
    }
}
