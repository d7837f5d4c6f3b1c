namespace DaluFramework;

/// <summary>A root presenter that brings its own overlay for switches to it.</summary>
public interface ITransitionHandler
{
    Task<RootTransitionView> LoadTransitionViewAsync(Dictionary<string, object?> parameters);
}

/// <summary>Leads from one root screen to the next under an overlay.</summary>
public sealed class RootTransitionPresenter : Presenter
{
    RootPresenter? oldPresenter, newPresenter;
    Dictionary<string, object?> parameters = [];
    RootTransitionView? view;
    bool doingTransition, isSuccessful;

    /// <param name="oldPresenter">The screen being left; none at the start.</param>
    /// <param name="doFade">Shows the overlay; the first load does without.</param>
    /// <exception cref="InvalidOperationException">A transition is running.</exception>
    public async Task BeginTransitionAsync(RootPresenter? oldPresenter, RootPresenter newPresenter, Dictionary<string, object?> parameters,
        bool doFade)
    {
        if (doingTransition) throw new InvalidOperationException("doingTransition should be false.");
        (this.oldPresenter, this.newPresenter, this.parameters) = (oldPresenter, newPresenter, parameters);
        (doingTransition, isSuccessful) = (true, false);
        view = newPresenter is ITransitionHandler handler ? await handler.LoadTransitionViewAsync(parameters) : await RootTransitionView.LoadAsync();
        var showing = doFade ? view.ShowAsync() : Task.CompletedTask;
        if (oldPresenter != null) await oldPresenter.DisappearAsync();
        await showing;
    }

    public Task<bool> LoadPresenterAsync() => LoadAsync(() => newPresenter!.LoadAsync(parameters));

    public Task<bool> LoadPresenterAsync(RootView onto) => LoadAsync(() => newPresenter!.LoadAsync(onto, parameters));

    async Task<bool> LoadAsync(Func<Task<TransitionResult>> load) => isSuccessful = await ExecuteWithErrorDialog(canRetry: true, async () =>
    {
        var result = await HandleException(load);
        // How an abandoned load ends doesn't matter any more: its dialog would lie over another screen.
        return doingTransition ? result : TransitionResult.Canceled;
    });

    /// <summary>Hides the overlay while the screen that remains comes into view.</summary>
    /// <exception cref="InvalidOperationException">No transition is running.</exception>
    public async Task EndTransitionAsync()
    {
        if (!doingTransition) throw new InvalidOperationException("doingTransition should be true.");
        var remaining = isSuccessful ? newPresenter : oldPresenter;
        try
        {
            await Task.WhenAll(view!.HideAsync(), remaining?.AppearAsync() ?? Task.CompletedTask);
        }
        catch (Exception e)
        {
            // It has loaded and can be used; only its entrance went wrong.
            Log.Error($"{remaining?.GetType().Name} could not come into view as it should.", e);
        }
        DisposeView();
        (oldPresenter, newPresenter, parameters, doingTransition) = (null, null, [], false);
    }

    /// <summary>Abandons a running transition with the screen that was loading; one that has loaded stays.</summary>
    public void ForceQuitTransition()
    {
        if (!doingTransition) return;
        if (!isSuccessful) newPresenter?.Dispose();
        DisposeView();
        doingTransition = false;
    }

    public override void Dispose()
    {
        DisposeView();
        base.Dispose();
    }

    void DisposeView()
    {
        view.Alive()?.Dispose();
        view = null;
    }
}

/// <summary>Covers the change of root screens.</summary>
[TemplatePath("Templates/Common/RootTransition")]
public class RootTransitionView : View
{
    const float FadeSeconds = .12f;

    [Authored] protected Group? _tweenAlphaTarget;
    [Authored] protected SceneObject? _loadingIcon;

    /// <summary>Whether overlays loaded from now on show that something is loading.</summary>
    public static bool LoadingIconEnabled { get; set; }

    public static async Task<RootTransitionView> LoadAsync()
    {
        var view = await InstantiateWithTemplateAsync<RootTransitionView>()
            ?? throw new AssetLoadFailedException("The transition overlay has no template.");
        if (view._loadingIcon != null) view._loadingIcon.Active = LoadingIconEnabled;
        return view;
    }

    /// <summary>Ends when the player sees the overlay: what loads then may hold up pictures.</summary>
    public virtual Task ShowAsync()
    {
        Object.Keep();
        return FadeAsync(1);
    }

    public virtual Task HideAsync()
    {
        // The wait is over, and what comes into view stands just where the icon is.
        if (_loadingIcon != null) _loadingIcon.Active = false;
        return FadeAsync(0);
    }

    async Task FadeAsync(float alpha)
    {
        if (_tweenAlphaTarget is not { } cover || cover.Alpha == alpha) return;
        await Tween.Run(cover, cover.Alpha, alpha, FadeSeconds, Ease.Linear, share => cover.Alpha = share);
    }
}
