/*
 * Runs the home page from loading to leaving. LoadAsync prepares a hidden view behind a transition
 * cover and subscribes to its events; OnDidAppear then hands on the tasks that bring in the
 * companion, announce awards and ask about reminders. ShowCharacter picks the line, loads stage
 * and voices, and only then shows the view and lifts the cover. The line's id and the voice
 * handler are shared with the other parts of the class. Ways out to other screens go through
 * Leave, which fades the page back in if the switch fails.
 */
namespace Vemlo;

/// <summary>The page between trainings: the companion says a line of the day, and from here everything opens.</summary>
public sealed partial class HomePresenter : TrainingRootNavigatedPresenter
{
    const string PushNotificationAttentionShownPrefsKey = "HomePresenter-PushNotificationAttentionShown";
    const float FadeSeconds = .5f;
    const int ReminderTab = 3;

    HomeView view = null!;
    /// <summary>
    /// Set only while this cover still has to be lifted; Uncover takes it away.
    /// </summary>
    SceneTransitionView? transitionView;
    bool isCheckNewAward;

    public static class ParameterKeys
    {
        /// <summary>True: awards that were earned since the last time are announced.</summary>
        public const string IsCheckNewAward = "IsCheckNewAward";

        /// <summary>For the makers of the game: the id of the one line that is said. A touch leads back to their scene.</summary>
        public const string DebugHomeTalkId = "DebugHomeTalkId";
    }

    public override HomeView? View => view;

    public override PresenterLocator? DefaultPreviousLocator => PresenterLocator.OfType<TitlePresenter>();

