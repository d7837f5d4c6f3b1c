/*
 * Shows one stamp card with its trainer's character, its place among all cards, and buttons to
 * change or turn it. A change plays a leaving animation, fills in the new card and plays an
 * arriving one, and it may be overtaken by the next change at any point. The cardChange field
 * names the latest change, and flip holds the latest turn. Initialize must run before the other
 * updates, as it prepares the stamp sheet.
 */
namespace Vemlo;

[TemplatePath("UI/Templates/Record/RecordStampCardView"), CommonNavigatedPresenter(typeof(RecordStampCardPresenter))]
public sealed class RecordStampCardView : RecordNavigatedView
{
    const float FlipSeconds = .4f;

    [Authored] StampSheetView _stampSheetView = null!;
    [Authored] Text _characterNameText = null!;
    [Authored] Image _characterIcon = null!;
    [Authored] Text _cardNumText = null!;
    [Authored] ButtonView _leftButton = null!;
    [Authored] ButtonView _rightButton = null!;
    [Authored] ButtonView _flipButton = null!;
    /// <summary>Carries the card away and brings the next one.</summary>
    [Authored] Animator _animator = null!;
    CancellationTokenSource? cardChange;
    Tween? flip;

    static class AnimationName
    {
        public const string LeftDisappear = "RecordStampCardView_card_change_left_disappear", LeftAppear = "RecordStampCardView_card_change_left_appear",
            RightDisappear = "RecordStampCardView_card_change_right_disappear", RightAppear = "RecordStampCardView_card_change_right_appear";
    }

    public Observable<Unit> LeftEvent => _leftButton.OnClickObservable;
    public Observable<Unit> RightEvent => _rightButton.OnClickObservable;
    public Observable<Unit> FlipEvent => _flipButton.OnClickObservable;

    public static void RequireAssets(IAssetRequestHandler handler)
    {
        // Asks for the icon of each trainer's character up front, since UpdateStampCard later
        // takes it from the map without waiting.
        foreach (var trainer in MasterManager.Instance.Database.TrainerTable.All) handler.RequireAsset<Sprite>(CharacterPath.SdSquare1(trainer.CharacterId));
    }

    /// <param name="cardCount">Which card it is, counted from 1.</param>
    public Task Initialize(int cardCount, StampCardData stampCardData, IAssetMap assetMap)
    {
        _stampSheetView.Initialize();
        return UpdateStampCard(cardCount, stampCardData, assetMap);
    }

    public async Task UpdateStampCard(int cardCount, StampCardData stampCardData, IAssetMap assetMap)
    {
        var database = MasterManager.Instance.Database;
        long character = database.TrainerTable.FindById(stampCardData.TrainerId).CharacterId;
        // A turn still running is brought to its end first, so that the new card isn't filled in
        // while the sheet is squeezed narrow.
        flip?.Kill(complete: true);
        await _stampSheetView.UpdateStampCard(cardCount, stampCardData);
        Object.PaintFor(character);
        _characterNameText.Value = database.CharacterTable.FindById((int)character).Name ?? "";
        _characterIcon.Sprite = assetMap.GetAsset<Sprite>(CharacterPath.SdSquare1(character));
        ShowPlace(cardCount);
    }

    /// <summary>Where the card lies among all of them.</summary>
    void ShowPlace(int cardCount)
    {
        int all = GameData.Instance.StampCardDatas.Count;
        _cardNumText.Value = NumberFormatter.Fraction(cardCount, all);
        // At the ends the arrow that leads nowhere disappears; a single card has neither.
        _leftButton.Object.Active = cardCount != 1;
        _rightButton.Object.Active = cardCount != all;
    }

    /// <summary>Shows another card by moving it in from one side. A card that is still on its way makes room at once.</summary>
    public async Task UpdateStampCardWithAnim(int cardCount, StampCardData stampCardData, IAssetMap assetMap, bool isLeft)
    {
        // Wakes the earlier call out of its animation. That call still fills in its own card, but
        // then finds that it is no longer the latest and skips the arrival.
        cardChange?.Cancel();
        var change = cardChange = new();
        // The number and arrows change before the card leaves, so they already fit the next tap.
        ShowPlace(cardCount);
        await Play(isLeft ? AnimationName.LeftDisappear : AnimationName.RightDisappear);
        // The page may have been closed during the animation, and then there is nothing left to
        // fill.
        if (!IsAlive) return;
        await UpdateStampCard(cardCount, stampCardData, assetMap);
        if (change == cardChange) await Play(isLeft ? AnimationName.LeftAppear : AnimationName.RightAppear);
        // Cleared only by its owner; an overtaken call would otherwise remove the newer source,
        // and the next change could not cancel it.
        if (change == cardChange) cardChange = null;

        async Task Play(string state)
        {
            try
            {
                await AnimatorExitNotifier.PlayAsync(_animator, state, change.Token);
            }
            catch (OperationCanceledException)
            {
                // The next card has begun to move.
            }
        }
    }

    /// <summary>The sides change when the card is edge-on. A turn that isn't over yet makes room for the next.</summary>
    public void FlipOverCard()
    {
        // Completed and not just stopped, so the next turn starts from a finished one.
        flip?.Kill(complete: true);
        bool isTurned = false;
        flip = Tween.Run(_stampSheetView, FlipSeconds, Ease.InOutSine, share =>
        {
            // The width falls from 1 to 0 and grows again: a share of .25 gives .5, .5 gives 0,
            // and .75 gives .5 once more.
            _stampSheetView.Transform.LocalScale = new(Math.Abs(1 - 2 * share), 1, 1);
            // A step seldom hits .5 exactly, so the first one at or beyond it changes the side.
            // The flag keeps the later steps from turning it back.
            if (isTurned || share < .5f) return;
            isTurned = true;
            _stampSheetView.FlipOver();
        });
    }
}
