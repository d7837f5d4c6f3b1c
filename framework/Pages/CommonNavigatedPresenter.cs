using R3;

namespace DaluFramework;

/// <summary>A page of the common root.</summary>
public abstract class CommonNavigatedPresenter : Presenter, IPage
{
    public const string DefaultBgmName = "bgm_kx_main";

    protected INavigator Navigator { get; private set; } = null!;

    public virtual string? BgmName => DefaultBgmName;

    public abstract CommonNavigatedView? View { get; }

    View? IPage.PageView => View;

    /// <summary>The page's class without parameters: a page that is opened again from the history gets none.</summary>
    public virtual PresenterLocator CurrentLocator => new(GetType());

    /// <summary>Where going back leads when the host remembers no page: another page, or a root screen.</summary>
    public virtual PresenterLocator? DefaultPreviousLocator => null;

    public virtual bool RefuseHistory => false;

    public Task<TransitionResult> LoadAsync(INavigator navigator, Dictionary<string, object?> parameters, CommonNavigatedView? view)
    {
        Navigator = navigator;
        return LoadAsync(parameters, view);
    }

    protected abstract Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters, CommonNavigatedView? view);

    /// <summary>Connects the view's buttons. A page's load calls it when the view stands.</summary>
    protected virtual void Initialize()
    {
        SubscribeEventToTask(View?.BackEvent, _ => OnBack());
        SubscribeEventToTask(View?.MenuEvent, _ => OnMenu());
        SubscribeEventToTask(View?.HomeEvent, _ => OnHome());
    }

    public override void OnBackKey() => ExecuteTask(OnBack);

    public virtual Task OnBack() => Navigator.BackAsync();

    protected virtual Task OnHome() =>
        Application.Instance.SwitchPresenterAsync(Application.Instance.HomePresenterLocator, RootTransitionType.Default, true);

    protected virtual Task OnMenu() => Task.CompletedTask;

    public virtual void OnDidAppear() { }

    public override void Dispose()
    {
        View.Alive()?.Dispose();
        base.Dispose();
    }
}

public class CommonNavigatedView : View
{
    [Authored] protected ButtonView? _backButton;
    [Authored] protected ButtonView? _homeButton;
    [Authored] protected ButtonView? _menuButton;

    public Observable<Unit> BackEvent => Clicks(_backButton);

    public Observable<Unit> HomeEvent => Clicks(_homeButton);

    public Observable<Unit> MenuEvent => Clicks(_menuButton);

    public virtual void Initialize() { }

    static Observable<Unit> Clicks(ButtonView? button) => button?.OnClickObservable ?? Observable.Never<Unit>();
}

/// <summary>Ties a page's view to the presenter that drives it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class CommonNavigatedPresenterAttribute(Type presenterType) : Attribute
{
    public Type PresenterType { get; } = presenterType;
}
