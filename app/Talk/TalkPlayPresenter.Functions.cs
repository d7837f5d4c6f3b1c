using System.Collections.Frozen;

namespace Vemlo;

/// <remarks>What happens when the player goes past a row, and at the end of the talk.</remarks>
public sealed partial class TalkPlayPresenter
{
    /// <summary>What can hang on a row.</summary>
    /// <param name="EndsTalk">Another talk takes the place of this one: nothing behind the row is played.</param>
    /// <param name="Execute">Answers false when the talk doesn't go on to the next row.</param>
    public sealed record Function(bool EndsTalk, Func<TalkPlayPresenter, Task<bool>> Execute);

    /// <summary>By their names in the scripts.</summary>
    public static readonly FrozenDictionary<string, Function> Functions = new Dictionary<string, Function>
    {
        ["tutorial_enter_name"] = GoOnAfter(talk => talk.AskForName()),
        ["tutorial_training_chart"] = GoOnAfter(_ =>
            DialogPresenter.ShowAndDisposeAsync(TutorialDialogPresenter.LoadAsync(TutorialDialogMode.TrainingChart))),
        ["tutorial_character_select"] = GoOnWith(TalkType.TutorialAfterCharacterSelected),
        ["training_result"] = GoOnAfter(talk => talk.TalkModel.TrainingResultModel is { } day
            ? DialogPresenter.ShowAndDisposeAsync(TrainingAllResultDialogPresenter.LoadAsync(day)) : Task.CompletedTask),
        ["training_result_stamp"] = GoOnAfter(talk => talk.TalkModel.TrainingResultModel != null ? talk.ShowStamp() : Task.CompletedTask),
        ["training_result_award"] = GoOnAfter(_ => AwardGetDialogPresenter.ShowNewAwardsAsync()),
        ["training_result_level_question"] = GoOnAfter(_ =>
            GlobalDialogPresenter.ShowModalAsync("今日のトレーニングは・・・", "", [new(1, "疲れた"), new(2, "ちょうど"), new(3, "余裕")])),
        ["training_result_continue_question"] = new(EndsTalk: false, talk => talk.AskWhetherToContinue()),
        ["training_result_character_select"] = GoOnWith(TalkType.TrainingResultCharacterSelected),
    }.ToFrozenDictionary();

    /// <summary>Where the picture of a program's end is kept until the day has been summed up.</summary>
    public static string SharedFilePath(int number) => Path.Combine(DataFolder.Persistent, $"shared_training_result_{number}.png");

    static Function GoOnAfter(Func<TalkPlayPresenter, Task> action) => new(EndsTalk: false, async talk =>
    {
        await action(talk);
        return true;
    });

    /// <summary>The player chooses a companion, who goes on with a talk of his own.</summary>
    static Function GoOnWith(TalkType next) => new(EndsTalk: true, async talk =>
    {
        await talk.ChangeSpeaker(next);
        return false;
    });

    /// <returns>False when the talk doesn't go on to the next row.</returns>
    public async Task<bool> ExecuteParagraphFunction(string? key)
    {
        if (string.IsNullOrEmpty(key)) return true;
        // What opens needs the room; only a question goes with the words before it.
        if (!key.EndsWith("_question", StringComparison.Ordinal)) view.HideMessageView();
        return !Functions.TryGetValue(key, out var function) || await function.Execute(this);
    }

    async Task AskForName()
    {
        tutorialDebugMenu?.Dispose();
        tutorialDebugMenu = null;
        using var dialog = await TutorialDialogPresenter.LoadAsync(TutorialDialogMode.EnterName);
        await dialog.ShowModalAsync();
        Data.Name = dialog.UserName;
        Data.Save();
    }

    async Task ShowStamp()
    {
        await DialogPresenter.ShowAndDisposeAsync(TrainingResultStampDialogPresenter.LoadAsync());
        TalkModel.CompleteParagraph();
        // The next words need no tap.
        ExecuteTaskLater(OnNext);
    }

