/*
 * Pages through the player's stamp cards, starting with the last in the list. Pictures are loaded
 * once before the first card is shown, and later cards take theirs from the same map. The
 * presenter owns the current index, and the view shows what it is told.
 */
namespace Vemlo;

/// <summary>The album: all stamp cards one by one, the newest first.</summary>
public sealed class RecordStampCardPresenter : RecordNavigatedPresenter<RecordStampCardView>
{
    readonly AssetMap assetMap = new(beginLoadRequestsImmediately: true);
    /// <summary>The card that is shown, counted from 1 for the oldest.</summary>
    int currentIndex;

    static List<StampCardData> Cards => GameData.Instance.StampCardDatas;

    protected override async Task FillAsync()
    {
        Disposables.Add(assetMap);
        RecordStampCardView.RequireAssets(assetMap);
        await assetMap.LoadAllRequestsAsync();
        currentIndex = Cards.Count;
        // Needs at least one card: on an empty list the index from the end throws.
        await View.Initialize(currentIndex, Cards[^1], assetMap);
    }

    protected override void Initialize()
    {
        base.Initialize();
        SubscribeEventToTask(View.LeftEvent, _ => GoTo(currentIndex - 1, isLeft: true));
        SubscribeEventToTask(View.RightEvent, _ => GoTo(currentIndex + 1, isLeft: false));
        SubscribeEventToTask(View.FlipEvent, _ => OnFlipButton());
    }

    void GoTo(int index, bool isLeft)
    {
        // Steps past either end do nothing. Numbers count from 1 and the list from 0, so card 3 is
        // Cards[2].
        if (index < 1 || index > Cards.Count) return;
        OneshotSeManager.Instance.PlayZurvStartSE().Forget();
        currentIndex = index;
        // The next tap counts at once.
        View.UpdateStampCardWithAnim(index, Cards[index - 1], assetMap, isLeft).Forget();
    }

    void OnFlipButton()
    {
        OneshotSeManager.Instance.PlayZurvStartSE().Forget();
        View.FlipOverCard();
    }
}
