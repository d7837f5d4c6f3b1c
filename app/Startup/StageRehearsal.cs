using DALU2.Live;

namespace Vemlo;

/// <summary>
/// Shows the empty stage once, unseen. Drivers prepare a shader when something is first drawn with it, which takes a second or two for
/// everything on the stage and its performers; so it happens behind the splash, and not after the player's first tap.
/// </summary>
static class StageRehearsal
{
    static Task? performance;

    /// <summary>It happens only once. There is one stage at a time, so others wait for its end.</summary>
    public static Task RunAsync() => performance ??= PerformAsync();

    static async Task PerformAsync()
    {
        MasterManager.Instance.Initialize();
        using var stage = new LiveScenePresenter();
        try
        {
            await stage.LoadAsync();
            // A player who skips the splash must not take the stage with him.
            stage.View!.Object.Keep();
            await Show(stage.View, LiveSceneType.Home);
            // Long enough to see whether the machine can keep up; if not, the next scene has a simpler picture.
            for (int i = 0; i < PictureWatch.Patience; i++) await Frames.Next();
            await Show(stage.View, LiveSceneType.Talk);
        }
        catch (Exception e)
        {
            // The first screen that needs the stage tells the player what is wrong with it.
            Log.Error("The stage could not be rehearsed.", e);
        }
    }

    static async Task Show(LiveSceneView stage, LiveSceneType scene)
    {
        stage.SetSceneType(scene);
        stage.UpdateSceneState();
        await Frames.Next();
    }
}
