namespace DALU2;

/// <summary>A dialog whose closing is heard.</summary>
public abstract class AudibleDialogPresenter<TView> : DialogPresenter<TView> where TView : DialogView
{
    protected override Task OnClose()
    {
        CommonSeManager.Instance.PlayBackEffect();
        return base.OnClose();
    }
}
