namespace DaluFramework;

/// <summary>Drives a root screen: one scene with one root view at its top.</summary>
public abstract class RootPresenter : Presenter
{
    public RootView? View { get; private set; }

    /// <summary>Loads onto a view that already stands in the first scene.</summary>
    public Task<TransitionResult> LoadAsync(RootView view, Dictionary<string, object?> parameters)
    {
        View = view;
        return LoadAsync(parameters);
    }

    public abstract Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters);

    /// <summary>False keeps the screen.</summary>
    public virtual Task<bool> AskCloseAsync() => Task.FromResult(true);

    public virtual Task AppearAsync() => View.Alive() is { } view ? ExecuteTaskInternal(view.AppearAsync) : Task.CompletedTask;

    public virtual Task DisappearAsync() => View.Alive() is { } view ? ExecuteTaskInternal(view.DisappearAsync) : Task.CompletedTask;

    /// <summary>The screen stands and is free; also after a switch away from it has failed.</summary>
    public virtual void OnDidAppear() { }

    /// <summary>What the way back opens.</summary>
    public virtual PresenterLocator CurrentLocator => new(GetType());

    /// <summary>Where going back leads when nothing is remembered.</summary>
    public abstract PresenterLocator DefaultPreviousLocator { get; }

    /// <summary>Leaving this screen forgets the whole way back.</summary>
    public virtual bool RefuseHistory => false;

    /// <summary>The view given at the start, or the one in this screen's scene, which is loaded for it.</summary>
    protected async Task<T?> InstantiateViewAsync<T>() where T : RootView
    {
        if (View.Alive() == null) View = await RootView.InstantiateWithSceneAsync(typeof(T));
        return View as T;
    }

    protected void SubscribeRootViewEvents()
    {
        if (View.Alive() is { } view) SubscribeEventToTask(view.BackButtonEvent, _ => (Task)Application.Instance.BackAsync());
    }

    /// <summary>Lets go of a view that was disposed before the presenter.</summary>
    protected void ForgetView() => View = null;

    public override void Dispose()
    {
        View.Alive()?.Dispose();
        base.Dispose();
    }
}
