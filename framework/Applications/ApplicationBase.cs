namespace DaluFramework;

/// <summary>Switches root screens one at a time, remembers the way back, and keeps the stack of open dialogs.</summary>
public abstract class ApplicationBase : IApplication
{
    /// <summary>Nobody is quicker to see that a dialog has gone: until then his keys are meant for it.</summary>
    const float ReactionSeconds = .3f;

    readonly List<PresenterLocator> transitionHistory = [];
    readonly List<OpenModal> modals = [];
    TransitionScope? running;
    /// <summary>The root screen that the running switch froze, or the one that it opens.</summary>
    RootPresenter? held;

    public abstract IServerCommunicator Server { get; set; }
    public abstract IResourceLoader ResourceLoader { get; set; }
    public abstract PresenterLocator HomePresenterLocator { get; }

    /// <summary>The screen to open when there is no other left.</summary>
    protected abstract PresenterLocator DefaultPresenterLocator { get; }

    /// <summary>The root screen that the player sees; none until the first one has loaded.</summary>
    public RootPresenter? CurrentPresenter { get; protected set; }

    protected RootTransitionPresenter? TransitionPresenter { get; set; }

    protected BackKeyHandler? BackKeyHandler { get; set; }

    /// <summary>The dialog on top, if any is open.</summary>
    protected ModalPresenter? TopModal => modals.Count > 0 ? modals[^1].Presenter : null;

    public bool IsAtRest => TopModal == null && CurrentPresenter is { FrozenCount: 0 };

    public IReadOnlyList<PresenterLocator> TransitionHistory => transitionHistory;

    /// <summary>A dialog with those that it froze: exactly those are freed when it goes, whatever happened meanwhile.</summary>
    sealed record OpenModal(ModalPresenter Presenter, Presenter[] Frozen);

    public virtual void BeginModal(ModalPresenter target)
    {
        Presenter?[] below = TopModal is { } top ? [top] : [CurrentPresenter, TransitionPresenter];
        Presenter[] frozen = [.. below.OfType<Presenter>()];
        foreach (var presenter in frozen) presenter.Freeze();
        modals.Add(new(target, frozen));
        ModalViewDepthManager.SetModalViewDepth(target.View);
    }

    public virtual void EndModal(ModalPresenter target)
    {
        int index = modals.FindIndex(m => m.Presenter == target);
        // A dialog that a screen switch has dropped comes too late.
        if (index < 0) return;
        var ended = modals[index];
        modals.RemoveAt(index);
        if (index == modals.Count)
        {
            for (int i = ended.Frozen.Length - 1; i >= 0; i--) ended.Frozen[i].Unfreeze();
            if (index == 0 && target is DialogPresenter) Input.DropKeys(ReactionSeconds);
            return;
        }
        // One that lies higher goes on holding what this one held.
        modals[index] = modals[index] with { Frozen = ended.Frozen };
        target.Unfreeze();
    }

    public virtual void ClearTransitionHistory() => transitionHistory.Clear();

    public virtual async Task<bool> SwitchPresenterAsync(PresenterLocator locator, RootTransitionType transitionType, bool clearHistory)
    {
        using var scope = new TransitionScope(this);
        if (CurrentPresenter is { } current)
        {
            if (!await current.AskCloseAsync() || scope.IsOvertaken) return false;
            if (clearHistory || current.RefuseHistory) transitionHistory.Clear();
            else transitionHistory.Add(current.CurrentLocator);
        }
        return await SwitchPresenterInternal(locator, scope);
    }

    public virtual Task<bool> SwitchPresenterAsync<T>(RootTransitionType transitionType, bool clearHistory) =>
        SwitchPresenterAsync(PresenterLocator.OfType<T>(), transitionType, clearHistory);

    public virtual async Task<bool> BackAsync()
    {
        using var scope = new TransitionScope(this);
        if (transitionHistory.Count > 0)
        {
            bool switched = await SwitchPresenterInternal(transitionHistory[^1], scope);
            if (switched && transitionHistory.Count > 0) transitionHistory.RemoveAt(transitionHistory.Count - 1);
            return switched;
        }
        return CurrentPresenter != null && await SwitchPresenterInternal(CurrentPresenter.DefaultPreviousLocator, scope);
    }

