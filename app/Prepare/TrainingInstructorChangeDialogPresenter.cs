namespace Vemlo;

/// <summary>Lets the player choose an instructor.</summary>
public sealed class TrainingInstructorChangeDialogPresenter : GoodsChangeDialogPresenter<TrainingInstructorChangeDialogView, Character>
{
    /// <summary>The one that the dialog was opened with, unless the player has decided on another one.</summary>
    public long SelectedCharacterId => SelectedId;

    public static async Task<TrainingInstructorChangeDialogPresenter> LoadAsync(long selectedCharacterId)
    {
        var dialog = new TrainingInstructorChangeDialogPresenter();
        await dialog.LoadAsync(
            [.. MasterManager.Instance.Database.CharacterTable.All.OrderBy(row => row.OrderNum).ThenBy(row => row.Id)], selectedCharacterId);
        return dialog;
    }

    protected override Goods GoodsOf(Character row) => Goods.Of(row);
}

[TemplatePath("UI/Templates/Training/TrainingInstructorChangeDialogView")]
public sealed class TrainingInstructorChangeDialogView : GoodsChangeDialogView<Character>;
