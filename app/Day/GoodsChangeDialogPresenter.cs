/*
 * Runs a dialog that offers rows of goods. LoadAsync preloads the pictures, builds the view and
 * only then ties the view's events to the handlers. A tapped row is held in highlighted and
 * reaches SelectedId only through OnDecide, so after OnClose the answer is still the id that
 * LoadAsync was given. Deriving classes supply GoodsOf and Favorite and start everything by
 * calling LoadAsync.
 */
using DALU2;
using DaluFramework;
using Engine;

namespace Vemlo;

/// <summary>
/// Lets the player choose one of many, mark what he likes, and get what he doesn't have yet. Only the decision changes the answer; favourites and
/// exchanges stay in any case.
/// </summary>
public abstract class GoodsChangeDialogPresenter<TView, TRow> : DialogPresenter<TView> where TView : GoodsChangeDialogView<TRow> where TRow : class
{
    readonly AssetMap pictures = new(beginLoadRequestsImmediately: true);
    long highlighted;

    /// <summary>The answer.</summary>
    protected long SelectedId { get; private set; }

    protected static GameData Data => GameData.Instance;

    protected abstract Goods GoodsOf(TRow row);

    protected abstract void Favorite(long id);

    protected async Task LoadAsync(IReadOnlyList<TRow> rows, long selectedId)
    {
        // Registered before anything is requested, so that Disposables has it even if the loading
        // below throws.
        Disposables.Add(pictures);
        foreach (var row in rows) pictures.RequireAsset<Sprite>(GoodsOf(row).Picture);
        await ExecuteSingleLoadingTask(true, pictures.LoadAllRequestsAsync);
        await LoadViewAsync();
        // Both start equal, so deciding without a tap answers with the given id. ShowItems reads
        // highlighted and has to come after this.
        SelectedId = highlighted = selectedId;
        View.Initialize(rows);
        ShowItems();
        View.Reveal(rows.FirstOrDefault(row => GoodsOf(row).Id == selectedId));
        SubscribeEventToTask(View.SelectItemEvent, OnSelected);
        SubscribeEventToTask(View.ExchangeEvent, OnExchange);
        SubscribeEventToTask(View.FavoriteEvent, OnFavorite);
        SubscribeEventToTask(View.DecideEvent, _ => OnDecide());
        SubscribeEventToTask(View.CancelEvent, _ => OnClose());
    }

    void ShowItems() => View.Show(highlighted, Data.MuscleCoin, pictures);

    void OnSelected(TRow row)
    {
        CommonSeManager.Instance.PlayOk3Effect();
        highlighted = GoodsOf(row).Id;
        ShowItems();
    }

    void OnFavorite(TRow row)
    {
        CommonSeManager.Instance.PlayOk3Effect();
        Favorite(GoodsOf(row).Id);
        Data.Save();
        ShowItems();
    }

    Task OnExchange(TRow row)
    {
        var goods = GoodsOf(row);
        StopPreview();
        return ShopExchange.RunAsync(goods, pictures, () =>
        {
            // What was exchanged becomes the highlighted row, but it still takes OnDecide to make
            // it the answer.
            highlighted = goods.Id;
            ShowItems();
        });
    }

    void OnDecide()
    {
        CommonSeManager.Instance.PlayOk2Effect();
        StopPreview();
        SelectedId = highlighted;
        Close();
    }

    protected override Task OnClose()
    {
        CommonSeManager.Instance.PlayBackEffect();
        StopPreview();
        return base.OnClose();
    }

    /// <summary>
    /// Runs before an exchange, a decision and a close. Here there is nothing to stop; a dialog
    /// that plays samples overrides it.
    /// </summary>
    protected virtual void StopPreview() { }
}
