namespace Vemlo;

/// <summary>Asks in the middle of a talk. Only an answer leads on.</summary>
public sealed class TalkSelectionDialogPresenter : DialogPresenter<TalkSelectionDialogView>
{
    /// <summary>The text that was chosen.</summary>
    public string? Selection { get; private set; }

    public static async Task<TalkSelectionDialogPresenter> LoadAsync(IReadOnlyList<string> options)
    {
        var dialog = new TalkSelectionDialogPresenter();
        await dialog.LoadViewAsync();
        dialog.View.SetSelection(options);
        dialog.SubscribeEventToTask(dialog.View.SelectEvent, dialog.OnSelect);
        return dialog;
    }

    void OnSelect(string selection)
    {
        CommonSeManager.Instance.PlayOk2Effect();
        Selection = selection;
        Close();
    }

    public override void OnBackKey() { }
}

[TemplatePath("UI/Templates/Story/TalkSelectionDialogView")]
public sealed class TalkSelectionDialogView : AnimatedDialogView
{
    [Authored] SceneObject _selectionRoot = null!;
    [Authored] TalkSelectionDialogItemView _itemViewTemplate = null!;
    readonly Subject<string> selectSubject = new();

    public Observable<string> SelectEvent => selectSubject;

    public void SetSelection(IReadOnlyList<string> options)
    {
        foreach (string option in options)
        {
            var item = _itemViewTemplate.Object.Copy(_selectionRoot.Transform).Get<TalkSelectionDialogItemView>()!;
            item.SetText(option);
            item.ClickEvent.Subscribe(_ => selectSubject.OnNext(option));
            item.Object.Active = true;
        }
    }
}

public sealed class TalkSelectionDialogItemView : View
{
    [Authored] Text _text = null!;
    [Authored] ButtonView _decideButton = null!;

    public Observable<Unit> ClickEvent => _decideButton.OnClickObservable;

    public void SetText(string text) => _text.Value = text;
}
