using DaluFramework;

namespace Vemlo;

/// <remarks>What happens when the player goes past a row, and at the end of the talk.</remarks>
public sealed partial class TalkPlayPresenter
{
    /// <summary>Where the picture of a program's end is kept until the day has been summed up.</summary>
    public static string SharedFilePath(int number) => Path.Combine(DataFolder.Persistent, $"shared_training_result_{number}.png");

    /// <returns>False when the talk doesn't go on to the next row.</returns>
    public async Task<bool> ExecuteParagraphFunction(string? key)
    {
        // What opens needs the room; only a question goes with the words before it.
        if (!string.IsNullOrEmpty(key) && !key.EndsWith("_question", StringComparison.Ordinal)) view.HideMessageView();
        switch (key)
        {
            case "tutorial_enter_name":
                tutorialDebugMenu?.Dispose();
                tutorialDebugMenu = null;
                using (var dialog = await TutorialDialogPresenter.LoadAsync(TutorialDialogMode.EnterName))
                {
                    await dialog.ShowModalAsync();
                    GameData.Instance.Name = dialog.UserName;
                    GameData.Instance.Save();
                }
                return true;
            case "tutorial_training_chart":
                await DialogPresenter.ShowAndDisposeAsync(TutorialDialogPresenter.LoadAsync(TutorialDialogMode.TrainingChart));
                return true;
            case "tutorial_character_select":
                await SelectTrainer(isTutorial: true, TalkType.TutorialAfterCharacterSelected);
                return false;
            case "training_result_character_select":
                await SelectTrainer(isTutorial: false, TalkType.TrainingResultCharacterSelected);
                return false;
            case "training_result" when TalkModel.TrainingResultModel is { } day:
                await DialogPresenter.ShowAndDisposeAsync(TrainingAllResultDialogPresenter.LoadAsync(day));
                return true;
            case "training_result_stamp" when TalkModel.TrainingResultModel != null:
                await DialogPresenter.ShowAndDisposeAsync(TrainingResultStampDialogPresenter.LoadAsync());
                TalkModel.CompleteParagraph();
                // The next words need no tap.
                ExecuteTaskLater(OnNext);
                return true;
            case "training_result_award":
                foreach (var award in GameData.Instance.AwardModel.CheckAllNewAchievement(isApply: true))
                    await AwardGetDialogPresenter.ShowAwardDialogAsync(award);
                return true;
            case "training_result_level_question":
                await GlobalDialogPresenter.ShowModalAsync("今日のトレーニングは・・・", "", [new(1, "疲れた"), new(2, "ちょうど"), new(3, "余裕")]);
                return true;
            case "training_result_continue_question":
                return await AskWhetherToContinue();
            default: return true;
        }
    }

    async Task ShowCompanionsToSkipTo()
    {
        tutorialDebugMenu = new();
        SubscribeEventToTask(tutorialDebugMenu.SelectCharacterEvent, OnTutorialDebugSelectCharacter);
        await tutorialDebugMenu.LoadAsync();
    }

    async Task OnTutorialDebugSelectCharacter(int characterId)
    {
        var data = GameData.Instance;
        data.UpdateTrainer(MasterManager.Instance.Database.TrainerTable.All.First(trainer => trainer.CharacterId == characterId));
        GameDataUtil.AddStampCard(data.CurrentTrainer!.Id);
        data.Name = "test";
        data.Save();
        await LeaveFor(PresenterLocator.OfType<HomePresenter>());
    }

    async Task<bool> AskWhetherToContinue()
    {
        var row = TalkModel.CurrentParagraph!;
        // His question again: what he says can't be read behind the dialog.
        int answer = await GlobalDialogPresenter.ShowModalAsync(row.Message ?? "", "", [new(1, "はい"), new(2, "いいえ")]);
        if (answer is not (1 or 2)) return true;
        if (IndexOf(answer == 1 ? row.Arg1 : row.Arg2, 0) is not { } index) return false;
        TalkModel.SetCurrentCommandIndex(index);
        return true;
    }

    /// <summary>Lets the player choose who goes on with the talk, and begins what he has to say.</summary>
    async Task SelectTrainer(bool isTutorial, TalkType next)
    {
        Trainer[] trainers = [.. MasterManager.Instance.Database.TrainerTable.All];
        var (isLoaded, dialog) = await ExecuteSingleLoadingTask<TrainerSelectDialogPresenter>(false,
            async () => (TransitionResult.Ok, await TrainerSelectDialogPresenter.LoadAsync(this, trainers, isTutorial)));
        if (!isLoaded)
        {
            await OnNavigationFailed(true);
            return;
        }
        var data = GameData.Instance;
        using (dialog)
        {
            await dialog!.ChooseAsync();
            data.UpdateTrainer(trainers.First(trainer => trainer.CharacterId == dialog.SelectedCharacterId));
            GameDataUtil.AddStampCard(data.CurrentTrainer!.Id);
            if (!isTutorial)
            {
                data.PrevMuscleLoad = MuscleLoad.None;
                TalkModel.TrainingResultModel!.TrainingMenu.SetNextTrainerSelected();
            }
            data.Save();
        }
        TalkModel.Reload(TalkModel.Find(next, data.CurrentCharacter!.Id));
        await RootView.SetActiveFadeAsync(true, FadeSeconds);
        await ShowSpeaker(data.CurrentCharacter);
        view.SetInstructor(data.CurrentCharacter);
        if (!await ExecuteSingleLoadingTask(false, LoadAssetsAsync))
        {
            await OnNavigationFailed(true);
            return;
        }
        await RootView.SetActiveFadeAsync(false, FadeSeconds);
        ExecuteTaskLater(OnNext);
    }

    /// <summary>What a training brings at the end of its talk.</summary>
    async Task ShowResults()
    {
        if (TalkModel.TrainingProgramResultModel is { } program) await CelebrateProgram(program);
        if (TalkModel.TrainingResultModel is { } day) CloseDay(day);
    }

    async Task CelebrateProgram(TrainingProgramResultModel program)
    {
        view.HideMessageView();
        await DialogPresenter.ShowAndDisposeAsync(TrainingResultDialogPresenter.LoadAsync(program));
        await Stage.ShowFinely(() => view.TakeScreenShot(SharedFilePath(program.CurrentProgramNum)));
        program.ScreenShotCharacterViewportPosition = Stage.GetCharacterViewportPosition();
        GameData.Instance.Save();
        if (program.CurrentProgramNum < program.TotalProgramCount) return;
        await DialogPresenter.ShowAndDisposeAsync(TrainingAllClearAnimationDialogPresenter.LoadAsync());
        await RootView.SetActiveFadeAsync(true, .3f);
        // A breath between the joy and the talk about the day.
        await Frames.Delay(.2);
    }

    static void CloseDay(TrainingResultModel day)
    {
        day.TrainingMenu.SetTrainingResultDisplayed();
        GameData.Instance.Save();
        PushNotificationManager.Refresh();
    }
}
