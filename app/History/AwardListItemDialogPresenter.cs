/*
 * Shows one award with its name, condition, picture and, if the player has it, the day it was
 * earned. ShowAwardDialog loads the dialog and hands it over to be shown and disposed. A null time
 * is the view's only sign that the award is still locked, and it decides both date and picture.
 */
using System.Globalization;

namespace Vemlo;

/// <summary>Tells how an award is earned, and when the player has earned it.</summary>
public sealed class AwardListItemDialogPresenter : AudibleDialogPresenter<AwardListItemDialogView>
{
    public static Task ShowAwardDialog(Award award, bool isAcquired) => ShowAndDisposeAsync(LoadAsync(award, isAcquired));

    public static async Task<AwardListItemDialogPresenter> LoadAsync(Award award, bool isAcquired)
    {
        var dialog = new AwardListItemDialogPresenter();
        await dialog.LoadViewAsync();
        // The time is looked up only for an earned award; isAcquired must therefore agree with the
        // player's data, or the key is missing.
        dialog.View.Set(award, isAcquired ? GameData.Instance.AwardModel.AcquiredAwardTimes[award.Id] : null);
        dialog.SubscribeEventToTask(dialog.View.CloseEvent, _ => dialog.OnClose());
        return dialog;
    }
}

[TemplatePath("UI/Templates/Record/AwardListItemDialogView")]
public sealed class AwardListItemDialogView : AnimatedDialogView
{
    [Authored] ButtonView _closeButton = null!;
    [Authored] Text _title = null!;
    [Authored] Text _conditionText = null!;
    [Authored] Text _dateText = null!;
    [Authored] Image _image = null!;

    public Observable<Unit> CloseEvent => _closeButton.OnClickObservable;

    /// <param name="acquiredAt">Null while the player doesn't have it.</param>
    public void Set(Award award, DateTime? acquiredAt)
    {
        (_title.Value, _conditionText.Value) = (award.Name ?? "", award.Description ?? "");
        // The invariant culture keeps the slashes and the Gregorian year, whatever the device's
        // region is.
        _dateText.Value = acquiredAt is { } time
            ? string.Create(CultureInfo.InvariantCulture, $"獲得日：{GameDataUtil.NormalizeDateTime(time):yyyy/MM/dd}") : "";
        _image.Sprite = Resources.Load<Sprite>(UIResourcesPath.Award(acquiredAt != null ? award.Id : AwardListItemView.LOCKED_AWARD_ID));
    }
}
