/*
 * Connects the award page with the player's data and plays the sounds for its taps. The base class
 * calls FillAsync first and Initialize after it, so events are subscribed once the list exists. A
 * tapped row carries its award and state, which go straight to the detail dialog.
 */
namespace Vemlo;

/// <summary>All awards in three tabs: those that the player has, and those that he can still earn.</summary>
public sealed class RecordAwardListPresenter : RecordNavigatedPresenter<RecordAwardListView>
{
    protected override Task FillAsync()
    {
        // Sorted here once; the view deals the awards out to the tabs in this order.
        Award[] awards = [.. MasterManager.Instance.Database.AwardTable.All.OrderBy(award => award.OrderNum)];
        return View.Initialize(awards, GameData.Instance.AwardModel.AcquiredAwardTimes.Keys);
    }

    protected override void Initialize()
    {
        base.Initialize();
        SubscribeEventToTask(View.SwitchTabEvent, OnSwitchTab);
        SubscribeEventToTask(View.HideAcquiredEvent, _ => OnToggleHideAcquired());
        SubscribeEventToTask(View.AwardEvent, OnAward);
    }

    void OnSwitchTab(int index)
    {
        CommonSeManager.Instance.PlayOk3Effect();
        View.SwitchTab(index);
    }

    void OnToggleHideAcquired()
    {
        CommonSeManager.Instance.PlayOk3Effect();
        View.ToggleUnAcquired();
    }

    static Task OnAward(AwardListItemView item)
    {
        CommonSeManager.Instance.PlayOpenEffect();
        return AwardListItemDialogPresenter.ShowAwardDialog(item.Award, item.IsAcquired);
    }
}
