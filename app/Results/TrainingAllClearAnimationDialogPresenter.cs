namespace Vemlo;

/// <summary>Celebrates the end of the day's last program.</summary>
public sealed class TrainingAllClearAnimationDialogPresenter : CelebrationDialogPresenter<TrainingAllClearAnimationDialogView>
{
    public static async Task<TrainingAllClearAnimationDialogPresenter> LoadAsync()
    {
        var dialog = new TrainingAllClearAnimationDialogPresenter();
        await dialog.LoadViewAsync();
        dialog.View.Initialize();
        return dialog;
    }

    protected override void OnDidAppear()
    {
        SubscribeEventToTask(View.CloseEvent, _ => OnClose());
        CloseWhenHandsFree().Forget();
    }
}

[TemplatePath("UI/Templates/TrainingAllClearAnimationDialogView")]
public sealed class TrainingAllClearAnimationDialogView : AnimatedDialogView
{
    [Authored] ButtonView _closeTrigger = null!;
    [Authored] StringEventNotifier _stringEventNotifier = null!;

    protected override string AppearState => "TrainingAllClearAnimation_appear";

    protected override string DisappearState => "TrainingAllClearAnimation_close";

    public Observable<Unit> CloseEvent => _closeTrigger.OnPointerDownObservable.ThrottleFirst(TimeSpan.FromSeconds(1));

    public new void Initialize()
    {
        base.Initialize();
        _stringEventNotifier.Initialize(_ => OneshotSeManager.Instance.PlayShine2SE().Forget());
    }
}
