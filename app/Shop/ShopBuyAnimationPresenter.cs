/*
 * Builds the dialog that celebrates goods just obtained. A static LoadAsync creates the presenter,
 * ShowGoods loads the picture and then the view, and the finished dialog goes back to the caller,
 * who still has to show and dispose it. The base view fills in name and picture and handles sound
 * and closing, while the two derived views add what belongs to a song or to an instructor.
 */
namespace Vemlo;

/// <summary>Presents what the player has just got, until he closes it.</summary>
public abstract class ShopBuyAnimationPresenter<TView> : AudibleDialogPresenter<TView> where TView : ShopBuyAnimationView
{
    /// <summary>
    /// Prepares the dialog but doesn't make it appear. The picture is awaited before the view, so
    /// that Initialize can take the sprite from the map at once, and the close button can be
    /// subscribed to only when the view exists.
    /// </summary>
    protected async Task ShowGoods(Goods goods)
    {
        var pictures = new AssetMap(beginLoadRequestsImmediately: true);
        Disposables.Add(pictures);
        pictures.RequireAsset<Sprite>(goods.Picture);
        await pictures.LoadAllRequestsAsync();
        await LoadViewAsync();
        View.Initialize(goods, pictures.GetAsset<Sprite>(goods.Picture));
        SubscribeEventToTask(View.CloseEvent, _ => OnClose());
    }
}

public sealed class ShopBuyBgmAnimationPresenter : ShopBuyAnimationPresenter<ShopBuyBgmAnimationView>
{
    public static async Task<ShopBuyBgmAnimationPresenter> LoadAsync(Goods song)
    {
        var dialog = new ShopBuyBgmAnimationPresenter();
        await dialog.ShowGoods(song);
        return dialog;
    }
}

public sealed class ShopBuyInstructorAnimationPresenter : ShopBuyAnimationPresenter<ShopBuyInstructorAnimationView>
{
    public static async Task<ShopBuyInstructorAnimationPresenter> LoadAsync(Goods instructor)
    {
        var dialog = new ShopBuyInstructorAnimationPresenter();
        await dialog.ShowGoods(instructor);
        return dialog;
    }
}

public abstract class ShopBuyAnimationView : AnimatedDialogView
{
    [Authored] Text _name = null!;
    [Authored] Image _image = null!;
    [Authored] ButtonView _closeButton = null!;

    protected override string AppearState => "ShopBuyResultDialogView_appear";

    protected override string DisappearState => "ShopBuyResultDialogView_disappear";

    public Observable<Unit> CloseEvent => _closeButton.OnClickObservable;

    public virtual void Initialize(Goods goods, Sprite? picture) => (_name.Value, _image.Sprite) = (goods.Name, picture);

    public override Task AppearAsync()
    {
        CommonSeManager.Instance.PlayGetContentsEffect();
        return base.AppearAsync();
    }

    public override Task DisappearAsync()
    {
        // Locked before the animation starts, so that another click while the dialog vanishes
        // doesn't ask to close it again.
        _closeButton.IsInteractable = false;
        return base.DisappearAsync();
    }
}

[TemplatePath("UI/Templates/Shop/ShopBuyBgmAnimationView")]
public sealed class ShopBuyBgmAnimationView : ShopBuyAnimationView
{
    /// <summary>In the middle of the record.</summary>
    [Authored] Image _label = null!;

    public override void Initialize(Goods goods, Sprite? picture)
    {
        base.Initialize(goods, picture);
        _label.Sprite = picture;
    }
}

[TemplatePath("UI/Templates/Shop/ShopBuyInstructorAnimationView")]
public sealed class ShopBuyInstructorAnimationView : ShopBuyAnimationView
{
    /// <summary>The new instructor, small and glad, on both sides.</summary>
    [Authored] Image[] _figures = [];

    /// <summary>
    /// Expects goods made from a Character, because the id is used as an instructor's for both the
    /// colours and the figures. The figures come through Resources, so ShowGoods needn't request
    /// them.
    /// </summary>
    public override void Initialize(Goods goods, Sprite? picture)
    {
        base.Initialize(goods, picture);
        Object.PaintFor(goods.Id);
        foreach (var figure in _figures) figure.Sprite = Resources.Load<Sprite>(UIResourcesPath.CharacterSdLeftGlad(goods.Id));
    }
}
