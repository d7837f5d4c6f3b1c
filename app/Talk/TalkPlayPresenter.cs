using System.Collections.Frozen;

namespace Vemlo;

/// <summary>
/// Plays a talk row by row. The first tap completes a message, the next one leads on. Commands between the messages steer the talk, and
/// what hangs on a message happens when the player goes past it.
/// </summary>
public sealed partial class TalkPlayPresenter : TrainingRootNavigatedPresenter
{
    const float FadeSeconds = .5f, SecondsToRead = 1;

    readonly CancellationTokenSource disposal = new();
    TalkPlayView view = null!;
    TalkVoiceHandler? voiceHandler;
    CueSheetHandler.CueHandler? currentVoiceCueHandler;
    /// <summary>The end of a motion leads on, and no tap cuts it short.</summary>
    bool waitForMotion;
    /// <summary>Only for the makers of the game.</summary>
    TutorialDebugMenuPresenter? tutorialDebugMenu;

    public static class ParameterKeys
    {
        /// <summary>The <see cref="Vemlo.TalkModel"/> to play.</summary>
        public const string TalkModel = "TalkModel";

        /// <summary>The id of the row to begin with.</summary>
        public const string DebugTalkParagraphId = "DebugTalkParagraphId";

        /// <summary>There, with any value: buttons lead past the opening talk.</summary>
        public const string ShowTutorialDebugPresenter = "ShowTutorialDebugPresenter";
    }

    /// <summary>What can follow a talk, by the names in the scripts.</summary>
    public static readonly FrozenDictionary<string, Type> Pages =
        new[] { typeof(HomePresenter), typeof(TrainingPreparePresenter), typeof(TrainingStartPresenter), typeof(DebugScenePresenter) }
            .ToFrozenDictionary(page => page.Name);

    public TalkModel TalkModel { get; set; } = null!;

    public override TalkPlayView? View => view;

    public static PresenterLocator GetLocator(TalkModel talkModel) =>
        PresenterLocator.OfType<TalkPlayPresenter>(new() { [ParameterKeys.TalkModel] = talkModel });

