using DALU2;
using DaluFramework;
using R3;

namespace Vemlo;

/// <summary>A page of the main scene, over the stage.</summary>
public abstract class TrainingRootNavigatedPresenter : Presenter, IPage
{
    public const string DefaultBgmName = "bgm_main_page";

    protected INavigator Navigator { get; private set; } = null!;

    public TrainingRootView RootView { get; private set; } = null!;

    protected LiveScenePresenter LiveScenePresenter { get; private set; } = null!;

    public LiveSceneView Stage => LiveScenePresenter.View!;

    /// <summary>Null lets the present music play on; an empty name ends it.</summary>
    public virtual string? BgmName => DefaultBgmName;

    public abstract TrainingRootNavigatedView? View { get; }

    DaluFramework.View? IPage.PageView => View;

    public virtual PresenterLocator CurrentLocator => new(GetType());

    public virtual PresenterLocator? DefaultPreviousLocator => null;

    public virtual bool RefuseHistory => false;

    public Task<TransitionResult> LoadAsync(INavigator navigator, TrainingRootView rootView, LiveScenePresenter liveScenePresenter,
        Dictionary<string, object?> parameters, TrainingRootNavigatedView? view)
    {
        (Navigator, RootView, LiveScenePresenter) = (navigator, rootView, liveScenePresenter);
        return LoadAsync(parameters, view);
    }

    /// <summary>Makes the view and whatever the page shows, and ends with <see cref="Initialize"/>.</summary>
    protected abstract Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters, TrainingRootNavigatedView? view);

    protected virtual void Initialize()
    {
        SubscribeEventToTask(View?.BackEvent, _ => OnBack());
        SubscribeEventToTask(View?.MenuEvent, _ => OnMenu());
    }

    public override void OnBackKey() => ExecuteTask(OnBack);

    public virtual Task OnBack()
    {
        Log.Info("Back");
        return Navigator.BackAsync();
    }

    protected virtual Task OnMenu() => DialogPresenter.ShowAndDisposeAsync(TrainingMenuDialogPresenter.LoadAsync(GameData.Instance));

    public virtual void OnDidAppear() => SwitchBgm(BgmName);

    protected static void SwitchBgm(string? bgmName)
    {
        if (bgmName == null) return;
        var music = BgmHandlerSwitcher.Instance.SwitchBgmHandler<NormalBgmHandler>();
        if (bgmName == "") music.StopCurrentBgm(); else music.SwitchBgm(bgmName);
    }

    /// <summary>Puts an instructor on the stage, placed and lit for a kind of scene.</summary>
    public async Task LoadCharacter(Character character, string? initialMotion, LiveSceneType sceneType)
    {
        await Stage.LoadCharacter(character, initialMotion);
        // He is seen in this very frame, so the camera must be where he needs it.
        Stage.SetSceneType(sceneType);
        Stage.UpdateSceneState();
        await Frames.Next();
        Stage.WarmUpCharacter();
    }

    /// <param name="callback">Called at the motion's end; never when there is no such motion.</param>
    public async Task PlayTalkAnimation(string? motion, Action? callback)
    {
        if (await Stage.LoadTalkAnimation(motion)) Stage.PlayTalkAnimation(motion, callback, false);
    }

    /// <summary>Where to go when the next page could not be opened: home, or the title for those who have none yet.</summary>
    protected async Task OnNavigationFailed(bool forceTitle)
    {
        if (!forceTitle && GameData.Instance.LoadCharacter() && await Navigator.NavigateAsync(PresenterLocator.OfType<HomePresenter>(), true)) return;
        await Application.Instance.SwitchPresenterAsync(PresenterLocator.OfType<TitlePresenter>(), RootTransitionType.Default, false);
    }

    public override void Dispose()
    {
        View.Alive()?.Dispose();
        base.Dispose();
    }
}

public class TrainingRootNavigatedView : View
{
    [Authored] protected ButtonView? _backButton;
    [Authored] protected ButtonView? _menuButton;

    public Observable<Unit> BackEvent => _backButton?.OnClickObservable ?? Observable.Never<Unit>();

    public Observable<Unit> MenuEvent => _menuButton?.OnClickObservable ?? Observable.Never<Unit>();

    public virtual void Initialize() { }

    /// <summary>Gives the page his colour.</summary>
    public void SetInstructor(Character character) => Object.PaintFor(character.Id);
}
