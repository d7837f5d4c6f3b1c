namespace Vemlo;

/// <summary>Goods as cards in a list that scrolls, to get them or to choose among them: few objects, however many goods there are.</summary>
public abstract class GoodsListView<TRow> : View where TRow : class
{
    [Authored] RowList _listRoot = null!;
    readonly Dictionary<GoodsItemView<TRow>, TRow> shown = [];
    readonly Subject<TRow> selectSubject = new(), exchangeSubject = new(), favoriteSubject = new();
    IReadOnlyList<TRow> rows = [];
    IAssetMap assetMap = null!;
    /// <summary>The chosen one; null where there is nothing to choose.</summary>
    long? selectedId;

    public Observable<TRow> SelectEvent => selectSubject;

    public Observable<TRow> ExchangeEvent => exchangeSubject;

    public Observable<TRow> FavoriteEvent => favoriteSubject;

    /// <param name="rows">In the order in which they are shown.</param>
    /// <param name="assetMap">Holds their pictures.</param>
    /// <returns>Ends when all pictures are ready to be seen.</returns>
    public Task Initialize(IReadOnlyList<TRow> rows, IAssetMap assetMap, long? selectedId = null)
    {
        (this.rows, this.assetMap, this.selectedId) = (rows, assetMap, selectedId);
        _listRoot.Show(rows.Count, ShowCard);
        if (selectedId != null) _listRoot.Reveal(rows.TakeWhile(row => GoodsOf(row).Id != selectedId).Count());
        return shown.Keys.FirstOrDefault()?.PrepareAsync(rows.Select(row => assetMap.GetAsset<Sprite>(GoodsOf(row).Picture))) ?? Task.CompletedTask;
    }

    /// <summary>The choice or the player's record has changed. The list stays where he has scrolled it to.</summary>
    public void UpdateList(long? selectedId = null)
    {
        this.selectedId = selectedId;
        _listRoot.Refill();
    }

    void ShowCard(SceneObject card, int index)
    {
        var item = card.Get<GoodsItemView<TRow>>()!;
        if (!shown.ContainsKey(item)) OnItemMade(item);
        var row = shown[item] = rows[index];
        var goods = GoodsOf(row);
        if (selectedId == null) item.SetForShop(row, goods.IsUnlocked, selected: false, goods.IsFavorited, assetMap);
        else item.SetForTrainingPrepare(row, goods.IsUnlocked, goods.Id == selectedId, goods.IsFavorited, assetMap);
    }

    protected virtual void OnItemMade(GoodsItemView<TRow> item)
    {
        Relay(item, item.SelectEvent, selectSubject);
        Relay(item, item.ExchangeEvent, exchangeSubject);
        Relay(item, item.FavoriteEvent, favoriteSubject);
    }

    /// <summary>Taps on a card are about what it shows at that moment.</summary>
    protected void Relay(GoodsItemView<TRow> item, Observable<Unit> taps, Subject<TRow> subject) => taps.Subscribe(_ => subject.OnNext(shown[item]));

    protected abstract Goods GoodsOf(TRow row);
}

public sealed class ShopMusicListView : GoodsListView<Music>
{
    readonly Subject<Music> playMusicSubject = new();

    public Observable<Music> PlayMusicEvent => playMusicSubject;

    protected override Goods GoodsOf(Music row) => Goods.Of(row);

    protected override void OnItemMade(GoodsItemView<Music> item)
    {
        base.OnItemMade(item);
        Relay(item, ((MusicListItemView)item).PlayMusicEvent, playMusicSubject);
    }
}

public sealed class ShopCharacterListView : GoodsListView<Character>
{
    readonly Subject<Character> clickItemSubject = new();

    public Observable<Character> ClickItemEvent => clickItemSubject;

    protected override Goods GoodsOf(Character row) => Goods.Of(row);

    protected override void OnItemMade(GoodsItemView<Character> item)
    {
        base.OnItemMade(item);
        Relay(item, ((CharacterListItemView)item).ClickEvent, clickItemSubject);
    }
}
