namespace Vemlo;

/// <summary>Stands before each program: who leads it, to which song, and what it works. He says hello, and on the player's word he begins.</summary>
public sealed class TrainingStartPresenter : TrainingEntrancePresenter
{
    const float FadeSeconds = .5f, SecondsBetweenLines = .5f;
    const int Greeting = 0, FirstStartLine = 1, LastStartLine = 4;

    readonly AssetMap pictures = new(beginLoadRequestsImmediately: true);
    TrainingStartView view = null!;
    TrainingProgram program = null!;
    TalkVoiceHandler? voiceHandler;
    CueSheetHandler.CueHandler? currentLine;
    bool isStarted;

    public override TrainingStartView? View => view;

    protected override async Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters, TrainingRootNavigatedView? view)
    {
        await RootView.SetActiveFadeAsync(true, FadeSeconds);
        var data = GameData.Instance;
        var menu = data.TrainingMenu!;
        program = menu.CurrentProgram;
        long trainer = data.CurrentTrainer!.CharacterId;
        Disposables.Add(pictures);
        TrainingStartView.RequireAssets(pictures, program.MusicId, trainer, program.CharacterId);
        await pictures.LoadAllRequestsAsync();

        voiceHandler = new(MasterManager.Instance.Database.VoiceTable
            .FindByCharacterIdAndCategoryId((program.CharacterId, (int)VoiceCategory.TrainingPrepare)).Select(row => row.AudioPath), Stage.LipSyncher);
        await voiceHandler.PrepareAsync();
        Stage.SetTrainingAnimationId(program.TrainingModels[0].TrainingAnimation.Id);
        await LoadCharacter(program.Character, LineOf(Greeting).Motion, LiveSceneType.TrainingStart);

        this.view = view as TrainingStartView ?? await TrainingStartView.LoadAsync();
        this.view.Initialize(trainer, program, menu.CurrentProgramNum, menu.Programs.Count, data.IsHandsFreeMode, pictures);
        Initialize();
        return TransitionResult.Ok;
    }

    protected override void Initialize()
    {
        base.Initialize();
        SubscribeEventToTask(view.StartEvent, _ => OnStart());
        SubscribeEventToTask(view.PlayMusicEvent, _ => SongPreview.Toggle(program.Music));
        FollowHandsFreeMode(view.HandsFreeModeObservable);
        SubscribeEventToTask(view.SettingEvent, _ => SystemDialogPresenter.ShowTrainingAsync(program.Music.IsStretch));
        SubscribeEventToTask(view.HomeEvent, _ => OnHome());
    }

    protected override bool GoesOnByItself => GameData.Instance.IsHandsFreeMode;

    public override void OnDidAppear()
    {
        base.OnDidAppear();
        RootView.SetActiveFadeAsync(false, FadeSeconds).Forget();
        Say(Greeting);
        if (GoesOnByItself) StartByItselfAsync(currentLine).Forget();
    }

    /// <summary>
    /// In hands-free mode his greeting is followed by the training, unless the player has left that mode meanwhile. While the settings are open,
    /// the day waits.
    /// </summary>
    async Task StartByItselfAsync(CueSheetHandler.CueHandler? greeting)
    {
        if (greeting == null) return;
        await greeting.WaitForPlayEnd();
        if (!greeting.IsPlayEnd() || !GameData.Instance.IsHandsFreeMode) return;
        Log.Info("オート進行モードのボイス再生が終了した");
        ExecuteTaskLater(OnStart);
    }

    Voice LineOf(int number) => MasterManager.Instance.Database.VoiceTable
        .FindByCharacterIdAndCategoryIdAndCategoryValue1((program.CharacterId, (int)VoiceCategory.TrainingPrepare, number)).First();

    void Say(int number)
    {
        var line = LineOf(number);
        currentLine = voiceHandler!.Play(line.AudioPath);
        PlayTalkAnimation(line.Motion, null).Forget();
    }

    async Task OnStart()
    {
        if (isStarted) return;
        isStarted = true;
        CommonSeManager.Instance.PlayOk1Effect();
        view.SetInteractableButton(false);
        view.PlayButtonAnimationAsync().Forget();
        if (currentLine?.IsPlaying() == true)
        {
            await currentLine.WaitForPlayEnd();
            await Frames.Delay(SecondsBetweenLines);
        }
        Say(Chance.Between(FirstStartLine, LastStartLine));
        if (currentLine != null) await currentLine.WaitForPlayEnd();
        await view.PlayStartAnimation();
        if (!await Navigator.NavigateAsync(PresenterLocator.OfType<TrainingPlayPresenter>(), clearHistory: true)) await OnNavigationFailed(forceTitle: false);
    }

    public override void Dispose()
    {
        voiceHandler?.Dispose();
        base.Dispose();
    }
}
