using System.Reflection;
using Engine;

namespace DaluFramework;

/// <summary>A ready-made root screen that shows pages.</summary>
public sealed class CommonRootPresenter : RootPresenter, INavigator
{
    public static class ParameterKey
    {
        public const string InitPageLocator = PageParameters.InitPageLocator, TransitionHistory = PageParameters.TransitionHistory;
    }

    CommonRootView view = null!;
    CommonNavigatedPresenter? currentPage;
    Stack<PresenterLocator> transitionHistory = [];

    public static PresenterLocator GetLocator(PresenterLocator pageLocator) =>
        PresenterLocator.OfType<CommonRootPresenter>(new() { [ParameterKey.InitPageLocator] = pageLocator });

    public static PresenterLocator GetLocator<T>(Dictionary<string, object?>? pageParameters = null) where T : CommonNavigatedPresenter =>
        GetLocator(PresenterLocator.OfType<T>(pageParameters));

    public override PresenterLocator CurrentLocator
    {
        get
        {
            var locator = GetLocator(currentPage?.CurrentLocator ?? default);
            locator.Parameters![ParameterKey.TransitionHistory] = transitionHistory;
            return locator;
        }
    }

    public override bool RefuseHistory => currentPage?.RefuseHistory ?? false;

    public override PresenterLocator DefaultPreviousLocator =>
        currentPage?.DefaultPreviousLocator is { Type: { } type } locator && type.IsAssignableTo(typeof(RootPresenter)) ? locator : default;

    public override async Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters)
    {
        view = await InstantiateViewAsync<CommonRootView>() ?? throw new AssetLoadFailedException("The common root has no view.");
        SubscribeRootViewEvents();
        transitionHistory = parameters.TryGetValue(ParameterKey.TransitionHistory, out object? history) ? (Stack<PresenterLocator>)history! : [];
        PresenterLocator.TryConvert(parameters.GetValueOrDefault(ParameterKey.InitPageLocator), out var first);
        // A page that already stands in the scene goes first.
        if (view.FindInitialPageView(out _, out var standing) && standing!.Name != first.Name) first = new(standing);
        if (first.Name == null) return TransitionResult.Error(ErrorMessage.GenericErrorMessage, AppStatusCode.Error);

        var (result, page) = await LoadNewPageAsync(first);
        if (result.Result != TransitionResult.ResultType.Successful)
        {
            view.Dispose();
            ForgetView();
            return result;
        }
        SetPage(page!);
        await view.SwitchPageAsync(page!.View!);
        return result;
    }

    async Task<(TransitionResult, CommonNavigatedPresenter?)> LoadNewPageAsync(PresenterLocator locator)
    {
        var page = PresenterActivator.InstantiatePresenter<CommonNavigatedPresenter>(locator);
        var result = await HandleException(() => page.LoadAsync(this, locator.Parameters ?? [], null));
        if (result.Result != TransitionResult.ResultType.Successful) page.Dispose();
        return (result, page);
    }

    public async Task<bool> NavigateAsync(PresenterLocator locator, bool clearHistory)
    {
        bool done = await ExecuteWithMiniLoadingView(() => OpenAsync(locator, () =>
        {
            if (clearHistory || currentPage!.RefuseHistory) ClearHistory();
            else transitionHistory.Push(currentPage.CurrentLocator);
        }));
        currentPage?.OnDidAppear();
        return done;
    }

    public async Task<bool> BackAsync()
    {
        if (!transitionHistory.TryPop(out var target))
        {
            if (currentPage?.DefaultPreviousLocator is not { Type: { } type } previous || !type.IsAssignableTo(typeof(CommonNavigatedPresenter)))
                return await Application.Instance.BackAsync();
            target = previous;
        }
        bool done = await ExecuteWithMiniLoadingView(() => OpenAsync(target, static () => { }));
        if (!done) transitionHistory.Push(target);
        currentPage?.OnDidAppear();
        return done;
    }

    /// <param name="remember">Called between the new page's load and its appearance.</param>
    async Task<bool> OpenAsync(PresenterLocator locator, Action remember)
    {
        var (isLoaded, page) = await ExecuteWithErrorDialog(true, () => LoadNewPageAsync(locator));
        if (!isLoaded) return false;
        // The overlay holds this screen; the new page joins it held as well, and both are freed together.
        page!.Freeze();
        remember();
        await view.SwitchPageAsync(page.View!);
        SetPage(page);
        await Resources.UnloadUnusedAsync();
        return true;
    }

    public void ClearHistory()
    {
        transitionHistory.Clear();
        Application.Instance.ClearTransitionHistory();
    }

    void SetPage(CommonNavigatedPresenter page)
    {
        if (currentPage != null)
        {
            RemoveChild(currentPage);
            currentPage.Dispose();
        }
        currentPage = page;
        AddChild(page);
    }

    public override void OnBackKey() => currentPage?.OnBackKey();

    public override void OnDidAppear() => currentPage?.OnDidAppear();
}

[SceneName("CommonRootScene"), RootPresenter(typeof(CommonRootPresenter))]
public sealed class CommonRootView : RootView
{
    [Authored] SceneObject _background = null!;
    View? currentView;

    public override async Task AppearAsync()
    {
        _background.Active = true;
        var own = base.AppearAsync();
        if (currentView != null) await currentView.AppearAsync();
        await own;
    }

    public override async Task DisappearAsync()
    {
        var own = base.DisappearAsync();
        if (currentView != null) await currentView.DisappearAsync();
        await own;
    }

    /// <summary>The new page appears while the old one disappears.</summary>
    public async Task SwitchPageAsync(View newView)
    {
        newView.Object.Active = true;
        if (currentView.Alive() is { } old)
        {
            await Task.WhenAll(newView.AppearAsync(), old.DisappearAsync());
            old.Object.Active = false;
        }
        else await newView.AppearAsync();
        currentView = newView;
    }

    public bool FindInitialPageView(out CommonNavigatedView? initPageView, out Type? presenterType)
    {
        foreach (var page in Scene.FindAll<CommonNavigatedView>())
        {
            presenterType = page.GetType().GetCustomAttribute<CommonNavigatedPresenterAttribute>()?.PresenterType;
            if (presenterType == null || !presenterType.IsAssignableTo(typeof(CommonNavigatedPresenter))) continue;
            initPageView = page;
            return true;
        }
        (initPageView, presenterType) = (null, null);
        return false;
    }
}
