/*
 * Shows one instructor's full picture, names, voice and description in a dialog with a close
 * button. LoadAsync requests and awaits the picture, loads the view, fills it and returns the
 * dialog ready to be shown by the caller. The presenter's asset map holds the picture and is
 * registered in Disposables by the constructor.
 */
namespace Vemlo;

/// <summary>Introduces an instructor.</summary>
public sealed class ShopCharacterDetailDialogPresenter : AudibleDialogPresenter<ShopCharacterDetailDialogView>
{
    readonly AssetMap assetMap = new(beginLoadRequestsImmediately: true);

    ShopCharacterDetailDialogPresenter() => Disposables.Add(assetMap);

    public static async Task<ShopCharacterDetailDialogPresenter> LoadAsync(Character character)
    {
        var dialog = new ShopCharacterDetailDialogPresenter();
        ShopCharacterDetailDialogView.RequireAssets(dialog.assetMap, character);
        await dialog.assetMap.LoadAllRequestsAsync();
        await dialog.LoadViewAsync();
        dialog.View.Initialize(character, dialog.assetMap);
        dialog.SubscribeEventToTask(dialog.View.CloseEvent, _ => dialog.OnClose());
        return dialog;
    }
}

[TemplatePath("UI/Templates/Shop/ShopCharacterDetailDialogView")]
public sealed class ShopCharacterDetailDialogView : AnimatedDialogView
{
    [Authored] Text _characterName = null!;
    [Authored] Text _characterKanaName = null!;
    [Authored] Text _characterCV = null!;
    [Authored] Text _characterDescription = null!;
    [Authored] Image _characterImage = null!;
    [Authored] ButtonView _closeButton = null!;

    public Observable<Unit> CloseEvent => _closeButton.OnClickObservable;

    /// <summary>
    /// Must request the same path that Initialize reads later; if one changes, the other has to
    /// follow.
    /// </summary>
    public static void RequireAssets(IAssetRequestHandler handler, Character character) =>
        handler.RequireAsset<Sprite>(CharacterPath.Full1(character.Id));

    /// <summary>
    /// Call it after the requested picture has loaded. Missing names or description become empty
    /// texts, whereas a missing CV still leaves the prefix "cv." visible.
    /// </summary>
    public void Initialize(Character character, IAssetMap assetMap)
    {
        Object.PaintFor(character.Id);
        _characterName.Value = character.Name ?? "";
        _characterKanaName.Value = character.KanaName ?? "";
        _characterCV.Value = $"cv.{character.CV}";
        _characterDescription.Value = character.Description ?? "";
        _characterImage.Sprite = assetMap.GetAsset<Sprite>(CharacterPath.Full1(character.Id));
    }
}
