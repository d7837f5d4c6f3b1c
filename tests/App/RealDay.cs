using Gallery;
using Vemlo;

namespace Tests.App;

/// <summary>A day with all that the game has, entered by one of its pages.</summary>
public abstract class RealDay : WorldTest
{
    /// <summary>The player has chosen his companion, and the day's menu is drawn.</summary>
    protected static GameData Begin()
    {
        ShippedContent.Open();
        Loop.Wait(TrainedPlayer.OpenContent());
        var data = GameData.Instance;
        data.Initialize();
        data.UpdateTrainer(MasterManager.Instance.Database.TrainerTable.All[0]);
        GameDataUtil.AddStampCard(data.CurrentTrainer!.Id);
        data.GenerateTrainingMenu();
        return data;
    }

    protected static TrainingRootPresenter Enter<TPage>(Dictionary<string, object?>? parameters = null) where TPage : TrainingRootNavigatedPresenter
    {
        Scene.Active = Loop.Wait(Scene.LoadAsync("TrainingRootScene"));
        var application = new VemloApplication { Server = null!, ResourceLoader = new ResourcesResourceLoader() };
        application.Start(TrainingRootPresenter.GetLocator<TPage>(parameters), Scene.FindAnywhere<RootView>()!);
        while (application.CurrentPresenter is not TrainingRootPresenter { CurrentPage: not null }) Loop.Step();
        return (TrainingRootPresenter)application.CurrentPresenter;
    }

    /// <summary>The day has a single program, in hands-free mode: everything goes on by itself.</summary>
    protected static TrainingRootPresenter EnterProgram(int song, int instructor, params int[] exercises)
    {
        var data = Begin();
        data.IsHandsFreeMode = true;
        var (menu, rows) = (data.TrainingMenu!, MasterManager.Instance.Database.TrainingAnimationTable);
        menu.GenerateForDebug(song, instructor, exercises[0]);
        menu.CurrentProgram.SetTrainingModels([.. exercises.Select(id => new TrainingModel(rows.FindById(id)))]);
        menu.StartTrainingProgram();
        var root = Enter<TrainingStartPresenter>();
        // Without speakers sound keeps step with the frames.
        Sound.Detach();
        return root;
    }
}
