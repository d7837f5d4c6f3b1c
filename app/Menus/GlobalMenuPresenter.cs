/*
 * Runs the menu dialog and turns its buttons into further dialogs, a closing or a wish to switch
 * to the title. LoadAsync waits for the view and only then subscribes, as the events come from the
 * view's buttons. The opener reads the outcome from SwitchingPresenterLocator, which stays null
 * unless the title button was pressed.
 */
namespace Vemlo;

/// <summary>The menu of every screen. Where it leads to the title, the screen that opened it does the switch.</summary>
public sealed class GlobalMenuPresenter : AudibleDialogPresenter<GlobalMenuView>
{
    readonly Subject<Unit> changeSettingSubject = new();

    /// <summary>The settings dialog was open and may have changed something. Ends when the player closes the menu.</summary>
    public Observable<Unit> ChangeSettingEvent => changeSettingSubject;

    /// <summary>Where to go after the menu has closed.</summary>
    public PresenterLocator? SwitchingPresenterLocator { get; private set; }

    public static async Task<GlobalMenuPresenter> LoadAsync()
    {
        var menu = new GlobalMenuPresenter();
        await menu.LoadViewAsync();
        menu.SubscribeEventToTask(menu.View.CloseEvent, _ => menu.OnClose());
        menu.SubscribeEventToTask(menu.View.SettingEvent, _ => menu.OnSetting());
        menu.SubscribeEventToTask(menu.View.TrainingChartEvent, _ => Open(TrainingMenuDialogPresenter.LoadAsync(GameData.Instance)));
        menu.SubscribeEventToTask(menu.View.RightsEvent, _ => Open(CopyrightDialogPresenter.LoadAsync()));
        menu.SubscribeEventToTask(menu.View.TitleEvent, _ => menu.OnTitle());
        return menu;
    }

    protected override async Task OnClose()
    {
        await base.OnClose();
        changeSettingSubject.OnCompleted();
    }

    /// <summary>
    /// Waits until the settings dialog has been shown and disposed, then reports, whether the
    /// player decided or cancelled there.
    /// </summary>
    async Task OnSetting()
    {
        CommonSeManager.Instance.PlayOpenEffect();
        await ShowAndDisposeAsync(SystemDialogPresenter.LoadAsync(GameData.Instance, 0, trainingOnly: false, isStretch: false));
        changeSettingSubject.OnNext(Unit.Default);
    }

    /// <summary>
    /// The caller evaluates the argument first, so the dialog is already loading when the sound is
    /// played.
    /// </summary>
    static Task Open<T>(Task<T> dialog) where T : DialogPresenter
    {
        CommonSeManager.Instance.PlayOpenEffect();
        return ShowAndDisposeAsync(dialog);
    }

    /// <summary>
    /// The target is stored before Close, so that it is there for an opener that goes on once the
    /// menu is closed.
    /// </summary>
    void OnTitle()
    {
        CommonSeManager.Instance.PlayOk1Effect();
        SwitchingPresenterLocator = PresenterLocator.OfType<TitlePresenter>();
        Close();
    }
}

[TemplatePath("UI/Templates/Global/GlobalMenuView")]
public sealed class GlobalMenuView : AnimatedDialogView
{
    [Authored] ButtonView _settingButton = null!;
    [Authored] ButtonView _trainingChartButton = null!;
    [Authored] ButtonView _rightsButton = null!;
    [Authored] ButtonView _titleButton = null!;
    [Authored] ButtonView _closeButton = null!;
    [Authored] PointerTrigger _closeTrigger = null!;

    /// <summary>
    /// The trigger answers to the press itself, the button to a click.
    /// </summary>
    public Observable<Unit> CloseEvent => _closeButton.OnClickObservable.Merge(_closeTrigger.PointerDownEvent);
    public Observable<Unit> SettingEvent => _settingButton.OnClickObservable;
    public Observable<Unit> TrainingChartEvent => _trainingChartButton.OnClickObservable;
    public Observable<Unit> RightsEvent => _rightsButton.OnClickObservable;
    /// <summary>
    /// Passes the first click and drops others for a second: clicks at 0, 0.4 and 1.2 seconds give
    /// events at 0 and 1.2.
    /// </summary>
    public Observable<Unit> TitleEvent => _titleButton.OnClickObservable.ThrottleFirst(TimeSpan.FromSeconds(1));

    protected override string AppearState => "MenuView_open";

    protected override string DisappearState => "MenuView_close";
}
