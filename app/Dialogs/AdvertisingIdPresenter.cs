namespace Vemlo;

/// <summary>Explains what an advertising id is for, where a device has one. A desktop has none, so the player is never asked.</summary>
public sealed class AdvertisingIdPresenter : DialogPresenter<AdvertisingIdView>
{
    public static async Task<AdvertisingIdPresenter> LoadAsync()
    {
        var dialog = new AdvertisingIdPresenter();
        await dialog.LoadViewAsync();
        dialog.SubscribeEventToTask(dialog.View.OkEvent, _ => dialog.OnOk());
        return dialog;
    }

    async Task OnOk()
    {
        CommonSeManager.Instance.PlayOk1Effect();
        await AttributionUtil.GetAdvertisingId();
        await Frames.Delay(1);
        Close();
    }

    /// <summary>Only the button leads on.</summary>
    public override void OnBackKey() { }
}

[TemplatePath("UI/Templates/Title/AdvertisingIdView")]
public sealed class AdvertisingIdView : StillDialogView
{
    [Authored] ButtonView _okButton = null!;

    public Observable<Unit> OkEvent => _okButton.OnClickObservable;
}