    /// <summary>Switches without asking the current screen and without a trace in the history.</summary>
    async Task<bool> SwitchPresenterInternal(PresenterLocator locator, TransitionScope scope)
    {
        var old = CurrentPresenter;
        RootPresenter? next = null;
        var transition = TransitionPresenter = new();
        // A switch that was overtaken leaves its hold to this one.
        if (held != old) old?.Freeze();
        held = old;
        bool isLoaded;
        try
        {
            next = PresenterActivator.InstantiatePresenter<RootPresenter>(locator);
            next.Freeze();
            await transition.BeginTransitionAsync(old, next, locator.Parameters ?? [], doFade: true);
            isLoaded = !scope.IsOvertaken && await transition.LoadPresenterAsync();
        }
        catch when (scope.IsOvertaken)
        {
            isLoaded = false;
        }
        catch
        {
            // The old screen must not stay frozen behind a half-made one.
            next?.Dispose();
            transition.Dispose();
            DropModals();
            Release();
            throw;
        }
        if (scope.IsOvertaken)
        {
            // What it had loaded until now.
            next?.Dispose();
            transition.Dispose();
            return false;
        }
        if (isLoaded)
        {
            old?.Dispose();
            CurrentPresenter = held = next;
        }
        else
        {
            next!.Dispose();
            if (old == null) return await OpenDefaultInstead(locator, transition, scope);
        }
        await transition.EndTransitionAsync();
        if (scope.IsOvertaken) return false;
        // From here on the new screen may open dialogs of its own.
        DropModals();
        Release();
        CurrentPresenter!.OnDidAppear();
        return isLoaded;
    }

    async Task<bool> OpenDefaultInstead(PresenterLocator failed, RootTransitionPresenter transition, TransitionScope scope)
    {
        transition.Dispose();
        return failed.Type != DefaultPresenterLocator.Type && await SwitchPresenterInternal(DefaultPresenterLocator, scope);
    }

    void Release()
    {
        var released = held;
        held = null;
        released?.Unfreeze();
    }

    /// <summary>Opens a screen whatever is going on: dialogs close, a running switch is given up, and nothing leads back.</summary>
    /// <returns>Ends only when the screen can't be opened: otherwise the caller belongs to a screen that is gone.</returns>
    public async Task ForceRedirectAsync(PresenterLocator locator)
    {
        DropModals();
        if (running != null)
        {
            TransitionPresenter?.ForceQuitTransition();
            TransitionPresenter?.Dispose();
            running = null;
        }
        using (var scope = new TransitionScope(this))
        {
            bool isOpen = await SwitchPresenterInternal(locator, scope);
            if (!isOpen && !scope.IsOvertaken) return;
            ClearTransitionHistory();
        }
        await new TaskCompletionSource().Task;
    }

    public virtual void Dispose()
    {
        DropModals();
        BackKeyHandler?.Dispose();
        BackKeyHandler = null;
        TransitionPresenter?.Dispose();
        TransitionPresenter = null;
        CurrentPresenter?.Dispose();
        CurrentPresenter = null;
        GC.SuppressFinalize(this);
    }

    /// <summary>Closes all dialogs at once. What they froze is free again.</summary>
    protected void DropModals()
    {
        while (TopModal is { } top)
        {
            EndModal(top);
            top.Dispose();
        }
    }

    /// <summary>Held while a switch runs: a second one fails at once, unless it is forced.</summary>
    protected sealed class TransitionScope : IDisposable
    {
        readonly ApplicationBase target;

        public TransitionScope(ApplicationBase target)
        {
            if (target.running != null) throw new InvalidOperationException("Cannot switch presenter during another transition.");
            this.target = target;
            target.DropModals();
            target.running = this;
        }

        /// <summary>A forced switch has begun meanwhile: this one must leave everything as it finds it.</summary>
        public bool IsOvertaken => target.running != this;

        public void Dispose()
        {
            if (!IsOvertaken) target.running = null;
        }
    }
}
