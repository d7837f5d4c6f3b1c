/*
 * Shows a dialog with two buttons: one opens the companion game's page in the browser, the other
 * closes the dialog. LoadAsync loads the view before it subscribes, since the events come from the
 * view's buttons.
 */
namespace Vemlo;

/// <summary>Invites to the companion game. The home page only offers it while there is a link to it.</summary>
public sealed class HomeMusicAppConnectDialogPresenter : AudibleDialogPresenter<HomeMusicAppConnectDialogView>
{
    public static async Task<HomeMusicAppConnectDialogPresenter> LoadAsync()
    {
        var dialog = new HomeMusicAppConnectDialogPresenter();
        await dialog.LoadViewAsync();
        dialog.SubscribeEventToTask(dialog.View.DownloadEvent, _ => OnDownload());
        dialog.SubscribeEventToTask(dialog.View.CloseEvent, _ => dialog.OnClose());
        return dialog;
    }

    /// <summary>
    /// Waits a moment after the sound before the browser opens. The dialog isn't closed here, so it
    /// is still there when the player returns.
    /// </summary>
    static async Task OnDownload()
    {
        CommonSeManager.Instance.PlayOk1Effect();
        await Frames.Delay(.2);
        BrowserUtil.Open(BrowserUtil.CompanionUrl);
    }
}

[TemplatePath("UI/Templates/Home/HomeMusicAppConnectDialogView")]
public sealed class HomeMusicAppConnectDialogView : AnimatedDialogView
{
    [Authored] ButtonView _downloadButton = null!;
    [Authored] ButtonView _closeButton = null!;

    public Observable<Unit> DownloadEvent => _downloadButton.OnClickObservable;
    public Observable<Unit> CloseEvent => _closeButton.OnClickObservable;
}