    protected override async Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters, TrainingRootNavigatedView? view)
    {
        // Comes first because it also makes the line's character the current trainer and saves
        // that, which the steps below and ShowCharacter build on.
        if (TryGetParameter(parameters, ParameterKeys.DebugHomeTalkId, out long line)) FixHomeTalk(line);
        isCheckNewAward = parameters.GetValueOrDefault(ParameterKeys.IsCheckNewAward) is true;
        transitionView = await SceneTransitionView.LoadAsync();
        try
        {
            // A view that is handed over is used again if it is a home view; otherwise a new one
            // is loaded.
            this.view = view as HomeView ?? await HomeView.LoadAsync();
            var data = GameData.Instance;
            this.view.Initialize(GameDataUtil.GetTrainingDayCount(), TrainingMenu.GetMenuState(), new(data), data.GoalText);
            // Needs the view field, whose events it subscribes to.
            Initialize();
            return TransitionResult.Ok;
        }
        catch
        {
            // Not awaited, so that the failure is passed on at once while the cover goes.
            transitionView.HideAsync().Forget();
            throw;
        }
    }

    protected override void Initialize()
    {
        SubscribeEventToTask(view.MenuEvent, _ => OnMenu());
        SubscribeEventToTask(view.TrainingEvent, _ => OnTraining());
        SubscribeEventToTask(view.ShopEvent, _ => OnShop());
        SubscribeEventToTask(view.RecordEvent, _ => OnRecord());
        SubscribeEventToTask(view.MusicAppConnectEvent, _ => OnMusicAppConnect());
        SubscribeEventToTask(view.GoalSettingEvent, _ => OnGoalSetting());
        SubscribeEventToTask(view.NewDayEvent, _ => OnNewDay());
    }

    public override void OnDidAppear()
    {
        base.OnDidAppear();
        ExecuteTaskLater(ShowCharacter);
        ExecuteTaskLater(CheckNewAward);
        ExecuteTaskLater(ShowPushNotificationAttention);
    }

    async Task ShowCharacter()
    {
        // The choice opens only when there is no trainer yet, and loading starts only when there
        // is one. The order inside matters: the lines are looked up by the current character, the
        // character is loaded with the chosen line's motion, and the voices and the touch area
        // need the stage and its animator.
        bool isThere = (GameData.Instance.HasTrainer || await ChooseTrainer()) && await ExecuteSingleLoadingTask(canRetry: false, async () =>
        {
            GameData.Instance.LoadCharacter();
            ChangeHomeTalk();
            await LoadCharacter(GameData.Instance.CurrentCharacter!, CurrentHomeTalk.Motion, LiveSceneType.Home);
            await LoadAssetsAsync();
            SetupTouchCharacter();
            view.SetInstructor(GameData.Instance.CurrentCharacter!);
        });
        if (isThere) PlayHomeTalk();
        // The page before may have left its cover.
        await RootView.SetActiveFadeAsync(!isThere, 0);
        if (isThere)
        {
            view.Object.Active = true;
            view.Enter();
        }
        // Done on failure too: the root cover is still up then, and the title follows.
        await Uncover();
        if (!isThere) await OnNavigationFailed(forceTitle: true);
    }

    /// <summary>The game was left open over night. The companion's new line can only be read: perhaps everybody sleeps.</summary>
    async Task OnNewDay()
    {
        var data = GameData.Instance;
        // Comes before any await: it moves the view's day on, and until then the view raises the
        // event in each frame.
        view.Fill(GameDataUtil.GetTrainingDayCount(), TrainingMenu.GetMenuState(), new(data), data.GoalText);
        ChangeHomeTalk();
        view.SetTalk(CurrentHomeTalk.Speaker ?? "", CurrentHomeTalk.Message ?? "");
        // The voices loaded so far belong to yesterday's lines, and a touch may bring any of
        // today's.
        await LoadAssetsAsync();
    }

    Task Uncover()
    {
        // The field is emptied before the cover hides, so a second call finds nothing to do. After
        // ChooseTrainer has uncovered the page, the call at the end of ShowCharacter completes at
        // once.
        var cover = transitionView;
        transitionView = null;
        return cover.Alive()?.HideAsync() ?? Task.CompletedTask;
    }

    /// <summary>For a record that has no companion yet.</summary>
    /// <returns>False when none could be chosen.</returns>
    async Task<bool> ChooseTrainer()
    {
        view.Object.Active = false;
        // The root cover goes up before the transition cover is lifted, so the empty page isn't
        // seen behind the choice.
        await RootView.SetActiveFadeAsync(true, 0);
        await Uncover();
        if (await CompanionChoice.RunAsync(this, isTutorial: false) is not { } trainer) return false;
        var data = GameData.Instance;
        // Without a card the first day would leave no stamp.
        if (data.StampCardDatas.Count == 0) GameDataUtil.AddStampCard(trainer.Id);
        // RunAsync leaves saving to its caller; companion and card are stored together here.
        data.Save();
        return true;
    }

    async Task CheckNewAward()
    {
        if (!isCheckNewAward) return;
        await AwardGetDialogPresenter.ShowNewAwardsAsync();
        // Saved once the announcements are over.
        GameData.Instance.Save();
    }

    /// <summary>Asks once whether the game may remind of the training: not before the first one is done.</summary>
    async Task ShowPushNotificationAttention()
    {
        if (Preferences.Get(PushNotificationAttentionShownPrefsKey, 0) == 1) return;
        // Returns without setting the preference, so the question comes on a later visit: on day 1
        // after the training, from day 2 on in any case.
        if (GameDataUtil.GetTrainingDayCount() == 1 && !GameDataUtil.IsTrainingCompleteToday()) return;
        int answer = await GlobalDialogPresenter.ShowModalAsync("トレーニングをお誘いする\nリマインド通知を設定しますか？", "リマインド設定",
            [GlobalDialogButton.No(), GlobalDialogButton.Yes()]);
        // Stored for either answer and before the settings open, so that a "no" isn't asked again.
        // Answer 1 is the second button, yes.
        Preferences.Set(PushNotificationAttentionShownPrefsKey, 1);
        if (answer == 1)
            await DialogPresenter.ShowAndDisposeAsync(
                SystemDialogPresenter.LoadAsync(GameData.Instance, ReminderTab, trainingOnly: false, isStretch: false));
    }

    async Task Open(PresenterLocator page, bool clearHistory)
    {
        // For pages within the same navigator; if one can't be opened, the player is sent to the
        // title.
        if (!await Navigator.NavigateAsync(page, clearHistory)) await OnNavigationFailed(forceTitle: true);
    }

    Task LeaveFor(PresenterLocator screen, float fadeSeconds = FadeSeconds) =>
        Leave(() => Application.Instance.SwitchPresenterAsync(screen, RootTransitionType.Default, clearHistory: false), fadeSeconds);

    /// <summary>Covers the page first; when it has to stay, it is seen again.</summary>
    async Task Leave(Func<Task<bool>> open, float fadeSeconds = FadeSeconds)
    {
        await RootView.SetActiveFadeAsync(true, fadeSeconds);
        bool hasLeft = false;
        try
        {
            hasLeft = await open();
        }
        finally
        {
            // Reached with false both when the switch was refused and when it threw; in the second
            // case the exception goes on after the fade.
            if (!hasLeft) await RootView.SetActiveFadeAsync(false, fadeSeconds);
        }
    }

    Task OnShop()
    {
        CommonSeManager.Instance.PlayOk1Effect();
        return LeaveFor(PresenterLocator.OfType<ShopPresenter>());
    }

    Task OnRecord()
    {
        CommonSeManager.Instance.PlayOk1Effect();
        return LeaveFor(CommonRootPresenter.GetLocator(PresenterLocator.OfType<RecordTopPresenter>()));
    }

    async Task OnMusicAppConnect()
    {
        CommonSeManager.Instance.PlayOpenEffect();
        await DialogPresenter.ShowAndDisposeAsync(HomeMusicAppConnectDialogPresenter.LoadAsync());
    }

    async Task OnGoalSetting()
    {
        CommonSeManager.Instance.PlayOpenEffect();
        var data = GameData.Instance;
        using var dialog = await GoalSettingDialogPresenter.LoadAsync(data.GoalText);
        // The new goal stands there before the dialog has uncovered the old one.
        using var closing = dialog.CloseEvent.Subscribe(_ =>
        {
            // Null after a cancel; an empty or unchanged goal isn't saved either.
            if (string.IsNullOrEmpty(dialog.GoalText) || dialog.GoalText == data.GoalText) return;
            data.GoalText = dialog.GoalText;
            data.Save();
            view.SetGoalText(data.GoalText);
        });
        // Shown after the subscription is in place, or the close event could be missed.
        await dialog.ShowModalAsync();
    }

    protected override async Task OnMenu()
    {
        CommonSeManager.Instance.PlayOpenEffect();
        using var menu = await GlobalMenuPresenter.LoadAsync();
        await menu.ShowModalAsync();
        // Null when the menu was closed without choosing another screen; then the page stays.
        if (menu.SwitchingPresenterLocator is { } title) await LeaveFor(title, .2f);
    }

    public override Task OnBack()
    {
        CommonSeManager.Instance.PlayBackEffect();
        return Leave(Navigator.BackAsync);
    }

    public override void Dispose()
    {
        voiceHandler?.Dispose();
        // The page can be disposed before ShowCharacter has lifted the cover. Dispose can't wait,
        // so the hiding runs on by itself.
        if (transitionView.Alive() != null) Uncover().Forget();
        base.Dispose();
    }
}
