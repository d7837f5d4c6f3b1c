/*
 * Compares all easings by sending one runner per row to and fro. Build writes the rows as markup,
 * collects the runners and starts an endless task for each.
 */
namespace Gallery;

public sealed class Tweens : EngineExhibit
{
    public override string About => "The ways to get from here to there. Code awaits a movement like anything else.";

    public override Task Build()
    {
        var eases = Enum.GetValues<Ease>();
        var page = Show(string.Concat(eases.Select((ease, i) => $"""
            <Text at="60,{40 + i * 78} 200x60" text="{ease}" fontSize="28" paint="white" />
            <Image at="270,{66 + i * 78} 940x8" sprite="pill" color="FFFFFF55" />
            <Image name="Runner" at="250,{46 + i * 78} 48x48" sprite="pill" paint="yellow" />
            """)));
        // The tracks and the ground are images too, hence the choice by name. The runners have to
        // come in the order of the eases, since the next line pairs them by index.
        var runners = page.FindAll<Image>().Where(image => image.Object.Name == "Runner").Select(image => (RectTransform)image.Transform).ToArray();
        for (int i = 0; i < eases.Length; i++) GoToAndFro(runners[i], eases[i]).Forget();
        return Task.CompletedTask;
    }

    static async Task GoToAndFro(RectTransform runner, Ease ease)
    {
        while (runner.IsAlive)
        {
            // Equal times in every row, four seconds a round with both rests, keep the runners
            // comparable.
            await Tween.Run(runner.Object, 0, 900, 1.5f, ease, x => runner.Offset = new(x, 0));
            await Frames.Delay(.5);
            await Tween.Run(runner.Object, 900, 0, 1.5f, ease, x => runner.Offset = new(x, 0));
            await Frames.Delay(.5);
        }
    }
}
