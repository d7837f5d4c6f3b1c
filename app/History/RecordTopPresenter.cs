/*
 * Opens the three record pages from one menu page. The view exposes each button's clicks as an
 * event, Initialize ties each event to a page type, and Open plays the sound and navigates there
 * through the page's locator.
 */
namespace Vemlo;

/// <summary>The way to the stamp cards, the awards and the statistics.</summary>
public sealed class RecordTopPresenter : RecordNavigatedPresenter<RecordTopView>
{
    protected override void Initialize()
    {
        base.Initialize();
        SubscribeEventToTask(View.StampCardEvent, _ => Open<RecordStampCardPresenter>());
        SubscribeEventToTask(View.AwardBadgeEvent, _ => Open<RecordAwardListPresenter>());
        SubscribeEventToTask(View.StatusListEvent, _ => Open<RecordStatusPresenter>());
    }

    /// <summary>
    /// The constraint limits TPage to pages that this navigator's kind of presenter can show. The
    /// history is kept, so that the way back leads here again.
    /// </summary>
    Task Open<TPage>() where TPage : CommonNavigatedPresenter
    {
        CommonSeManager.Instance.PlayOk1Effect();
        return Navigator.NavigateAsync(PresenterLocator.OfType<TPage>(), clearHistory: false);
    }
}

[TemplatePath("UI/Templates/Record/RecordTopView"), CommonNavigatedPresenter(typeof(RecordTopPresenter))]
public sealed class RecordTopView : RecordNavigatedView
{
    [Authored] ButtonView _stampCardButton = null!;
    [Authored] ButtonView _awardBadgeButton = null!;
    [Authored] ButtonView _statusListButton = null!;

    public Observable<Unit> StampCardEvent => _stampCardButton.OnClickObservable;
    public Observable<Unit> AwardBadgeEvent => _awardBadgeButton.OnClickObservable;
    public Observable<Unit> StatusListEvent => _statusListButton.OnClickObservable;
}
