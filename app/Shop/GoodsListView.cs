using DALU2;
using DaluFramework;
using Engine;
using R3;

namespace Vemlo;

/// <summary>Goods as cards in a list that scrolls, to get them or to choose among them: few objects, however many goods there are.</summary>
public abstract class GoodsListView<TRow> : View where TRow : class
{
    [Authored] RowList _listRoot = null!;
    readonly Dictionary<GoodsItemView, TRow> shown = [];
    readonly Subject<TRow> selectSubject = new(), exchangeSubject = new(), favoriteSubject = new();
    IReadOnlyList<TRow> rows = [];

    protected IAssetMap AssetMap { get; private set; } = null!;

    /// <summary>The chosen one; null where there is nothing to choose.</summary>
    protected long? SelectedId { get; private set; }

    public Observable<TRow> SelectEvent => selectSubject;

    public Observable<TRow> ExchangeEvent => exchangeSubject;

    public Observable<TRow> FavoriteEvent => favoriteSubject;

    /// <param name="rows">In the order in which they are shown.</param>
    /// <param name="assetMap">Holds their pictures.</param>
    /// <returns>Ends when all pictures are ready to be seen.</returns>
    public Task Initialize(IReadOnlyList<TRow> rows, IAssetMap assetMap, long? selectedId = null)
    {
        (this.rows, AssetMap, SelectedId) = (rows, assetMap, selectedId);
        _listRoot.Show(rows.Count, ShowCard);
        if (selectedId != null) _listRoot.Reveal(rows.TakeWhile(row => GoodsOf(row).Id != selectedId).Count());
        return shown.Keys.FirstOrDefault()?.PrepareAsync(rows.Select(row => assetMap.GetAsset<Sprite>(GoodsOf(row).Picture))) ?? Task.CompletedTask;
    }

    /// <summary>The choice or the player's record has changed. The list stays where he has scrolled it to.</summary>
    public void UpdateList(long? selectedId = null)
    {
        SelectedId = selectedId;
        _listRoot.Refill();
    }

    void ShowCard(SceneObject card, int index)
    {
        var item = card.Get<GoodsItemView>()!;
        if (!shown.ContainsKey(item)) OnItemMade(item);
        shown[item] = rows[index];
        Fill(item, rows[index]);
    }

    protected virtual void OnItemMade(GoodsItemView item)
    {
        Relay(item, item.SelectEvent, selectSubject);
        Relay(item, item.ExchangeEvent, exchangeSubject);
        Relay(item, item.FavoriteEvent, favoriteSubject);
    }

    /// <summary>Taps on a card are about what it shows at that moment.</summary>
    protected void Relay(GoodsItemView item, Observable<Unit> taps, Subject<TRow> subject) => taps.Subscribe(_ => subject.OnNext(shown[item]));

    protected abstract void Fill(GoodsItemView item, TRow row);

    protected abstract Goods GoodsOf(TRow row);
}

public sealed class ShopMusicListView : GoodsListView<Music>
{
    readonly Subject<Music> playMusicSubject = new();

    public Observable<Music> PlayMusicEvent => playMusicSubject;

    protected override Goods GoodsOf(Music row) => Goods.Of(row);

    protected override void OnItemMade(GoodsItemView item)
    {
        base.OnItemMade(item);
        Relay(item, ((MusicListItemView)item).PlayMusicEvent, playMusicSubject);
    }

    protected override void Fill(GoodsItemView item, Music row)
    {
        var song = (MusicListItemView)item;
        bool unlocked = GoodsOf(row).IsUnlocked, favorited = GameData.Instance.FavoritedMusicIds.Contains(row.Id);
        if (SelectedId == null) song.SetForShop(row, unlocked, false, favorited, AssetMap);
        else song.SetForTrainingPrepare(row, unlocked, row.Id == SelectedId, favorited, AssetMap);
    }
}

public sealed class ShopCharacterListView : GoodsListView<Character>
{
    readonly Subject<Character> clickItemSubject = new();

    public Observable<Character> ClickItemEvent => clickItemSubject;

    protected override Goods GoodsOf(Character row) => Goods.Of(row);

    protected override void OnItemMade(GoodsItemView item)
    {
        base.OnItemMade(item);
        Relay(item, ((CharacterListItemView)item).ClickEvent, clickItemSubject);
    }

    protected override void Fill(GoodsItemView item, Character row)
    {
        var instructor = (CharacterListItemView)item;
        bool unlocked = GoodsOf(row).IsUnlocked, favorited = GameData.Instance.FavoritedCharacterIds.Contains(row.Id);
        if (SelectedId == null) instructor.SetForShop(row, unlocked, false, favorited, AssetMap);
        else instructor.SetForTrainingPrepare(row, unlocked, row.Id == SelectedId, favorited, AssetMap);
    }
}
