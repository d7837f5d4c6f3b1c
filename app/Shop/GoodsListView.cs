using DALU2;
using DaluFramework;
using Engine;
using R3;

namespace Vemlo;

/// <summary>Goods as cards in a list that scrolls: few objects, however many goods there are.</summary>
public abstract class GoodsListView<TRow, TItem> : View where TRow : class where TItem : GoodsItemView
{
    [Authored] RowList _listRoot = null!;
    readonly Dictionary<TItem, TRow> shown = [];
    readonly Subject<TRow> exchangeSubject = new(), favoriteSubject = new();
    IReadOnlyList<TRow> rows = [];

    protected IAssetMap AssetMap { get; private set; } = null!;

    public Observable<TRow> ExchangeEvent => exchangeSubject;

    public Observable<TRow> FavoriteEvent => favoriteSubject;

    public void Initialize(IReadOnlyList<TRow> rows, IAssetMap assetMap)
    {
        (this.rows, AssetMap) = (rows, assetMap);
        _listRoot.Show(rows.Count, ShowCard);
    }

    /// <summary>The player's record has changed. The list stays where he has scrolled it to.</summary>
    public void UpdateList() => _listRoot.Refill();

    void ShowCard(SceneObject card, int index)
    {
        var item = card.Get<TItem>()!;
        if (!shown.ContainsKey(item))
        {
            Relay(item, item.ExchangeEvent, exchangeSubject);
            Relay(item, item.FavoriteEvent, favoriteSubject);
            OnItemMade(item);
        }
        shown[item] = rows[index];
        Fill(item, rows[index]);
    }

    /// <summary>Taps on a card are about what it shows at that moment.</summary>
    protected void Relay(TItem item, Observable<Unit> taps, Subject<TRow> subject) => taps.Subscribe(_ => subject.OnNext(shown[item]));

    protected abstract void OnItemMade(TItem item);

    protected abstract void Fill(TItem item, TRow row);
}

public sealed class ShopMusicListView : GoodsListView<Music, MusicListItemView>
{
    readonly Subject<Music> playMusicSubject = new();

    public Observable<Music> PlayMusicEvent => playMusicSubject;

    protected override void OnItemMade(MusicListItemView item) => Relay(item, item.PlayMusicEvent, playMusicSubject);

    protected override void Fill(MusicListItemView item, Music row) =>
        item.SetForShop(row, Goods.Of(row).IsUnlocked, false, GameData.Instance.FavoritedMusicIds.Contains(row.Id), AssetMap);
}

public sealed class ShopCharacterListView : GoodsListView<Character, CharacterListItemView>
{
    readonly Subject<Character> clickItemSubject = new();

    public Observable<Character> ClickItemEvent => clickItemSubject;

    protected override void OnItemMade(CharacterListItemView item) => Relay(item, item.ClickEvent, clickItemSubject);

    protected override void Fill(CharacterListItemView item, Character row) =>
        item.SetForShop(row, Goods.Of(row).IsUnlocked, false, GameData.Instance.FavoritedCharacterIds.Contains(row.Id), AssetMap);
}