    async Task<bool> AskWhetherToContinue()
    {
        var row = TalkModel.CurrentParagraph!;
        // The question again: behind the dialog it can't be read.
        int answer = await GlobalDialogPresenter.ShowModalAsync(row.Message ?? "", "", [new(1, "はい"), new(2, "いいえ")]);
        if (answer is not (1 or 2)) return true;
        if (IndexOf(answer == 1 ? row.Arg1 : row.Arg2, 0) is not { } index) return false;
        TalkModel.SetCurrentCommandIndex(index);
        return true;
    }

    async Task ChangeSpeaker(TalkType next)
    {
        if (await CompanionChoice.RunAsync(this, isTutorial: next == TalkType.TutorialAfterCharacterSelected) is not { } trainer)
        {
            await OnNavigationFailed(forceTitle: true);
            return;
        }
        GameDataUtil.AddStampCard(trainer.Id);
        if (TalkModel.TrainingResultModel is { } day)
        {
            Data.PrevMuscleLoad = MuscleLoad.None;
            day.TrainingMenu.SetNextTrainerSelected();
        }
        Data.Save();
        await Begin(TalkModel.Find(next, trainer.CharacterId), Data.CurrentCharacter!);
    }

    /// <summary>Begins another talk on the same page.</summary>
    async Task Begin(Talk talk, Character speaker)
    {
        TalkModel.Reload(talk);
        await RootView.SetActiveFadeAsync(true, FadeSeconds);
        await ShowSpeaker(speaker);
        view.SetInstructor(speaker);
        if (!await ExecuteSingleLoadingTask(canRetry: false, LoadAssetsAsync))
        {
            await OnNavigationFailed(forceTitle: true);
            return;
        }
        await RootView.SetActiveFadeAsync(false, FadeSeconds);
        ExecuteTaskLater(OnNext);
    }

    async Task ShowCompanionsToSkipTo()
    {
        tutorialDebugMenu = new();
        SubscribeEventToTask(tutorialDebugMenu.SelectCharacterEvent, OnTutorialDebugSelectCharacter);
        await tutorialDebugMenu.LoadAsync();
    }

    async Task OnTutorialDebugSelectCharacter(int characterId)
    {
        Data.UpdateTrainer(MasterManager.Instance.Database.TrainerTable.All.First(trainer => trainer.CharacterId == characterId));
        GameDataUtil.AddStampCard(Data.CurrentTrainer!.Id);
        Data.Name = "test";
        Data.Save();
        await LeaveFor(PresenterLocator.OfType<HomePresenter>());
    }

    /// <summary>What a training brings at the end of its talk.</summary>
    async Task ShowResults()
    {
        if (TalkModel.TrainingProgramResultModel is { } program) await CelebrateProgram(program);
        if (TalkModel.TrainingResultModel is { } day) LeaveDayBehind(day);
    }

    async Task CelebrateProgram(TrainingProgramResultModel program)
    {
        view.HideMessageView();
        Stage.SetCovered(true);
        try
        {
            await DialogPresenter.ShowAndDisposeAsync(TrainingResultDialogPresenter.LoadAsync(program));
        }
        finally
        {
            Stage.SetCovered(false);
        }
        // The picture to share shows him as usual.
        await Frames.Delay(.35);
        await Stage.ShowFinely(() => view.TakeScreenShot(SharedFilePath(program.CurrentProgramNum)));
        program.ScreenShotCharacterViewportPosition = Stage.GetCharacterViewportPosition();
        Data.Save();
        if (program.CurrentProgramNum < program.TotalProgramCount) return;
        await DialogPresenter.ShowAndDisposeAsync(TrainingAllClearAnimationDialogPresenter.LoadAsync());
        await RootView.SetActiveFadeAsync(true, .3f);
        // A breath between the joy and the talk about the day.
        await Frames.Delay(.2);
    }

    /// <summary>From now on the day's result isn't shown again, so its pictures can go.</summary>
    static void LeaveDayBehind(TrainingResultModel day)
    {
        day.TrainingMenu.SetTrainingResultDisplayed();
        Data.Save();
        for (int number = 1; number <= day.TrainingPrograms.Count; number++) SafeFile.TryDelete(SharedFilePath(number));
        PushNotificationManager.Refresh();
    }
}
