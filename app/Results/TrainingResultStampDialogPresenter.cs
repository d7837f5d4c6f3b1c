/*
 * Leads the player tap by tap through the closing of the day's stamp card. LoadAsync takes the
 * latest card and its last stamp, and after the entrance the presenter's state decides what the
 * next tap does. An unfinished card leaves at the first tap; a complete one needs three, for
 * completing, turning over and leaving. The view plays the matching animations and turns named
 * events into sounds and the flip of the sheet.
 */
namespace Vemlo;

/// <summary>Shows the stamp of the day on its card. A complete card is signed and turned over before it goes.</summary>
public sealed class TrainingResultStampDialogPresenter : DialogPresenter<TrainingResultStampDialogView>
{
    StampCardData card = null!;
    /// <summary>None on a card that was begun today, after the day had been stamped on the one before.</summary>
    StampData? newest;
    /// <summary>
    /// Names the last animation that has finished, or the one the dialog closed with. It moves on
    /// only after the await, so OnClose sees the old value while an animation runs.
    /// </summary>
    AnimationState state;

    enum AnimationState
    {
        /// <summary>Not ready for a tap yet.</summary>
        None = 0,
        /// <summary>
        /// The card has come in and its stamp has been shown; the next tap starts the closing.
        /// </summary>
        Appear = 1,
        Disappear = 2,
        Complete = 3,
        Reverse = 4,
        DisappearComplete = 5,
    }

    public static async Task<TrainingResultStampDialogPresenter> LoadAsync()
    {
        var cards = GameData.Instance.StampCardDatas;
        // There must be at least one card, or the index throws. A card without stamps gives null,
        // and both stamp steps are then skipped.
        var dialog = new TrainingResultStampDialogPresenter { card = cards[^1], newest = cards[^1].Stamps.LastOrDefault() };
        await dialog.LoadViewAsync();
        dialog.View.Initialize();
        await dialog.View.UpdateStampCard(cards.Count, dialog.card);
        // Has to follow UpdateStampCard, which sets up the card. The same number goes to the shine
        // animation once the card has come in.
        if (dialog.newest != null) dialog.View.HoldBackStamp(dialog.newest.No);
        return dialog;
    }

    protected override void OnDidAppear()
    {
        // Taps are heard from here on, but OnClose has no case for None, so they do nothing until
        // the entrance is over.
        SubscribeEventToTask(View.CloseEvent, _ => OnClose());
        AppearStampCardAsync().Forget();
    }

    async Task AppearStampCardAsync()
    {
        try
        {
            await View.PlayAppearAnimationAsync();
            if (newest != null) await View.PlayStampShineAnimationAsync(newest.No);
        }
        finally
        {
            // Set even when an animation fails, because a state left at None would make the dialog
            // impossible to close by tapping.
            state = AnimationState.Appear;
        }
    }

    protected override async Task OnClose()
    {
        switch (state)
        {
            // The guarded case must stand before the plain one. A complete card passes through
            // Appear, Complete, Reverse and DisappearComplete; any other goes from Appear straight
            // to Disappear.
            case AnimationState.Appear when card.IsCompleted:
                await View.PlayCompleteAnimationAsync();
                state = AnimationState.Complete;
                break;
            case AnimationState.Appear:
                await View.PlayDisappearAnimationAsync();
                CloseAs(AnimationState.Disappear);
                break;
            case AnimationState.Complete:
                await View.PlayReverseAnimationAsync();
                state = AnimationState.Reverse;
                break;
            case AnimationState.Reverse:
                await View.PlayDisappearCompleteAnimationAsync();
                CloseAs(AnimationState.DisappearComplete);
                break;
        }
    }

    void CloseAs(AnimationState last)
    {
        // Both closing states have no case in OnClose, so a tap that still arrives can't play the
        // exit or close again.
        state = last;
        CommonSeManager.Instance.PlayBackEffect();
        Close();
    }
}

[TemplatePath("UI/Templates/Training/TrainingResultStampDialogView")]
public sealed class TrainingResultStampDialogView : DialogView
{
    [Authored] ButtonView _closeTrigger = null!;
    [Authored] StampSheetView _stampSheetView = null!;
    /// <summary>Its object is hidden until the card moves in.</summary>
    [Authored] Animator _animator = null!;
    [Authored] StringEventNotifier _stringEventNotifier = null!;

    static class AnimationName
    {
        public const string Appear = "TrainingResultStampDialogView_appear", Disappear = "TrainingResultStampDialogView_close_default",
            Complete = "TrainingResultStampDialogView_complete", Reverse = "TrainingResultStampDialogView_reverse",
            DisappearComplete = "TrainingResultStampDialogView_close_complete";
    }

    public Observable<Unit> CloseEvent => _closeTrigger.OnPointerDownObservable;

    /// <summary>
    /// Hides the base method rather than overriding it, so a call through the base type would miss
    /// the setup of the sheet, the notifier and the hidden animator.
    /// </summary>
    public new void Initialize()
    {
        base.Initialize();
        _stampSheetView.Initialize();
        _stringEventNotifier.Initialize(OnStringEvent);
        _animator.Object.Active = false;
    }

    public Task UpdateStampCard(int cardCount, StampCardData stampCardData) => _stampSheetView.UpdateStampCard(cardCount, stampCardData);

    public void HoldBackStamp(int no) => _stampSheetView.HoldBackStamp(no);

    public Task PlayStampShineAnimationAsync(int no) => _stampSheetView.PlayStampShineAnimationAsync(no);

    public Task PlayAppearAnimationAsync()
    {
        // The object was switched off in Initialize and has to be active before its animator can
        // play.
        _animator.Object.Active = true;
        return AnimatorExitNotifier.PlayAsync(_animator, AnimationName.Appear);
    }

    public Task PlayDisappearAnimationAsync() => AnimatorExitNotifier.PlayAsync(_animator, AnimationName.Disappear);

    public Task PlayCompleteAnimationAsync() => AnimatorExitNotifier.PlayAsync(_animator, AnimationName.Complete);

    public Task PlayReverseAnimationAsync() => AnimatorExitNotifier.PlayAsync(_animator, AnimationName.Reverse);

    public Task PlayDisappearCompleteAnimationAsync() => AnimatorExitNotifier.PlayAsync(_animator, AnimationName.DisappearComplete);

    /// <summary>
    /// Names must match exactly; others are ignored. Sounds are started without waiting, and the
    /// presenter's state isn't touched.
    /// </summary>
    void OnStringEvent(string name)
    {
        var sounds = OneshotSeManager.Instance;
        switch (name)
        {
            case "appear": sounds.PlayAppealSE().Forget(); break;
            case "10days_complete": sounds.PlayGetStorySE().Forget(); break;
            case "reverse":
                sounds.PlayEventSE().Forget();
                break;
            // The card is edge-on.
            case "turn": _stampSheetView.FlipOver(); break;
        }
    }
}