    protected override async Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters, TrainingRootNavigatedView? view)
    {
        if (parameters.GetValueOrDefault(ParameterKeys.TalkModel) is not TalkModel model) return Failed;
        TalkModel = model;
        if (TryGetParameter(parameters, ParameterKeys.DebugTalkParagraphId, out long firstRow)) model.DebugSetCurrentCommandIndex(firstRow);
        if (!MasterManager.Instance.Database.CharacterTable.TryFindById((int)model.Talk.CharacterId, out var character)) return Failed;

        await RootView.SetActiveFadeAsync(true, FadeSeconds);
        await ShowSpeaker(character);
        // The player has read why.
        if (!await ExecuteSingleLoadingTask(canRetry: false, LoadAssetsAsync)) return TransitionResult.Canceled;
        this.view = view as TalkPlayView ?? await TalkPlayView.LoadAsync();
        this.view.Initialize();
        this.view.SetInstructor(character);
        this.view.HideMessageView();
        if (parameters.ContainsKey(ParameterKeys.ShowTutorialDebugPresenter)) await ShowCompanionsToSkipTo();
        Initialize();
        return TransitionResult.Ok;
    }

    static TransitionResult Failed => TransitionResult.Error(ErrorMessage.GenericErrorMessage, AppStatusCode.Error);

    /// <summary>The speaker stands as in the first motion of the talk.</summary>
    Task ShowSpeaker(Character character) => LoadCharacter(character,
        TalkModel.TalkParagraphs.FirstOrDefault(row => !string.IsNullOrEmpty(row.Motion))?.Motion, LiveSceneType.Talk);

    async Task LoadAssetsAsync()
    {
        voiceHandler?.Dispose();
        voiceHandler = new(TalkModel.TalkParagraphs.Select(row => row.AudioPath).Where(path => !string.IsNullOrEmpty(path)), Stage.LipSyncher);
        await voiceHandler.PrepareAsync();
    }

    protected override void Initialize()
    {
        base.Initialize();
        SubscribeEventToTask(view.MessageFinishEvent, OnFinishMessage);
        SubscribeEventToTask(view.PointerDownEvent, _ => OnPointerDown());
    }

    /// <summary>In hands-free mode the words after a program lead to the next one.</summary>
    protected override bool GoesOnByItself => GameData.Instance.IsHandsFreeMode && TalkModel.Talk.TalkTypeId == (int)TalkType.TrainingProgramResult;

    /// <summary>Nothing leads back out of a talk.</summary>
    public override Task OnBack() => Task.CompletedTask;

    public override void OnDidAppear()
    {
        base.OnDidAppear();
        RootView.SetActiveFadeAsync(false, FadeSeconds).Forget();
        if (GoesOnByItself) HandsFreeModeAsync().Forget();
        ExecuteTaskLater(OnNext);
    }

    async Task OnNext()
    {
        var talk = TalkModel;
        if (talk.CurrentParagraph is { } passed && !await ExecuteParagraphFunction(passed.AfterFunctionKey)) return;
        talk.NextCurrentCommandIndex();
        if (talk.IsFinished)
        {
            ExecuteTaskLater(OnFinish);
            return;
        }
        view.HideMessageView();
        if (await ExecuteCommandAsync() == CommandResult.Continue) Play(talk.PlayingParagraph!);
    }

    void Play(TalkParagraph row)
    {
        currentVoiceCueHandler = voiceHandler!.Play(row.AudioPath);
        PlayTalkAnimation(row.Motion, waitForMotion ? () => ExecuteTaskLater(OnNext) : null).Forget();
        if (row.Command != HideMessageViewCommand) view.PlayText(row);
    }

    void OnPointerDown()
    {
        if (waitForMotion && Stage.IsMotionPlaying) return;
        if (TalkModel.PlayingParagraph is { } row) CompleteMessage(row);
        else ExecuteTaskLater(OnNext);
    }

    void OnFinishMessage(long paragraphId)
    {
        if (TalkModel.PlayingParagraph is { } row && row.Id == paragraphId) CompleteMessage(row);
    }

    void CompleteMessage(TalkParagraph row)
    {
        view.ShowAllText(row.Id);
        TalkModel.CompleteParagraph();
    }

    /// <summary>The end of each voice acts as a tap, and as a second one a little later where the words weren't complete yet.</summary>
    async Task HandsFreeModeAsync()
    {
        int handledIndex = -1;
        while (true)
        {
            await Frames.Next(disposal.Token);
            int index = TalkModel.CurrentCommandIndex;
            // While a question is open, the voice before it has long ended.
            if (IsFrozen || index == handledIndex || currentVoiceCueHandler?.IsPlayEnd() != true) continue;
            Log.Info("オート進行モードのボイス再生が終了した");
            handledIndex = index;
            bool wasIncomplete = TalkModel.PlayingParagraph != null;
            OnPointerDown();
            if (!wasIncomplete) continue;
            await Frames.Delay(SecondsToRead, disposal.Token);
            if (!IsFrozen && TalkModel.CurrentCommandIndex == index) OnPointerDown();
        }
    }

    async Task OnFinish()
    {
        await ShowResults();
        await LeaveFor(TalkModel.OverrideFinishLocator ?? PageOf(TalkModel.Talk.FinishLocator));
    }

    static PresenterLocator PageOf(string? name) => new(Pages.GetValueOrDefault(name ?? ""), name, null);

    async Task LeaveFor(PresenterLocator page)
    {
        if (!await Navigator.NavigateAsync(page, clearHistory: true)) await OnNavigationFailed(forceTitle: false);
    }

    public override void Dispose()
    {
        disposal.Cancel();
        tutorialDebugMenu?.Dispose();
        voiceHandler?.Dispose();
        base.Dispose();
    }
}
