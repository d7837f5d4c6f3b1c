/*
 * Holds the shop's two lists, its tabs, the coin display and the navigation buttons, and passes
 * their clicks on as events. The presenter calls RequireAssets, waits for the pictures and then
 * calls Initialize, which fills both lists and opens the songs tab. After that, SwitchTab changes
 * what is visible and UpdateGoods brings coins and cards up to date.
 */
namespace Vemlo;

[SceneName("ShopPreviewScene"), RootPresenter(typeof(ShopPresenter))]
public sealed class ShopRootView : RootView
{
    [Authored] ShopView _shopView = null!;

    public ShopView ShopView => _shopView;
}

public sealed class ShopView : View
{
    [Authored] ButtonView _backButton = null!;
    [Authored] ButtonView _homeButton = null!;
    [Authored] ButtonView _menuButton = null!;
    [Authored] Text _muscleCoinText = null!;
    [Authored] ShopMusicListView _musicListView = null!;
    [Authored] ShopCharacterListView _characterListView = null!;
    [Authored] TabBar _tabbar = null!;
    [Authored] SceneObject[] _tabbarContents = [];

    public Observable<Unit> BackEvent => _backButton.OnClickObservable;

    public Observable<Unit> HomeEvent => _homeButton.OnClickObservable;

    public Observable<Unit> MenuEvent => _menuButton.OnClickObservable;

    /// <summary>The tab that the player wants to see: 0 for songs, 1 for instructors.</summary>
    public Observable<int> SwitchTabEvent => _tabbar.OnClickObservable;

    public ShopMusicListView MusicList => _musicListView;

    public ShopCharacterListView CharacterList => _characterListView;

    public static void RequireAssets(IAssetRequestHandler handler, IEnumerable<Music> musics, IEnumerable<Character> characters)
    {
        // Requests go by Goods.Picture, the same path by which the lists fetch the sprites later.
        foreach (var goods in musics.Select(Goods.Of).Concat(characters.Select(Goods.Of))) handler.RequireAsset<Sprite>(goods.Picture);
    }

    /// <summary>Each list shows its rows in their order.</summary>
    /// <returns>Ends when all pictures are ready to be seen.</returns>
    public Task Initialize(IReadOnlyList<Music> musics, IReadOnlyList<Character> characters, IAssetMap assetMap)
    {
        // Both lists are filled right away, the hidden one too, so switching tabs needs no
        // loading. No selected id is passed, which makes the cards appear in their shop form.
        var pictures = Task.WhenAll(_musicListView.Initialize(musics, assetMap), _characterListView.Initialize(characters, assetMap));
        _tabbar.Initialize(0);
        SwitchTab(0);
        UpdateMuscleCoin();
        return pictures;
    }

    public void SwitchTab(int index)
    {
        _tabbar.ChangeFocus(index);
        // The position in the array is the tab's index: 1 shows the second content and hides the
        // others.
        for (int i = 0; i < _tabbarContents.Length; i++) _tabbarContents[i].Active = i == index;
    }

    /// <summary>The player owns or likes something new.</summary>
    public void UpdateGoods()
    {
        // Coins are read from GameData at this moment, so the record must be changed before the
        // call.
        UpdateMuscleCoin();
        _musicListView.UpdateList();
        _characterListView.UpdateList();
    }

    void UpdateMuscleCoin() => _muscleCoinText.Value = NumberFormatter.WithDelimiter(GameData.Instance.MuscleCoin);
}
