using DALU2;
using DaluFramework;
using Engine;
using R3;

namespace Vemlo;

/// <summary>Presents the song or the instructor that the player has just got.</summary>
public sealed class ShopBuyAnimationPresenter : DialogPresenter<ShopBuyAnimationView>
{
    public static async Task<ShopBuyAnimationPresenter> LoadAsync(Goods goods)
    {
        var dialog = new ShopBuyAnimationPresenter();
        var pictures = new AssetMap(beginLoadRequestsImmediately: true);
        dialog.Disposables.Add(pictures);
        pictures.RequireAsset<Sprite>(goods.Picture);
        await pictures.LoadAllRequestsAsync();
        await dialog.LoadViewAsync();
        dialog.View.Initialize(goods, pictures.GetAsset<Sprite>(goods.Picture));
        dialog.SubscribeEventToTask(dialog.View.CloseEvent, _ => dialog.OnClose());
        return dialog;
    }

    protected override Task OnClose()
    {
        CommonSeManager.Instance.PlayBackEffect();
        return base.OnClose();
    }
}

[TemplatePath("UI/Templates/Shop/ShopBuyAnimationView")]
public sealed class ShopBuyAnimationView : AnimatedDialogView
{
    [Authored] Text _title = null!;
    [Authored] Text _name = null!;
    [Authored] Image _image = null!;
    [Authored] ButtonView _closeButton = null!;

    protected override string AppearState => "ShopBuyResultDialogView_appear";

    protected override string DisappearState => "ShopBuyResultDialogView_disappear";

    public Observable<Unit> CloseEvent => _closeButton.OnClickObservable;

    public void Initialize(Goods goods, Sprite? picture)
    {
        Object.GetOrAdd<Palette>().Set("his", goods.IsMusic ? "blue" : $"instructor.{goods.Id}");
        _title.Value = goods.IsMusic ? "新しい曲！" : "新しい仲間！";
        (_name.Value, _image.Sprite) = (goods.Name, picture);
    }

    public override Task DisappearAsync()
    {
        _closeButton.IsInteractable = false;
        return base.DisappearAsync();
    }
}
