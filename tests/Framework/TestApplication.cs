using R3;

namespace Tests.Framework;

/// <summary>The framework at work with the game's own overlays, but with screens and dialogs that do only what a test wants.</summary>
sealed class TestApplication : ApplicationBase
{
    public override IServerCommunicator Server { get; set; } = null!;
    public override IResourceLoader ResourceLoader { get; set; } = null!;
    public override PresenterLocator HomePresenterLocator => PresenterLocator.OfType<ScreenA>();
    protected override PresenterLocator DefaultPresenterLocator => PresenterLocator.OfType<ScreenA>();

    public new ModalPresenter? TopModal => base.TopModal;

    public static TestApplication Start()
    {
        // Whatever the last test wanted of its screens.
        (Screen.Failure, Screen.DuringLoad, Screen.Entrance, Screen.CanClose) = (null, null, null, true);
        var application = new TestApplication();
        Application.Initialize(application);
        return application;
    }

    public bool Switch<T>(bool clearHistory = false) where T : Screen =>
        Loop.Wait(SwitchPresenterAsync<T>(RootTransitionType.Default, clearHistory));
}

/// <summary>A root screen without a scene.</summary>
abstract class Screen : RootPresenter
{
    public static readonly List<string> Diary = [];
    public static string? Failure;
    public static Func<Task>? DuringLoad, Entrance;
    public static bool CanClose = true;

    public override PresenterLocator DefaultPreviousLocator => PresenterLocator.OfType<ScreenA>();

    public override async Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters)
    {
        if (DuringLoad != null) await DuringLoad();
        return Failure == null ? TransitionResult.Ok : TransitionResult.Error(Failure, AppStatusCode.Error);
    }

    public override Task<bool> AskCloseAsync() => Task.FromResult(CanClose);

    public override Task AppearAsync() => Entrance?.Invoke() ?? Task.CompletedTask;

    public override void OnDidAppear() => Diary.Add(GetType().Name);

    public void Do(Func<Task> action) => ExecuteTask(action);

    public void DoLater(Func<Task> action) => ExecuteTaskLater(action);
}

sealed class ScreenA : Screen;

sealed class ScreenB : Screen;

sealed class ScreenC : Screen;

sealed class Hermit : Screen
{
    public override bool RefuseHistory => true;
}

sealed class TestPage : CommonNavigatedPresenter
{
    public override CommonNavigatedView View { get; } = new SceneObject("page").Add<CommonNavigatedView>();

    protected override Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters, CommonNavigatedView? view) =>
        Task.FromResult(TransitionResult.Ok);
}

sealed class TestDialogView : ModalView
{
    public override LayerDepth DepthUpperBound => lower + 1;
    public override LayerDepth DepthLowerBound { set => lower = value; }
    LayerDepth lower;

    public LayerDepth Lower => lower;

    /// <summary>How long it takes to come and to go.</summary>
    public float Seconds { get; set; }

    public override Task AppearAsync() => Move();

    public override Task DisappearAsync() => Move();

    async Task Move()
    {
        if (Seconds > 0) await Frames.Delay(Seconds);
    }
}

sealed class TestDialog : DialogPresenter
{
    readonly Subject<Unit> close = new();
    readonly TestDialogView view = new SceneObject("dialog").Add<TestDialogView>();

    public override ModalView View => view;
    public override Observable<Unit> CloseEvent => close;
    public int Depth => (int)view.Lower;
    public float Seconds { set => view.Seconds = value; }

    public void Close() => ExecuteTask(() =>
    {
        Closings++;
        close.OnNext(Unit.Default);
    });

    public int Closings { get; private set; }

    public void CloseWith(Func<Task> action) => ExecuteTask(async () =>
    {
        close.OnNext(Unit.Default);
        await action();
    });
}
