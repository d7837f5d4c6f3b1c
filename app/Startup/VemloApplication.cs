using MessagePack;
using MessagePack.Resolvers;

namespace Vemlo;

/// <summary>The running game: its first screen, its way home, and what has to be ready before anything else.</summary>
public sealed class VemloApplication : ApplicationBase
{
    const string TrackingIdKey = "trackingId", DeepLinkKey = "DeeplinkURL";
    static bool isDeviceReady;

    public static VemloApplication? Instance { get; private set; }

    /// <summary>The link that the game was started with, if any.</summary>
    public static string? LaunchLink { get; set; }

    /// <summary>Tells this installation from others and says nothing about the player. Made on first use.</summary>
    public static string TrackingId
    {
        get
        {
            if (!Preferences.Has(TrackingIdKey))
            {
                Preferences.Set(TrackingIdKey, Guid.NewGuid().ToString());
                Preferences.TryFlush();
            }
            return Preferences.Get(TrackingIdKey, "");
        }
    }

    public override IServerCommunicator Server { get; set; } = null!;

    public override IResourceLoader ResourceLoader { get; set; } = null!;

    protected override PresenterLocator DefaultPresenterLocator => PresenterLocator.OfType<TitlePresenter>();

    public override PresenterLocator HomePresenterLocator => TrainingRootPresenter.GetLocator<HomePresenter>();

    /// <summary>From now on overlays show that something is loading.</summary>
    public static void SetAllLoadingIconsEnabled(bool enabled) =>
        MiniLoadingView.LoadingIconEnabled = RootTransitionView.LoadingIconEnabled = enabled;

    public void Start(PresenterLocator locator, RootView rootView)
    {
        Instance = this;
        Application.Initialize(this);
        TransitionPresenter = new();
        var presenter = PresenterActivator.InstantiatePresenter<RootPresenter>(locator);
        UIUtil.ExecuteTaskOnUIEvent(StartWithPresenterAndViewAsync(presenter, locator.Parameters ?? [], rootView));
    }

    /// <summary>Loads the first screen, again and again until it stands: without it there is nothing to go back to.</summary>
    async Task StartWithPresenterAndViewAsync(RootPresenter presenter, Dictionary<string, object?> parameters, RootView view)
    {
        presenter.Freeze();
        using var scope = new TransitionScope(this);
        var transition = TransitionPresenter!;
        await transition.BeginTransitionAsync(null, presenter, parameters, doFade: false);
        while (!await Presenter.ExecuteWithErrorDialog(canRetry: false, () => Presenter.HandleException(InitializeAsync))) { }
        while (!scope.IsOvertaken && !await transition.LoadPresenterAsync(view)) { }
        if (scope.IsOvertaken) return;
        CurrentPresenter = presenter;
        await transition.EndTransitionAsync();
        presenter.Unfreeze();
        if (!scope.IsOvertaken) presenter.OnDidAppear();
    }

    /// <summary>Once for each run: what every screen relies on.</summary>
    async Task InitializeAsync()
    {
        if (isDeviceReady) return;
        if (BackKeyHandler.Alive() == null)
        {
            BackKeyHandler = BackKeyHandler.Instantiate();
            BackKeyHandler.BackKeyEvent.Subscribe(_ => OnBackKey());
        }
        PrepareSound();
        await CommonSeManager.Instance.Initialize();
        await MusicGameSeManager.Instance.Initialize();
        if (!string.IsNullOrEmpty(LaunchLink)) OnDeepLinkActivated(LaunchLink);
        isDeviceReady = true;
    }

    /// <summary>Opens the way to the speakers, as loud as the player has set it: the splash is heard already.</summary>
    public static void PrepareSound()
    {
        SoundUtility.PrepareSoundComponent();
        SoundUtility.ApplySystemConfig(SystemConfig.Load());
    }

    /// <summary>Remembers the last link that led into the game.</summary>
    public static void OnDeepLinkActivated(string url) => Preferences.Set(DeepLinkKey, url);

    /// <summary>The dialog on top gets the key, or else the screen. From the title nothing leads back but the way out of the full screen.</summary>
    void OnBackKey()
    {
        if (TopModal is { } modal)
        {
            if (!modal.View.IsAppearing) modal.OnBackKey();
        }
        else if (CurrentPresenter is TitlePresenter && Game.Window is { IsFullScreen: true } window) window.IsFullScreen = false;
        else CurrentPresenter?.OnBackKey();
    }

    /// <summary>Looks up which content is here already, while the splash is shown.</summary>
    public static Task InitOnLoad()
    {
        MessagePackSerializer.DefaultOptions = MessagePackSerializerOptions.Standard.WithResolver(CompositeResolver.Create(
            Resolvers.GeneratedResolver.Instance, DALU2.Resolvers.GeneratedResolver.Instance, MasterTablesResolver.Instance, StandardResolver.Instance));
        return ContentLibrary.OpenAsync();
    }
}
