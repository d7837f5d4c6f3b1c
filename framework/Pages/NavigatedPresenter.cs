using R3;

namespace DaluFramework;

/// <summary>A page of a root screen, with a way back and a menu.</summary>
public abstract class NavigatedPresenter<TView> : Presenter, IPage where TView : NavigatedView
{
    protected INavigator Navigator { get; private set; } = null!;

    /// <summary>The cue of the page's music.</summary>
    public abstract string? BgmName { get; }

    public abstract TView? View { get; }

    View? IPage.View => View;

    /// <summary>The page's class without parameters: a page that is opened again from the history gets none.</summary>
    public virtual PresenterLocator CurrentLocator => new(GetType());

    public virtual PresenterLocator? DefaultPreviousLocator => null;

    public virtual bool RefuseHistory => false;

    /// <param name="view">One that stands already, if any.</param>
    public Task<TransitionResult> LoadAsync(INavigator navigator, Dictionary<string, object?> parameters, TView? view)
    {
        Navigator = navigator;
        return LoadAsync(parameters, view);
    }

    /// <summary>Makes the view and whatever the page shows, and ends with <see cref="Initialize"/>.</summary>
    protected abstract Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters, TView? view);

    /// <summary>Connects the view's buttons.</summary>
    protected virtual void Initialize()
    {
        SubscribeEventToTask(View?.BackEvent, _ => OnBack());
        SubscribeEventToTask(View?.MenuEvent, _ => OnMenu());
    }

    public override void OnBackKey() => ExecuteTask(OnBack);

    public virtual Task OnBack()
    {
        Log.Info("Back");
        return Navigator.BackAsync();
    }

    protected virtual Task OnMenu() => Task.CompletedTask;

    public virtual void OnDidAppear() { }

    public override void Dispose()
    {
        View.Alive()?.Dispose();
        base.Dispose();
    }
}

public class NavigatedView : View
{
    [Authored] protected ButtonView? _backButton;
    [Authored] protected ButtonView? _menuButton;

    public Observable<Unit> BackEvent => Clicks(_backButton);

    public Observable<Unit> MenuEvent => Clicks(_menuButton);

    public virtual void Initialize() { }

    /// <summary>A page may do without the button.</summary>
    protected static Observable<Unit> Clicks(ButtonView? button) => button?.OnClickObservable ?? Observable.Never<Unit>();
}
