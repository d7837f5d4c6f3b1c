using R3;

namespace DaluFramework;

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

    /// <summary>Lets whoever shows the dialog go on.</summary>
    protected void Close() => closeSubject.OnNext(Unit.Default);

    /// <summary>What the close button and the back key do.</summary>
    protected virtual Task OnClose()
    {
        Close();
        return Task.CompletedTask;
    }

    public override void OnBackKey()
    {
        if (IsStanding) ExecuteTask(OnClose);
    }
}
