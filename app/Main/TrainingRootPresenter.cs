namespace Vemlo;

/// <summary>The main scene: its pages stand one at a time over one stage, which is loaded once for all of them.</summary>
public sealed class TrainingRootPresenter : PagedRootPresenter<TrainingRootNavigatedPresenter>
{
    LiveScenePresenter? liveScenePresenter;

    public static PresenterLocator GetLocator(PresenterLocator pageLocator) => GetLocator(typeof(TrainingRootPresenter), pageLocator);

    public static PresenterLocator GetLocator<T>(Dictionary<string, object?>? pageParameters = null) where T : TrainingRootNavigatedPresenter =>
        GetLocator(PresenterLocator.OfType<T>(pageParameters));

    /// <summary>A root screen that the page names, or else this one at home.</summary>
    public override PresenterLocator DefaultPreviousLocator =>
        base.DefaultPreviousLocator is { Type: not null } named ? named : GetLocator<HomePresenter>();

    protected override async Task<PagedRootView> PrepareAsync()
    {
        var view = await InstantiateViewAsync<TrainingRootView>() ?? throw new AssetLoadFailedException("The main scene has no view.");
        liveScenePresenter = new();
        await liveScenePresenter.LoadAsync();
        return view;
    }

    protected override Task<TransitionResult> LoadPageAsync(TrainingRootNavigatedPresenter page, Dictionary<string, object?> parameters) =>
        page.LoadAsync(this, (TrainingRootView)View!, liveScenePresenter!, parameters, null);

    public override void Dispose()
    {
        Window.KeepsScreenOn = false;
        liveScenePresenter?.Dispose();
        base.Dispose();
    }
}

[SceneName("TrainingRootScene"), RootPresenter(typeof(TrainingRootPresenter))]
public sealed class TrainingRootView : PagedRootView
{
    /// <summary>Covers the stage while it changes.</summary>
    [Authored] Graphic _fade = null!;

    /// <summary>Nothing happens when the cover is already as wanted.</summary>
    public async Task SetActiveFadeAsync(bool active, float duration)
    {
        if (_fade.Object.Active == active) return;
        _fade.Object.Active = true;
        if (active) await FadeEffectFunction.DoFadeInAsync(_fade, duration);
        else await FadeEffectFunction.DoFadeOutAsync(_fade, duration);
        if (!active && IsAlive) _fade.Object.Active = false;
    }
}
