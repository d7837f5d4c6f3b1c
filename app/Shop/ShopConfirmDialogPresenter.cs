/*
 * Asks for a yes or no to an exchange and shows the coins before and after it. LoadAsync fills the
 * view from the goods and the player's current coins, ShowModalAsync waits until the dialog is
 * over, and its result tells the caller whether to go on. The exchange itself is made by
 * ShopModel, which checks the price once more.
 */
using System.Globalization;

namespace Vemlo;

/// <summary>Asks whether the player wants something for its price, and shows what he will have left. It changes nothing itself.</summary>
public sealed class ShopConfirmDialogPresenter : AudibleDialogPresenter<ShopConfirmDialogView>
{
    /// <summary>Nobody has read the question sooner, and its "Yes" may lie where he has just clicked: impatient clicks must not spend coins.</summary>
    static readonly TimeSpan ReadingTime = TimeSpan.FromSeconds(.45);

    /// <summary>
    /// Stays false unless OnConfirm runs, so any other way of ending the dialog counts as a no.
    /// </summary>
    bool buyResult;

    public static Task<ShopConfirmDialogPresenter> LoadAsync(Music music, IAssetMap assetMap) => LoadAsync(Goods.Of(music), assetMap);

    public static Task<ShopConfirmDialogPresenter> LoadAsync(Character character, IAssetMap assetMap) => LoadAsync(Goods.Of(character), assetMap);

    /// <param name="assetMap">Holds its picture.</param>
    public static async Task<ShopConfirmDialogPresenter> LoadAsync(Goods goods, IAssetMap assetMap)
    {
        var dialog = new ShopConfirmDialogPresenter();
        await dialog.LoadViewAsync();
        dialog.View.Initialize(goods, GameData.Instance.MuscleCoin, assetMap.GetAsset<Sprite>(goods.Picture));
        return dialog;
    }

    /// <returns>True when the player wants it.</returns>
    public new async Task<bool> ShowModalAsync()
    {
        await base.ShowModalAsync();
        return buyResult;
    }

    protected override void OnDidAppear()
    {
        // The timer starts with this subscription, which is why it is made once the dialog has
        // appeared and not in LoadAsync. Clicks on "Yes" in the first 0.45 seconds are dropped,
        // not postponed; closing is possible at once.
        SubscribeEventToTask(View.ConfirmEvent.SkipUntil(Observable.Timer(ReadingTime)), _ => OnConfirm());
        SubscribeEventToTask(View.CloseEvent, _ => OnClose());
    }

    void OnConfirm()
    {
        CommonSeManager.Instance.PlayOk1Effect();
        // Set before Close, because ShowModalAsync reads it as soon as the dialog has ended.
        buyResult = true;
        Close();
    }
}

[TemplatePath("UI/Templates/Shop/ShopConfirmDialogView")]
public sealed class ShopConfirmDialogView : AnimatedDialogView
{
    [Authored] Image _icon = null!;
    [Authored] Text _popupTitle = null!;
    [Authored] ButtonView _confirmButton = null!;
    [Authored] ButtonView _closeButton = null!;
    [Authored] Text _beforeMuscleCoinValue = null!;
    [Authored] Text _afterMuscleCoinValue = null!;
    [Authored] Text _text = null!;
    /// <summary>With {0} for the price and {1} for the name.</summary>
    [Authored] string _textFormatMusic = "", _textFormatInstructor = "";
    [Authored] SceneObject _muscleCoinEnough = null!, _muscleCoinNotEnough = null!;

    public Observable<Unit> ConfirmEvent => _confirmButton.OnClickObservable;

    public Observable<Unit> CloseEvent => _closeButton.OnClickObservable;

    public void Initialize(Goods goods, int coins, Sprite? icon)
    {
        // With 500 coins, a price of 300 leaves 200 and a price of 500 leaves 0, and both can be
        // confirmed. A price of 600 gives -100, which is shown in coral, with the confirm button
        // hidden and the other notice in place. The limit agrees with ShopModel.Exchange, which
        // refuses when there are fewer coins than the price.
        int after = coins - goods.Price;
        Object.GetOrAdd<Palette>().Set("his", goods.IsMusic ? "blue" : $"instructor.{goods.Id}");
        _popupTitle.Value = goods.IsMusic ? "楽曲交換" : "インストラクター契約";
        _icon.Sprite = icon;
        _text.Value = string.Format(CultureInfo.InvariantCulture, goods.IsMusic ? _textFormatMusic : _textFormatInstructor, goods.Price, goods.Name);
        _beforeMuscleCoinValue.Value = NumberFormatter.WithDelimiter(coins);
        _afterMuscleCoinValue.Value = NumberFormatter.WithDelimiter(after);
        _afterMuscleCoinValue.Paint = after < 0 ? "coral" : "blue";
        _confirmButton.Object.Active = _muscleCoinEnough.Active = after >= 0;
        _muscleCoinNotEnough.Active = after < 0;
    }

    public override Task DisappearAsync()
    {
        _closeButton.IsInteractable = _confirmButton.IsInteractable = false;
        return base.DisappearAsync();
    }
}
