namespace Vemlo;

/// <summary>A page before a program, from which the player can still go home, with the switch for hands-free days.</summary>
public abstract class TrainingEntrancePresenter : TrainingRootNavigatedPresenter
{
    /// <summary>Also while the page is busy: the switch has turned already, and the record must not say otherwise.</summary>
    protected void FollowHandsFreeMode(Observable<bool> isOn) => Disposables.Add(isOn.Subscribe(OnHandsFreeMode));

    static void OnHandsFreeMode(bool isOn)
    {
        Log.Info($"Hands Free Mode = {isOn}");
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

    Task LeaveForHome() => Navigator.NavigateAsync(PresenterLocator.OfType<HomePresenter>(), clearHistory: true);
}
