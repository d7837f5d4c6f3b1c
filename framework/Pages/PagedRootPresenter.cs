namespace DaluFramework;

/// <summary>What a host of pages asks of them.</summary>
public interface IPage
{
    View? View { get; }

    /// <summary>What the way back opens: the page's class; its parameters are not kept.</summary>
    PresenterLocator CurrentLocator { get; }

    /// <summary>Where going back leads when the host remembers no page: another page, or a root screen.</summary>
    PresenterLocator? DefaultPreviousLocator { get; }

    /// <summary>Leaving this page forgets the whole way back.</summary>
    bool RefuseHistory { get; }

    /// <summary>The page stands and is free; also after a change of page has failed.</summary>
    void OnDidAppear();
}

/// <summary>
/// A root screen that shows one page at a time and remembers those left. Its locator carries the first page, and the way back, so that a
/// screen that is opened again goes on where it was.
/// </summary>
public abstract class PagedRootPresenter<TPage> : RootPresenter, INavigator where TPage : Presenter, IPage
{
    Stack<PresenterLocator> transitionHistory = [];

    public TPage? CurrentPage { get; private set; }

    /// <summary>Gets the view and whatever all pages share.</summary>
    protected abstract Task<PagedRootView> PrepareAsync();

    protected abstract Task<TransitionResult> LoadPageAsync(TPage page, Dictionary<string, object?> parameters);

    protected static PresenterLocator GetLocator(Type root, PresenterLocator pageLocator) =>
        new(root, new Dictionary<string, object?> { [PageParameters.InitPageLocator] = pageLocator });

    public override PresenterLocator CurrentLocator
    {
        get
        {
            var locator = GetLocator(GetType(), CurrentPage?.CurrentLocator ?? default);
            locator.Parameters![PageParameters.TransitionHistory] = transitionHistory;
            return locator;
        }
    }

    public override bool RefuseHistory => CurrentPage?.RefuseHistory ?? false;

    public override PresenterLocator DefaultPreviousLocator =>
        CurrentPage?.DefaultPreviousLocator is { Type: { } type } locator && type.IsAssignableTo(typeof(RootPresenter)) ? locator : default;

    PagedRootView Host => (PagedRootView)View!;

    public override async Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters)
    {
        var view = await PrepareAsync();
        SubscribeRootViewEvents();
        transitionHistory = parameters.TryGetValue(PageParameters.TransitionHistory, out object? history) ? (Stack<PresenterLocator>)history! : [];
        PresenterLocator.TryConvert(parameters.GetValueOrDefault(PageParameters.InitPageLocator), out var first);
        first = view.ChooseFirstPage(first);
        if (first.Name == null) return TransitionResult.Error(ErrorMessage.GenericErrorMessage, AppStatusCode.Error);

        var (result, page) = await LoadNewPageAsync(first);
        if (result.Result != TransitionResult.ResultType.Successful)
        {
            view.Dispose();
            ForgetView();
            return result;
        }
        // While this screen opens it is held; its page is freed with it.
        if (IsFrozen) page!.Freeze();
        SetPage(page!);
        await view.SwitchPageAsync(page!.View!);
        return result;
    }

    async Task<(TransitionResult, TPage?)> LoadNewPageAsync(PresenterLocator locator)
    {
        TPage? page = null;
        var result = await HandleException(() =>
        {
            page = PresenterActivator.InstantiatePresenter<TPage>(locator);
            return LoadPageAsync(page, locator.Parameters ?? []);
        });
        if (result.Result != TransitionResult.ResultType.Successful) page?.Dispose();
        return (result, page);
    }

    /// <summary>Opens a page here. A root screen takes the place of this one.</summary>
    public async Task<bool> NavigateAsync(PresenterLocator locator, bool clearHistory)
    {
        if (locator.Type?.IsAssignableTo(typeof(RootPresenter)) == true)
        {
            // This page can't wait for the screen that takes its place.
            LeaveForAsync(locator, clearHistory).Forget();
            return true;
        }
        bool done = await ExecuteWithMiniLoadingView(() => OpenAsync(locator, () =>
        {
            if (clearHistory || CurrentPage!.RefuseHistory) ClearHistory();
            else transitionHistory.Push(CurrentPage.CurrentLocator);
        }));
        CurrentPage?.OnDidAppear();
        return done;
    }

    static async Task LeaveForAsync(PresenterLocator screen, bool clearHistory)
    {
        // A page may want to leave as soon as it appears, while the switch to its own screen still comes to its end.
        await Frames.Next();
        await Application.Instance.SwitchPresenterAsync(screen, RootTransitionType.Default, clearHistory);
    }

    public async Task<bool> BackAsync()
    {
        if (!transitionHistory.TryPop(out var target))
        {
            if (CurrentPage?.DefaultPreviousLocator is not { Type: { } type } previous || !type.IsAssignableTo(typeof(TPage)))
                return await Application.Instance.BackAsync();
            target = previous;
        }
        bool done = await ExecuteWithMiniLoadingView(() => OpenAsync(target, static () => { }));
        if (!done) transitionHistory.Push(target);
        CurrentPage?.OnDidAppear();
        return done;
    }

    /// <param name="remember">Called between the new page's load and its appearance.</param>
    async Task<bool> OpenAsync(PresenterLocator locator, Action remember)
    {
        var (isLoaded, page) = await ExecuteWithErrorDialog(canRetry: true, () => LoadNewPageAsync(locator));
        if (!isLoaded) return false;
        // The overlay holds this screen; the new page joins it held as well, and both are freed together.
        page!.Freeze();
        remember();
        await Host.SwitchPageAsync(page.View!);
        SetPage(page);
        return true;
    }

    public void ClearHistory()
    {
        transitionHistory.Clear();
        Application.Instance.ClearTransitionHistory();
    }

    void SetPage(TPage page)
    {
        if (CurrentPage != null)
        {
            RemoveChild(CurrentPage);
            CurrentPage.Dispose();
        }
        CurrentPage = page;
        AddChild(page);
    }

    public override void OnBackKey() => CurrentPage?.OnBackKey();

    public override void OnDidAppear() => CurrentPage?.OnDidAppear();
}

/// <summary>The view of a root screen of pages.</summary>
public abstract class PagedRootView : RootView
{
    protected View? CurrentView { get; private set; }

    /// <summary>A page that already stands in the scene may go before the one that was asked for.</summary>
    public virtual PresenterLocator ChooseFirstPage(PresenterLocator wanted) => wanted;

    /// <summary>The new page appears while the old one disappears.</summary>
    public async Task SwitchPageAsync(View newView)
    {
        newView.Object.Active = true;
        var old = CurrentView.Alive();
        try
        {
            await Task.WhenAll(newView.AppearAsync(), old?.DisappearAsync() ?? Task.CompletedTask);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            // The page has loaded and can be used; only its entrance went wrong.
            Log.Error($"{newView} could not come into view as it should.", e);
        }
        if (old.Alive() != null) old!.Object.Active = false;
        CurrentView = newView;
    }
}
