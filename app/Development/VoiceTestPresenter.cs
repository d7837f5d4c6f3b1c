/*
 * Plays the voice row named by the VoiceId parameter, with its speaker on the stage and its
 * details as text. LoadAsync looks the row up and prepares character, sound and view; OnDidAppear
 * then starts the voice and the motion together. Both use the same row and voice handler, so
 * OnDidAppear relies on a LoadAsync that ended in Ok.
 */
namespace Vemlo;

/// <summary>Lets one spoken line be heard and seen. A tap leads back to the developer's scene.</summary>
public sealed class VoiceTestPresenter : TrainingRootNavigatedPresenter
{
    const float FadeSeconds = .5f;

    TalkPlayView view = null!;
    TalkVoiceHandler? voiceHandler;
    Voice voice = null!;

    public static class ParameterKeys
    {
        public const string VoiceId = "VoiceId";
    }

    public override TalkPlayView? View => view;

    protected override async Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters, TrainingRootNavigatedView? view)
    {
        var facts = MasterManager.Instance.Database;
        // Checked from left to right: no id, no row with that id or no character for the row all
        // end in the same error, before any field is set.
        if (!TryGetParameter(parameters, ParameterKeys.VoiceId, out long id) || facts.VoiceTable.All.FirstOrDefault(row => row.Id == id) is not { } found
            || !facts.CharacterTable.TryFindById((int)found.CharacterId, out var speaker))
            return TransitionResult.Error(ErrorMessage.GenericErrorMessage, AppStatusCode.Error);
        voice = found;
        await LoadCharacter(speaker, voice.Motion, LiveSceneType.Talk);
        voiceHandler = new([voice.AudioPath], Stage.LipSyncher);
        await voiceHandler.PrepareAsync();
        // A view handed over is used again if it is of this kind; otherwise a new one is loaded.
        this.view = view as TalkPlayView ?? await TalkPlayView.LoadAsync();
        this.view.Initialize();
        this.view.SetInstructor(speaker);
        this.view.PlayText(new(
            Speaker: speaker.Name,
            Message: $"{(VoiceCategory)voice.CategoryId} {voice.CategoryValue1} {voice.CategoryValue2}\n{voice.AudioPath}"));
        // This has to follow the assignment of the view, because it subscribes to that view's
        // event.
        Initialize();
        await RootView.SetActiveFadeAsync(false, FadeSeconds);
        return TransitionResult.Ok;
    }

    protected override void Initialize()
    {
        base.Initialize();
        SubscribeEventToTask(view.PointerDownEvent, _ => OnBack());
    }

    public override void OnDidAppear()
    {
        base.OnDidAppear();
        voiceHandler!.Play(voice.AudioPath);
        Engine.Tasks.Forget(PlayTalkAnimation(voice.Motion, null));
    }

    public override Task OnBack() => Navigator.NavigateAsync(PresenterLocator.OfType<DebugScenePresenter>(), clearHistory: true);

    public override void Dispose()
    {
        // Null when LoadAsync ended in the error.
        voiceHandler?.Dispose();
        base.Dispose();
    }
}
