/*
 * Runs the shop screen. LoadAsync reads songs and instructors from the master database, loads
 * their pictures, fills the view and then connects its events to the handlers here. Handlers that
 * change the player's record call UpdateGoods on the view afterwards, so that coins and cards
 * match it again. Exchanges go through ShopExchange and previews through SongPreview, which is
 * shared with other screens.
 */
namespace Vemlo;

/// <summary>Here the player spends the coins that he has earned by moving: on songs, which he can hear first, and on instructors.</summary>
public sealed class ShopPresenter : RootPresenter
{
    readonly AssetMap pictures = new(beginLoadRequestsImmediately: true);
    ShopView view = null!;

    public override PresenterLocator DefaultPreviousLocator => Application.Instance.HomePresenterLocator;

    public override async Task<TransitionResult> LoadAsync(Dictionary<string, object?> parameters)
    {
        Disposables.Add(pictures);
        var database = MasterManager.Instance.Database;
        // Stretch songs are not offered. Rows with the same OrderNum are ordered by Id, so the
        // list looks the same on each visit.
        Music[] musics = [.. database.MusicTable.All.Where(row => !row.IsStretch).OrderBy(row => row.OrderNum).ThenBy(row => row.Id)];
        Character[] characters = [.. database.CharacterTable.All.OrderBy(row => row.OrderNum).ThenBy(row => row.Id)];
        ShopView.RequireAssets(pictures, musics, characters);
        await pictures.LoadAllRequestsAsync();
        view = (await InstantiateViewAsync<ShopRootView>())!.ShopView;
        // Needs the loaded pictures, since the cards take their sprites from the map. Events are
        // subscribed to after this, when the lists are filled.
        await view.Initialize(musics, characters, pictures);
        SubscribeEvents();
        return TransitionResult.Ok;
    }

    void SubscribeEvents()
    {
        SubscribeEventToTask(view.SwitchTabEvent, OnSwitchTab);
        SubscribeEventToTask(view.MusicList.PlayMusicEvent, SongPreview.Toggle);
        SubscribeEventToTask(view.MusicList.FavoriteEvent, row => OnFavorite(Goods.Of(row)));
        SubscribeEventToTask(view.MusicList.ExchangeEvent, OnExchangeMusic);
        SubscribeEventToTask(view.CharacterList.ClickItemEvent, OnClickCharacterItem);
        SubscribeEventToTask(view.CharacterList.FavoriteEvent, row => OnFavorite(Goods.Of(row)));
        SubscribeEventToTask(view.CharacterList.ExchangeEvent, row => Exchange(Goods.Of(row)));
        SubscribeEventToTask(view.BackEvent, _ => OnBackAsync());
        SubscribeEventToTask(view.HomeEvent, _ => OnHomeAsync());
        SubscribeEventToTask(view.MenuEvent, _ => OnMenuAsync());
    }

    void OnSwitchTab(int index)
    {
        CommonSeManager.Instance.PlayOk3Effect();
        // Otherwise a song would play on while the tab with its stop button is hidden.
        SongPreview.Stop();
        view.SwitchTab(index);
    }

    void OnFavorite(Goods goods)
    {
        CommonSeManager.Instance.PlayOk3Effect();
        goods.SwitchFavorite();
        view.UpdateGoods();
    }

    Task OnExchangeMusic(Music row)
    {
        // The preview ends before the question opens, whether or not the player then agrees.
        SongPreview.Stop();
        return Exchange(Goods.Of(row));
    }

    /// <summary>
    /// The task lasts from the question to the end of the celebration. UpdateGoods runs in between,
    /// and only if the exchange succeeded.
    /// </summary>
    Task Exchange(Goods goods) => ShopExchange.RunAsync(goods, pictures, view.UpdateGoods);

    static Task OnClickCharacterItem(Character row)
    {
        CommonSeManager.Instance.PlayOpenEffect();
        return DialogPresenter.ShowAndDisposeAsync(ShopCharacterDetailDialogPresenter.LoadAsync(row));
    }

    public override void OnBackKey() => ExecuteTask(OnBackAsync);

    static Task OnBackAsync()
    {
        CommonSeManager.Instance.PlayBackEffect();
        return Application.Instance.BackAsync();
    }

    static Task OnHomeAsync()
    {
        CommonSeManager.Instance.PlayOk1Effect();
        return Application.Instance.SwitchPresenterAsync(Application.Instance.HomePresenterLocator, RootTransitionType.Default, clearHistory: true);
    }

    static async Task OnMenuAsync()
    {
        CommonSeManager.Instance.PlayOpenEffect();
        using var menu = await GlobalMenuPresenter.LoadAsync();
        await menu.ShowModalAsync();
        // Set when the menu was left for another screen; null means staying in the shop. The
        // history is kept here, unlike on the way home.
        if (menu.SwitchingPresenterLocator is { } title)
            await Application.Instance.SwitchPresenterAsync(title, RootTransitionType.Default, clearHistory: false);
    }
}
