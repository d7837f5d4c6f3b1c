/*
 * Lets the player edit the goal text in a dialog and hands the result over in GoalText, without
 * saving it. LoadAsync loads the view, fills the field and then subscribes; each change of the
 * field goes through the view's subject into GoalText. Cancel turns it into null, while OK leaves
 * the last text standing.
 */
namespace Vemlo;

/// <summary>Edits the player's goal; the caller keeps it.</summary>
public sealed class GoalSettingDialogPresenter : DialogPresenter<GoalSettingDialogView>
{
    /// <summary>As it was typed; null after a cancel.</summary>
    public string? GoalText { get; private set; }

    public static async Task<GoalSettingDialogPresenter> LoadAsync(string goalText)
    {
        // Starts with the old goal, so that OK without any typing returns it unchanged.
        var dialog = new GoalSettingDialogPresenter { GoalText = goalText };
        await dialog.LoadViewAsync();
        dialog.View.Initialize(goalText);
        dialog.SubscribeEventToTask(dialog.View.NameChangedEvent, text => dialog.GoalText = text);
        dialog.SubscribeEventToTask(dialog.View.CancelEvent, _ => dialog.OnClose());
        dialog.SubscribeEventToTask(dialog.View.OkEvent, _ => dialog.OnOk());
        return dialog;
    }

    protected override Task OnClose()
    {
        CommonSeManager.Instance.PlayBackEffect();
        // Set before the base closes the dialog, because the home page reads GoalText when the
        // close event comes.
        GoalText = null;
        return base.OnClose();
    }

    void OnOk()
    {
        CommonSeManager.Instance.PlayOk2Effect();
        // Calls Close and not OnClose, which would throw the typed text away.
        Close();
    }
}

[TemplatePath("UI/Templates/Home/GoalSettingDialogView")]
public sealed class GoalSettingDialogView : DialogView
{
    const int Limit = 30;
    [Authored] TextField _nameInputField = null!;
    [Authored] ButtonView _cancelButton = null!;
    [Authored] ButtonView _okButton = null!;
    readonly Subject<string> nameInputFieldSubject = new();

    public Observable<string> NameChangedEvent => nameInputFieldSubject;
    public Observable<Unit> CancelEvent => _cancelButton.OnClickObservable;
    public Observable<Unit> OkEvent => _okButton.OnClickObservable;

    public void Initialize(string goalText)
    {
        _nameInputField.Limit = Limit;
        _nameInputField.SetSilently(goalText);
        // Attached after the field is filled, and passes on what KeepPlain returns rather than the
        // raw text.
        _nameInputField.Changed += text => nameInputFieldSubject.OnNext(_nameInputField.KeepPlain(text));
    }
}
