namespace Vemlo;

[TemplatePath("UI/Templates/Story/TalkPlayView")]
public sealed class TalkPlayView : TrainingRootNavigatedView
{
    [Authored] TalkPlayMessageView _messageView = null!;
    /// <summary>Covers the screen.</summary>
    [Authored] ButtonView _pointerDown = null!;
    [Authored] ScreenShotCameraView _screenShotCameraView = null!;

    /// <summary>The id of a row whose message has come to its end by itself.</summary>
    public Observable<long> MessageFinishEvent => _messageView.TextFinishEvent;

    public Observable<Unit> PointerDownEvent => _pointerDown.OnPointerDownObservable;

    public static async Task<TalkPlayView> LoadAsync() =>
        await InstantiateWithTemplateAsync<TalkPlayView>() ?? throw new AssetLoadFailedException("The talk page has no view.");

    public void PlayText(TalkParagraph paragraph) => _messageView.PlayText(paragraph.Speaker ?? "", paragraph.Message ?? "", paragraph.Id);

    public void ShowAllText(long paragraphId) => _messageView.ShowAllText(paragraphId);

    public void HideMessageView() => _messageView.HideAsync().Forget();

    public Task TakeScreenShot(string filePath) => _screenShotCameraView.TakeScreenShot(filePath, playSe: false);
}

/// <summary>The window in which the words appear, one letter a frame.</summary>
public sealed class TalkPlayMessageView : View
{
    [Authored] Text _text = null!;
    [Authored] Text _speaker = null!;
    /// <summary>Shown when the message is complete.</summary>
    [Authored] SceneObject? _next;
    [Authored] Animator _animator = null!;
    readonly Subject<long> textFinishSubject = new();
    long paragraphId;
    bool isNeeded, isShown = true;

    public Observable<long> TextFinishEvent => textFinishSubject;

    public void PlayText(string speaker, string text, long paragraphId)
    {
        isNeeded = true;
        if (!isShown) Show();
        this.paragraphId = paragraphId;
        (_speaker.Value, _text.Value, _text.VisibleLength) = (speaker, text, 0);
        if (_next != null) _next.Active = false;
        Reveal(text.Length, paragraphId).Forget();
    }

    void Show()
    {
        Object.Active = isShown = true;
        AnimatorExitNotifier.PlayAsync(_animator, "appear").Forget();
    }

    /// <summary>The window stays where it is when the next words follow at once.</summary>
    public async Task HideAsync()
    {
        isNeeded = false;
        await Frames.Next();
        if (isNeeded || !isShown || !IsAlive) return;
        isShown = false;
        await AnimatorExitNotifier.PlayAsync(_animator, "disappear");
        if (!isShown && IsAlive) Object.Active = false;
    }

    async Task Reveal(int length, long id)
    {
        for (int shown = 1; shown <= length; shown++)
        {
            _text.VisibleLength = shown;
            await Frames.Next();
            if (!IsAlive || paragraphId != id) return;
        }
        textFinishSubject.OnNext(id);
    }

    /// <summary>Nothing happens when another row's message is being shown.</summary>
    public void ShowAllText(long paragraphId)
    {
        if (paragraphId != this.paragraphId) return;
        this.paragraphId = 0;
        _text.VisibleLength = int.MaxValue;
        if (_next != null) _next.Active = true;
    }
}
