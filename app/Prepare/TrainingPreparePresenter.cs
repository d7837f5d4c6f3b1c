namespace Vemlo;

/// <summary>
/// Draws a menu for the day and lets the player change it. Opening the page draws another one; only the start makes it the day's menu.
/// </summary>
public sealed class TrainingPreparePresenter : TrainingEntrancePresenter
{
    const float FadeSeconds = .2f;

    readonly AssetMap pictures = new(beginLoadRequestsImmediately: true);
    TrainingPrepareView view = null!;
    TrainingMenu menu = null!;

    public override TrainingPrepareView? View => view;

    protected override async Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters, TrainingRootNavigatedView? view)
    {
        await RootView.SetActiveFadeAsync(true, FadeSeconds);
        Disposables.Add(pictures);
        var data = GameData.Instance;
        data.GenerateTrainingMenu();
        menu = data.TrainingMenu!;
        await LoadPictures();
        this.view = view as TrainingPrepareView ?? await TrainingPrepareView.LoadAsync();
        this.view.Initialize(data.Name, data.IsHandsFreeMode);
        this.view.UpdateTrainingProgramList(menu.Programs, pictures);
        Initialize();
        return TransitionResult.Ok;
    }

    protected override void Initialize()
    {
        base.Initialize();
        SubscribeEventToTask(view.TrainingEvent, _ => OnTraining());
        SubscribeEventToTask(view.TrainingChartEditEvent, _ => OnTrainingChartEdit());
        SubscribeEventToTask(view.TrainingAllInstructorSettingEvent, _ => OnTrainingAllInstructorSetting());
        SubscribeEventToTask(view.MusicEvent, OnMusicChanged);
        SubscribeEventToTask(view.InstructorEvent, OnInstructorChanged);
        SubscribeEventToTask(view.PlayMusicEvent, SongPreview.Toggle);
        FollowHandsFreeMode(view.HandsFreeModeObservable);
        SubscribeEventToTask(view.HomeEvent, _ => OnHome());
    }

    public override void OnDidAppear()
    {
        base.OnDidAppear();
        RootView.SetActiveFadeAsync(false, FadeSeconds).Forget();
        ExecuteTaskLater(view.PlayAppearAnimationAsync);
    }

    Task LoadPictures()
    {
        TrainingPrepareView.RequireAssets(pictures, menu.Programs);
        return ExecuteSingleLoadingTask(canRetry: true, pictures.LoadAllRequestsAsync);
    }

    async Task ShowPrograms()
    {
        // A song that has left the menu has no button to stop it.
        if (SongPreview.CurrentId is > 0 and var heard && menu.Programs.All(program => program.MusicId != heard)) SongPreview.Stop();
        await LoadPictures();
        view.UpdateTrainingProgramList(menu.Programs, pictures);
    }

    async Task OnMusicChanged(int index)
    {
        CommonSeManager.Instance.PlayOpenEffect();
        var program = menu.Programs[index];
        if (program.Music.IsStretch) return;
        using var dialog = await TrainingMusicChangeDialogPresenter.LoadAsync(program);
        await Choose(dialog, () => dialog.SelectedMusicId, program.MusicId, chosen => menu.SetMusic(index, chosen));
    }

    async Task OnInstructorChanged(int index)
    {
        CommonSeManager.Instance.PlayOpenEffect();
        long before = menu.Programs[index].CharacterId;
        using var dialog = await TrainingInstructorChangeDialogPresenter.LoadAsync(before);
        await Choose(dialog, () => dialog.SelectedCharacterId, before, chosen => menu.SetInstructor(index, chosen));
    }

    /// <summary>The new choice stands on its card before the dialog has uncovered the old one.</summary>
    async Task Choose(DialogPresenter dialog, Func<long> answer, long before, Action<long> change)
    {
        var changing = Task.CompletedTask;
        using var closing = dialog.CloseEvent.Subscribe(_ =>
        {
            if (answer() == before) return;
            change(before = answer());
            changing = ShowPrograms();
        });
        await dialog.ShowModalAsync();
        await changing;
    }

    async Task OnTrainingChartEdit()
    {
        CommonSeManager.Instance.PlayOpenEffect();
        using var dialog = await TrainingMenuDialogPresenter.LoadAsync(GameData.Instance);
        await dialog.ShowModalAsync();
        if (dialog.IsTrainingChartEdited) await DrawAnew();
    }

    async Task OnTrainingAllInstructorSetting()
    {
        CommonSeManager.Instance.PlayOpenEffect();
        using var dialog = await TrainingAllInstructorSettingDialogPresenter.LoadAsync(GameData.Instance);
        await dialog.ShowModalAsync();
        if (dialog.IsTrainingChartEdited) await DrawAnew();
    }

    async Task DrawAnew()
    {
        menu.Generate();
        await ShowPrograms();
        await view.PlayAppearAnimationAsync();
    }

    async Task OnTraining()
    {
        CommonSeManager.Instance.PlayOpenEffect();
        await DialogPresenter.ShowAndDisposeAsync(TrainingAttentionDialogPresenter.LoadAsync());
        menu.StartTrainingProgram();
        GameData.Instance.Save();
        if (!await Navigator.NavigateAsync(PresenterLocator.OfType<TrainingStartPresenter>(), clearHistory: true)) await OnNavigationFailed(forceTitle: false);
    }
}
