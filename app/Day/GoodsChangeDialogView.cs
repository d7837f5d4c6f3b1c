/*
 * Shows a grid with one copy of _itemTemplate for each row and passes the items' events on through
 * three subjects that carry the row. Initialize makes the copies and fills items; Show and Reveal
 * work on that list, so it has to come first. Deriving classes paint an item in Fill and can add
 * to a new one in OnItemMade.
 */
using System.Globalization;
using DALU2;
using DaluFramework;
using Engine;
using R3;

namespace Vemlo;

public abstract class GoodsChangeDialogView<TRow> : DialogView where TRow : class
{
    [Authored] ButtonView _cancelButton = null!;
    [Authored] ButtonView _decideButton = null!;
    [Authored] Text _muscleCoinText = null!;
    [Authored] ScrollArea _list = null!;
    [Authored] GridLayout _listRoot = null!;
    [Authored] GoodsItemView _itemTemplate = null!;
    readonly Subject<TRow> selectSubject = new(), exchangeSubject = new(), favoriteSubject = new();
    readonly List<(TRow Row, GoodsItemView Item)> items = [];

    public Observable<TRow> SelectItemEvent => selectSubject;

    public Observable<TRow> ExchangeEvent => exchangeSubject;

    public Observable<TRow> FavoriteEvent => favoriteSubject;

    public Observable<Unit> CancelEvent => _cancelButton.OnClickObservable;

    public Observable<Unit> DecideEvent => _decideButton.OnClickObservable;

    /// <param name="rows">In the order in which they are offered.</param>
    public void Initialize(IReadOnlyList<TRow> rows)
    {
        Initialize();
        // The template itself stays hidden; each copy is switched on by itself below.
        _itemTemplate.Object.Active = false;
        foreach (var row in rows)
        {
            var item = _itemTemplate.Object.Copy(_listRoot.Rectangle).Get<GoodsItemView>()!;
            item.Object.Active = true;
            item.SelectEvent.Subscribe(_ => selectSubject.OnNext(row));
            item.ExchangeEvent.Subscribe(_ => exchangeSubject.OnNext(row));
            item.FavoriteEvent.Subscribe(_ => favoriteSubject.OnNext(row));
            // Called once for each item, before the first Fill reaches it.
            OnItemMade(row, item);
            items.Add((row, item));
        }
    }

    public void Show(long selectedId, int muscleCoin, IAssetMap pictures)
    {
        // Thousands are grouped the same way in every locale: 12345 becomes "12,345", and 0 stays
        // "0".
        _muscleCoinText.Value = muscleCoin.ToString("#,0", CultureInfo.InvariantCulture);
        foreach (var (row, item) in items) Fill(item, row, selectedId, pictures);
    }

    /// <summary>Scrolls to a row, if there is such a one.</summary>
    public void Reveal(TRow? row)
    {
        // Laid out first, because scrolling goes by the places of items that may only just have
        // been added.
        _listRoot.Rebuild();
        // Rows are compared by reference. Without a match the default tuple has a null Item, the
        // pattern fails and the list stays where it is.
        if (items.FirstOrDefault(item => item.Row == row).Item is { } found) _list.Reveal((RectTransform)found.Transform);
    }

    protected virtual void OnItemMade(TRow row, GoodsItemView item) { }

    protected abstract void Fill(GoodsItemView item, TRow row, long selectedId, IAssetMap pictures);
}
