namespace Vemlo;

/// <summary>A page of the main scene, over the stage.</summary>
public abstract class TrainingRootNavigatedPresenter : NavigatedPresenter<TrainingRootNavigatedView>
{
    public const string DefaultBgmName = "bgm_main_page";

    public TrainingRootView RootView { get; private set; } = null!;

    protected LiveScenePresenter LiveScenePresenter { get; private set; } = null!;

    public LiveSceneView Stage => LiveScenePresenter.View!;

    /// <summary>Null lets the present music play on; an empty name ends it.</summary>
    public override string? BgmName => DefaultBgmName;

    public Task<TransitionResult> LoadAsync(INavigator navigator, TrainingRootView rootView, LiveScenePresenter liveScenePresenter,
        Dictionary<string, object?> parameters, TrainingRootNavigatedView? view)
    {
        (RootView, LiveScenePresenter) = (rootView, liveScenePresenter);
        return LoadAsync(navigator, parameters, view);
    }

    protected override Task OnMenu() => DialogPresenter.ShowAndDisposeAsync(TrainingMenuDialogPresenter.LoadAsync(GameData.Instance));

    /// <summary>The page goes on by itself: nobody touches mouse or keys, and the screen must not go dark.</summary>
    protected virtual bool GoesOnByItself => false;

    public override void OnDidAppear()
    {
        Window.KeepsScreenOn = GoesOnByItself;
        SwitchBgm(BgmName);
    }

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
        // The instructor is seen in this very frame, so the camera must stand right already.
        Stage.SetSceneType(sceneType);
        Stage.UpdateSceneState();
        await Frames.Next();
        Stage.WarmUpCharacter();
    }

    /// <param name="callback">Called at the motion's end; never when there is no such motion.</param>
    public async Task PlayTalkAnimation(string? motion, Action? callback)
    {
        if (await Stage.LoadTalkAnimation(motion)) Stage.PlayTalkAnimation(motion, callback, pauseAfterPlay: false);
    }

    /// <summary>Where to go when the next page could not be opened: home, or the title while there is no companion yet.</summary>
    protected async Task OnNavigationFailed(bool forceTitle)
    {
        if (!forceTitle && GameData.Instance.LoadCharacter()
            && await Navigator.NavigateAsync(PresenterLocator.OfType<HomePresenter>(), clearHistory: true)) return;
        await Application.Instance.SwitchPresenterAsync(PresenterLocator.OfType<TitlePresenter>(), RootTransitionType.Default, clearHistory: false);
    }
}

public class TrainingRootNavigatedView : NavigatedView
{
    /// <summary>Gives the page the instructor's colour.</summary>
    public void SetInstructor(Character character) => Object.PaintFor(character.Id);
}
