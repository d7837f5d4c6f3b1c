namespace Vemlo;

/// <summary>A dialog that the player closes with a tap, or that closes by itself when the player's hands are busy: whichever comes first.</summary>
public abstract class CelebrationDialogPresenter<TView> : DialogPresenter<TView> where TView : DialogView
{
    const float HandsFreePause = 1;
    bool isClosed;

    /// <summary>Call it when there is nothing more to see.</summary>
    protected async Task CloseWhenHandsFree()
    {
        if (!GameData.Instance.IsHandsFreeMode) return;
        await Frames.Delay(HandsFreePause);
        await OnClose();
    }

    protected override Task OnClose()
    {
        if (isClosed) return Task.CompletedTask;
        isClosed = true;
        CommonSeManager.Instance.PlayBackEffect();
        return base.OnClose();
    }
}
