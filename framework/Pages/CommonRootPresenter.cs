/*
 * Hosts common pages in one scene, which may already contain a page's view. ChooseFirstPage lets
 * such a standing page go before the requested one, and LoadPageAsync hands its view to the first
 * page loaded. Later pages get null, because CurrentPage is set by then. Both paths rely on
 * FindInitialPageView, which matches views to presenters through their attribute.
 */
using System.Reflection;

namespace DaluFramework;

/// <summary>A ready-made root screen that shows pages.</summary>
public sealed class CommonRootPresenter : PagedRootPresenter<CommonNavigatedPresenter>
{
    public static PresenterLocator GetLocator(PresenterLocator pageLocator) => GetLocator(typeof(CommonRootPresenter), pageLocator);

    public static PresenterLocator GetLocator<T>(Dictionary<string, object?>? pageParameters = null) where T : CommonNavigatedPresenter =>
        GetLocator(PresenterLocator.OfType<T>(pageParameters));

    protected override async Task<PagedRootView> PrepareAsync() =>
        await InstantiateViewAsync<CommonRootView>() ?? throw new AssetLoadFailedException("The common root has no view.");

    /// <remarks>Only the first page can find its view in the scene.</remarks>
    protected override Task<TransitionResult> LoadPageAsync(CommonNavigatedPresenter page, Dictionary<string, object?> parameters) =>
        page.LoadAsync(this, parameters, CurrentPage == null ? ((CommonRootView)View!).FindViewOf(page) : null);
}

[SceneName("CommonRootScene"), RootPresenter(typeof(CommonRootPresenter))]
public sealed class CommonRootView : PagedRootView
{
    [Authored] SceneObject _background = null!;

    public override async Task AppearAsync()
    {
        _background.Active = true;
        await base.AppearAsync();
        // Null until a first SwitchPageAsync has ended, so a root without a page appears alone.
        if (CurrentView != null) await CurrentView.AppearAsync();
    }

    public override async Task DisappearAsync()
    {
        await base.DisappearAsync();
        if (CurrentView != null) await CurrentView.DisappearAsync();
    }

    /// <summary>
    /// If the scene holds page A and B is wanted, A opens without parameters. If A itself is
    /// wanted, the given locator is kept, and its parameters with it.
    /// </summary>
    public override PresenterLocator ChooseFirstPage(PresenterLocator wanted) =>
        FindInitialPageView(out _, out var standing) && standing!.Name != wanted.Name ? new(standing) : wanted;

    /// <summary>
    /// The types must be equal: a view tied to a base class of the page's presenter is not handed
    /// over.
    /// </summary>
    public CommonNavigatedView? FindViewOf(CommonNavigatedPresenter page) =>
        FindInitialPageView(out var view, out var presenter) && presenter == page.GetType() ? view : null;

    public bool FindInitialPageView(out CommonNavigatedView? initPageView, out Type? presenterType)
    {
        foreach (var page in Scene.FindAll<CommonNavigatedView>())
        {
            presenterType = page.GetType().GetCustomAttribute<CommonNavigatedPresenterAttribute>()?.PresenterType;
            // Views without the attribute, or tied to another kind of presenter, are passed over
            // and the search goes on.
            if (presenterType == null || !presenterType.IsAssignableTo(typeof(CommonNavigatedPresenter))) continue;
            initPageView = page;
            return true;
        }
        (initPageView, presenterType) = (null, null);
        return false;
    }
}
