using DALU2;

namespace Gallery;

/// <summary>
/// The stage with an instructor in one clip: "bend --scene Training --who 6 --motion squat_2 --face a". "--look Evening" lights it otherwise,
/// "--spot on" throws his shadow. "--turn 35 --height 1.5 --distance 1.4" looks at him from elsewhere, in degrees and metres.
/// </summary>
public sealed class Bend : StageExhibit
{
    public override string About => "The stage with one instructor in one motion, in any light.";

    public override async Task Build()
    {
        int who = Number("--who", 15);
        var stage = await OpenStage(who, $"motions/{Option("--motion") ?? $"wave_{who}_1"}", Enum.Parse<LiveSceneType>(Option("--scene") ?? "Home"));
        foreach (var renderer in stage.CurrentCharacterAnimator!.Object.FindAll<SkinnedRenderer>())
            if (renderer.IndexOfShape(Option("--face") ?? "smile") is >= 0 and var shape) renderer.SetShape(shape, 1);
        if (Option("--spot") != null) stage.SwitchCharacterSpotLightShadow(true);
        if (Option("--look") is { } look) StageLooks.Instance.Show(Resources.Load<StageLook>($"Live/Looks/{look}")!);
        if (Option("--turn") != null) WatchFromAllSides(Number("--turn", 0f), Number("--height", .95f), Number("--distance", 4.8f));
        StageShow.Instance.Begin(new() { Tempo = 120 });
        EachFrame(static () => LiveTimelineManager.Instance.SceneTime = Time.Now % 60);
    }
}
