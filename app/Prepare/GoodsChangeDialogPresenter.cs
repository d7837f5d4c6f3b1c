/*
 * Two ids are kept apart here: the highlighted row and the answer a caller reads after closing. A
 * subclass calls LoadAsync, which loads the pictures, fills the list and then subscribes to the
 * view's events. Selecting and exchanging move the highlight, and OnDecide alone copies it to
 * SelectedId.
 */
namespace Vemlo;

/// <summary>
/// Lets the player choose one of many, mark what he likes, and get what he doesn't have yet. Only the decision changes the answer; favourites and
/// exchanges stay in any case.
/// </summary>
public abstract class GoodsChangeDialogPresenter<TView, TRow> : AudibleDialogPresenter<TView> where TView : GoodsChangeDialogView<TRow> where TRow : class
{
    readonly AssetMap pictures = new(beginLoadRequestsImmediately: true);
    long highlighted;

    /// <summary>The answer.</summary>
    protected long SelectedId { get; private set; }

    protected abstract Goods GoodsOf(TRow row);

    protected async Task LoadAsync(IReadOnlyList<TRow> rows, long selectedId)
    {
        Disposables.Add(pictures);
        foreach (var row in rows) pictures.RequireAsset<Sprite>(GoodsOf(row).Picture);
        await ExecuteSingleLoadingTask(canRetry: true, pictures.LoadAllRequestsAsync);
        await LoadViewAsync();
        // Both start with the caller's id, so deciding without a selection, like cancelling, gives
        // that id back.
        SelectedId = highlighted = selectedId;
        await View.Initialize(rows, selectedId, pictures);
        // Subscribed after the view is initialized, so that no handler works on a list that isn't
        // filled yet.
        SubscribeEventToTask(View.List.SelectEvent, OnSelected);
        SubscribeEventToTask(View.List.ExchangeEvent, OnExchange);
        SubscribeEventToTask(View.List.FavoriteEvent, OnFavorite);
        SubscribeEventToTask(View.DecideEvent, _ => OnDecide());
        SubscribeEventToTask(View.CancelEvent, _ => OnClose());
    }

    protected virtual void OnSelected(TRow row)
    {
        CommonSeManager.Instance.PlayOk3Effect();
        highlighted = GoodsOf(row).Id;
        View.Update(highlighted);
    }

    void OnFavorite(TRow row)
    {
        CommonSeManager.Instance.PlayOk3Effect();
        GoodsOf(row).SwitchFavorite();
        View.Update(highlighted);
    }

    Task OnExchange(TRow row)
    {
        var goods = GoodsOf(row);
        StopPreview();
        // The callback moves the highlight to the exchanged goods, and Update also shows the coins
        // that are left.
        return ShopExchange.RunAsync(goods, pictures, () =>
        {
            highlighted = goods.Id;
            View.Update(highlighted);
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
        StopPreview();
        return base.OnClose();
    }

    /// <summary>
    /// Called before an exchange, a decision and a close; a subclass that plays something ends it
    /// here.
    /// </summary>
    protected virtual void StopPreview() { }
}
