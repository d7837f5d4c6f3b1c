using System.Globalization;
using DALU2;
using DaluFramework;
using Engine;
using Vemlo;

namespace Gallery;

/// <summary>
/// Any exercises to any song, played as in a training day: "--song 17 --who 15 --exercises 101,143,204", from the first on again when the song
/// has room for more. "--from 42" begins that many seconds later.
/// </summary>
public sealed class Workout : Exhibit
{
    public override async Task Build()
    {
        await TrainedPlayer.OpenContent();
        Scene.Active = await Scene.LoadAsync("TrainingRootScene");
        var application = new VemloApplication { Server = null!, ResourceLoader = new ResourcesResourceLoader() };
        var page = TrainingRootPresenter.GetLocator<TrainingPlayPresenter>(new() { [TrainingPlayPresenter.ParameterKeys.DebugTrainingMenu] = MakeMenu() });
        application.Start(page, Scene.FindAnywhere<RootView>()!);
        var training = await WaitForPage(application);
        if (Number("--from", 0) is > 0 and var from) training.GameState.ResetSongTime(from);
    }

    static TrainingMenu MakeMenu()
    {
        long[] exercises = [.. (Option("--exercises") ?? "101").Split(',').Select(id => long.Parse(id, CultureInfo.InvariantCulture))];
        var menu = new TrainingMenu();
        menu.GenerateForDebug(Number("--song", 17), Number("--who", 15), exercises[0]);
        var program = menu.CurrentProgram;
        if (program.Music.IsStretch) return menu;
        var rows = MasterManager.Instance.Database.TrainingAnimationTable;
        program.SetTrainingModels([.. program.TrainingModels.Select((_, i) => new TrainingModel(rows.FindById(exercises[i % exercises.Length])))]);
        return menu;
    }

    static async Task<TrainingPlayPresenter> WaitForPage(VemloApplication application)
    {
        while (true)
        {
            if (application.CurrentPresenter is TrainingRootPresenter { CurrentPage: TrainingPlayPresenter page }
                && page.GameState.CurrentState == TrainingGameState.State.Playing) return page;
            await Frames.Next();
        }
    }

    static int Number(string option, int otherwise) => Option(option) is { } text ? int.Parse(text, CultureInfo.InvariantCulture) : otherwise;
}
