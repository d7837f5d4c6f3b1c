/*
 * LoadAsync loads the view first, since the button belongs to it, and then ties that one button to
 * OnClose, so that the returned dialog only has to be shown and closes itself on a click.
 */
namespace Vemlo;

/// <summary>Reminds the player before every training to take care.</summary>
public sealed class TrainingAttentionDialogPresenter : AudibleDialogPresenter<TrainingAttentionDialogView>
{
    public static async Task<TrainingAttentionDialogPresenter> LoadAsync()
    {
        var dialog = new TrainingAttentionDialogPresenter();
        await dialog.LoadViewAsync();
        dialog.SubscribeEventToTask(dialog.View.OkEvent, _ => dialog.OnClose());
        return dialog;
    }
}

[TemplatePath("UI/Templates/Training/TrainingAttentionDialogView")]
public sealed class TrainingAttentionDialogView : AnimatedDialogView
{
    [Authored] ButtonView _okButton = null!;

    public Observable<Unit> OkEvent => _okButton.OnClickObservable;
}
