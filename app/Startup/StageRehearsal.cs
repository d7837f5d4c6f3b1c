using DALU2;
using DALU2.Live;
using Engine;

namespace Vemlo;

/// <summary>
/// Shows the stage once to nobody. Drivers prepare a shader when something is first drawn with it, which takes a second or two for everything on
/// the stage; so it happens behind the splash, and not after the player's first tap.
/// </summary>
static class StageRehearsal
{
    static Task? withoutInstructor, withInstructor;

    /// <summary>Each part happens only once. Instructors take part when everything has been downloaded; the stage ships with the game.</summary>
    public static Task RunAsync()
    {
        if (withInstructor != null) return withInstructor;
        MasterManager.Instance.Initialize();
        using var content = new LiveInitialResourceLoader();
        bool isHere = OxelManager.CurrentLoadedCatalogVersions.Count > 0 && content.GetDownloadSize() == 0;
        return isHere ? withInstructor = PerformAsync(true) : withoutInstructor ??= PerformAsync(false);
    }

    static async Task PerformAsync(bool hasInstructor)
    {
        // There is one stage at a time.
        if (hasInstructor && withoutInstructor != null) await withoutInstructor;
        using var stage = new LiveScenePresenter();
        try
        {
            await stage.LoadAsync();
            // A player who skips the splash must not take the stage with him.
            stage.View!.Object.Keep();
            await Frames.Next();
            if (!hasInstructor) return;
            await stage.View.LoadCharacter(MasterManager.Instance.Database.CharacterTable.FindById((int)GameConsts.TutorialCharacterId), null);
            await Frames.Next();
            stage.View.SetSceneType(LiveSceneType.Home);
            stage.View.UpdateSceneState();
            // Long enough to see whether the machine can keep up; if not, the simpler picture is prepared too.
            for (int i = 0; i <= PictureWatch.Patience; i++) await Frames.Next();
            stage.View.UpdateSceneState();
            await Frames.Next();
            stage.View.SetSceneType(LiveSceneType.Talk);
            stage.View.UpdateSceneState();
            await Frames.Next();
        }
        catch (Exception e)
        {
            // Whoever needs the stage will tell the player what is wrong with it.
            Log.Error("The stage could not be rehearsed.", e);
        }
    }
}
