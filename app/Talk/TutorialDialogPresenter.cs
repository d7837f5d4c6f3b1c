namespace Vemlo;

public enum TutorialDialogMode { EnterName = 0, TrainingChart = 1 }

/// <summary>The two sheets of the opening talk: the player's name, and the chart that came out of the answers.</summary>
public sealed class TutorialDialogPresenter : DialogPresenter<TutorialDialogView>
{
    TutorialDialogMode mode;

    /// <summary>Without spaces around it, so that a name of nothing but spaces is none.</summary>
    public string UserName { get; private set; } = "";

    public static async Task<TutorialDialogPresenter> LoadAsync(TutorialDialogMode mode)
    {
        var dialog = new TutorialDialogPresenter { mode = mode };
        await dialog.LoadViewAsync();
        if (mode == TutorialDialogMode.EnterName) dialog.View.ChangeEnterNameMode();
        else dialog.View.ChangeTrainingChartMode(GameData.Instance);
        dialog.SubscribeEventToTask(dialog.View.NameChangedEvent, dialog.OnNameChanged);
        dialog.SubscribeEventToTask(dialog.View.OkEvent, _ => dialog.OnOk());
        return dialog;
    }

    void OnNameChanged(string name)
    {
        name = name.Trim();
        if ((name == "") != (UserName == "")) View.ShowFooterAsync(name != "").Forget();
        UserName = name;
    }

    void OnOk()
    {
        // The button can still be hit while it leaves.
        if (mode == TutorialDialogMode.EnterName && UserName == "") return;
        CommonSeManager.Instance.PlayOk1Effect();
        Close();
    }

    /// <summary>Only the button leads on.</summary>
    public override void OnBackKey() { }
}
