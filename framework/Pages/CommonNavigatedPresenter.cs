/*
 * Gives the pages of the common root their default music and a home button. Initialize connects
 * that button after the base class has connected back and menu; pressing it switches to the
 * application's home screen with the history cleared. The attribute lets CommonRootView find the
 * presenter that belongs to a view in its scene.
 */
using R3;

namespace DaluFramework;

/// <summary>A page of the common root.</summary>
public abstract class CommonNavigatedPresenter : NavigatedPresenter<CommonNavigatedView>
{
    public const string DefaultBgmName = "bgm_kx_main";

    public override string? BgmName => DefaultBgmName;

    protected override void Initialize()
    {
        base.Initialize();
        SubscribeEventToTask(View?.HomeEvent, _ => OnHome());
    }

    protected virtual Task OnHome() =>
        Application.Instance.SwitchPresenterAsync(Application.Instance.HomePresenterLocator, RootTransitionType.Default, clearHistory: true);
}

public class CommonNavigatedView : NavigatedView
{
    [Authored] protected ButtonView? _homeButton;

    public Observable<Unit> HomeEvent => Clicks(_homeButton);
}

/// <summary>Ties a page's view to the presenter that drives it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class CommonNavigatedPresenterAttribute(Type presenterType) : Attribute
{
    public Type PresenterType { get; } = presenterType;
}
