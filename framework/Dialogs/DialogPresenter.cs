using R3;

namespace DaluFramework;

/// <summary>A modal that the player closes.</summary>
public abstract class DialogPresenter : ModalPresenter
{
    readonly CancellationTokenSource disposal = new();

    /// <summary>Its first value after the dialog has fully appeared closes it.</summary>
    public abstract Observable<Unit> CloseEvent { get; }

    /// <summary>The dialog is fully visible.</summary>
    protected virtual void OnDidAppear() { }

    /// <summary>Shows the dialog and goes on when it has been closed. The caller disposes it.</summary>
    /// <exception cref="OperationCanceledException">It was dropped with the screen below it; what was to follow has no place any more.</exception>
    public async Task ShowModalAsync()
    {
        Application.Instance.BeginModal(this);
        try
        {
            View.IsAppearing = true;
            await View.AppearAsync();
            View.IsAppearing = false;
            OnDidAppear();
            // Only now: whatever asks it to close while it appears was meant for what it covers.
            Task closing = CloseEvent.Take(1).LastAsync(disposal.Token);
            // Waits also for the dialog's own action, which may still be at work when it asks to close.
            await SelfTaskCompletion(closing);
            // Nothing that is done to a leaving dialog counts, like the second half of a double click.
            await ExecuteTaskInternal(View.DisappearAsync);
        }
        finally
        {
            // A failing dialog must not leave a frozen screen behind.
            Application.Instance.EndModal(this);
        }
    }

    /// <summary>Shows a finished dialog and disposes it, whatever happens.</summary>
    public static async Task ShowAndDisposeAsync<T>(Task<T> loading) where T : DialogPresenter
    {
        using var dialog = await loading;
        await dialog.ShowModalAsync();
    }

    public override void Dispose()
    {
        disposal.Cancel();
        ((ModalView?)View).Alive()?.Dispose();
        base.Dispose();
    }
}

/// <summary>A dialog around one view: most need only their buttons' actions.</summary>
public abstract class DialogPresenter<TView> : DialogPresenter where TView : DialogView
{
    readonly Subject<Unit> closeSubject = new();
    TView? view;

    public override TView View => view!;

    public override Observable<Unit> CloseEvent => closeSubject;

    /// <summary>Makes the view from its template. It stays hidden until the dialog is shown.</summary>
    protected async Task LoadViewAsync()
    {
        view = await DaluFramework.View.InstantiateWithTemplateAsync<TView>()
            ?? throw new AssetLoadFailedException($"{typeof(TView).Name} has no template.");
        view.Object.Active = false;
    }

    /// <summary>Lets the caller go on that shows the dialog.</summary>
    protected void Close() => closeSubject.OnNext(Unit.Default);

    /// <summary>What the close button and the back key do.</summary>
    protected virtual Task OnClose()
    {
        Close();
        return Task.CompletedTask;
    }

    public override void OnBackKey() => ExecuteTask(OnClose);
}
