using System.Globalization;

namespace Gallery;

/// <summary>
/// Any exercises to any song, played as in a training day: "--song 17 --who 15 --exercises 101,143,204", from the first on again when the song
/// has room for more. "--from 42" begins that many seconds later.
/// </summary>
public sealed class Workout : Exhibit
{
    public override string About => "Any exercises to any song, as in a training day.";

    public TrainingPlayPresenter? Training { get; private set; }

    public override double Seconds => Training?.GameState.GameTime ?? 0;

    public override async Task Build()
    {
        long[] exercises = [.. (Option("--exercises") ?? "101").Split(',').Select(id => long.Parse(id, CultureInfo.InvariantCulture))];
        Training = await Begin(Number("--song", 17), Number("--who", 15), exercises);
        Tell(Training.Layout);
        if (Number("--from", 0) is > 0 and var from) Training.GameState.ResetSongTime(from);
    }

    /// <summary>Opens the game at the training itself; nothing of it is booked.</summary>
    public static async Task<TrainingPlayPresenter> Begin(long song, long instructor, params long[] exercises)
    {
        await TrainedPlayer.OpenContent();
        Scene.Active = await Scene.LoadAsync("TrainingRootScene");
        var application = new VemloApplication { Server = null!, ResourceLoader = new ResourcesResourceLoader() };
        application.Start(TrainingRootPresenter.GetLocator<TrainingPlayPresenter>(new()
        {
            [TrainingPlayPresenter.ParameterKeys.DebugTrainingMenu] = MakeMenu(song, instructor, exercises),
        }), Scene.FindAnywhere<RootView>()!);
        return await WaitForPage(application);
    }

    static TrainingMenu MakeMenu(long song, long instructor, long[] exercises)
    {
        var menu = new TrainingMenu();
        menu.GenerateForDebug(song, instructor, exercises[0]);
        var program = menu.CurrentProgram;
        if (program.Music.IsStretch) return menu;
        var rows = MasterManager.Instance.Database.TrainingAnimationTable;
        program.SetTrainingModels([.. program.TrainingModels.Select((_, i) => new TrainingModel(rows.FindById(exercises[i % exercises.Length])))]);
        return menu;
    }

    /// <summary>Says when what can be seen.</summary>
    static void Tell(ProgramLayout layout)
    {
        for (int i = 0; i < layout.Demos.Length; i++)
        {
            string turn = layout.ActualKeySeconds.FirstOrDefault(segment => segment.AnimationIndex == i && segment.SeparationChanged) is { } other
                ? string.Create(CultureInfo.InvariantCulture, $"other side {other.Start:0.0}, ") : "";
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{layout.Exercises[i].Model.Name}: shown from "
                + $"{layout.Demos[i].ActualStartSecond:0.0} to {layout.Demos[i].ActualEndSecond:0.0}, {turn}ends {layout.TrainingFinishSeconds[i]:0.0}"));
        }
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
}
