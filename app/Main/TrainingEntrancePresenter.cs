using DALU2;
using DaluFramework;

namespace Vemlo;

/// <summary>A page before a program, from which the player can still go home and where he decides whether to put the mouse away.</summary>
public abstract class TrainingEntrancePresenter : TrainingRootNavigatedPresenter
{
    protected static void OnHandsFreeMode(bool isOn)
    {
        CommonSeManager.Instance.PlayOk3Effect();
        GameData.Instance.IsHandsFreeMode = isOn;
        GameData.Instance.Save();
    }

    protected Task OnHome()
    {
        CommonSeManager.Instance.PlayOk1Effect();
        return LeaveForHome();
    }

    public override Task OnBack()
    {
        CommonSeManager.Instance.PlayBackEffect();
        return LeaveForHome();
    }

    Task LeaveForHome() => Navigator.NavigateAsync(PresenterLocator.OfType<HomePresenter>(), true);
}
