/*
 * Shows a failure's message in a modal dialog and reports whether the player wants another try.
 * The static ShowModalAsync loads a presenter, then waits in the inherited ShowModalAsync until
 * closeSubject fires. Both buttons feed that one subject, so either ends the wait, and only retry
 * tells them apart.
 */
using R3;

namespace DaluFramework;

/// <summary>Tells the player what failed.</summary>
public sealed class ErrorDialogPresenter : DialogPresenter
{
    readonly Subject<Unit> closeSubject = new();
    ErrorDialogView dialogView = null!;
    bool retry;

    public override ModalView View => dialogView;

    public override Observable<Unit> CloseEvent => closeSubject;

    /// <returns>True when the player wants another try.</returns>
    public static async Task<bool> ShowModalAsync(string? message, bool canRetry)
    {
        using var presenter = new ErrorDialogPresenter();
        await presenter.LoadAsync(message, canRetry);
        await presenter.ShowModalAsync();
        return presenter.retry;
    }

    /// <summary>
    /// Must finish before the dialog is shown: View is null until the template has been
    /// instantiated here, and nothing could close the dialog without these subscriptions.
    /// </summary>
    public async Task LoadAsync(string? message, bool canRetry)
    {
        dialogView = await DaluFramework.View.InstantiateWithTemplateAsync<ErrorDialogView>()
            ?? throw new AssetLoadFailedException("The error dialog has no template.");
        dialogView.Initialize(message, canRetry);
        SubscribeEventToTask(dialogView.CloseEvent, _ => closeSubject.OnNext(Unit.Default));
        SubscribeEventToTask(dialogView.RetryEvent, _ =>
        {
            // Set before the subject fires, since the waiting caller may go on from inside OnNext
            // and read it.
            retry = true;
            closeSubject.OnNext(Unit.Default);
        });
    }
}

[TemplatePath("UI/Templates/Global/ErrorDialogView")]
public class ErrorDialogView : DialogView
{
    [Authored] ButtonView _retryButton = null!;
    [Authored] ButtonView _closeButton = null!;

    public Observable<Unit> RetryEvent => _retryButton.OnClickObservable;

    public Observable<Unit> CloseEvent => _closeButton.OnClickObservable;

    /// <summary>Derived views write the message.</summary>
    public virtual void Initialize(string? message, bool canRetry) => _retryButton.Object.Active = canRetry;
}
