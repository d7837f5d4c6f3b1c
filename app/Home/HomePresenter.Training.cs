namespace Vemlo;

/// <remarks>The way to the training.</remarks>
partial class HomePresenter
{
    const float PauseBeforeTraining = .5f;

    /// <summary>The line that starts the training has been said: from now on nothing distracts the companion.</summary>
    bool isOnTheWayToTraining;

    async Task OnTraining()
    {
        CommonSeManager.Instance.PlayOk1Effect();
        // The day may have changed since the page was opened.
        switch (TrainingMenu.GetMenuState())
        {
            case TrainingMenu.MenuState.Started:
                await Frames.Delay(PauseBeforeTraining);
                await Open(PresenterLocator.OfType<TrainingStartPresenter>(), clearHistory: true);
                break;
            case TrainingMenu.MenuState.Result:
                await Frames.Delay(PauseBeforeTraining);
                var day = new TalkModel(TalkModel.Find(TalkType.TrainingResult, GameData.Instance.CurrentCharacter!.Id))
                {
                    TrainingResultModel = GameData.Instance.GenerateTrainingResultModel(),
                };
                await Open(TalkPlayPresenter.GetLocator(day), clearHistory: true);
                break;
            default:
                await StartDay();
                break;
        }
    }

    /// <summary>The companion says that it's time, gets ready, and the talk about today's menu follows.</summary>
    async Task StartDay()
    {
        isOnTheWayToTraining = true;
        var data = GameData.Instance;
        HomeTalk[] lines = [.. MasterManager.Instance.Database.HomeTalkTable.FindByCharacterId(data.CurrentCharacter!.Id).Where(line => line.IsTrainingStart)];
        var line = lines[Chance.Between(0, lines.Length - 1)];
        var voice = voiceHandler!.Play(line.AudioPath);
        view.SetTalk(line.Speaker ?? "", line.Message ?? "");
        view.MakeRoom();
        await Stage.PlayTrainingStartAnimation(data.CurrentTrainer!.TrainingStartMotion);
        // The way to the next page would cut him short.
        if (voice != null) await voice.WaitForPlayEnd();
        var occasion = GameDataUtil.IsFirstDayOfTrainerChanged() ? TalkType.LastResultNextDay : TalkType.TrainingPrepare;
        var talk = new TalkModel(TalkModel.Find(occasion, data.CurrentCharacter.Id));
        await RootView.SetActiveFadeAsync(true, FadeSeconds);
        Stage.ResetCameraAnimationUpdater();
        await Open(TalkPlayPresenter.GetLocator(talk), clearHistory: false);
    }
}
