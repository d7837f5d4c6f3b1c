/*
 * Draws one row of the lists of instructors and songs, for the shop or for preparing a training.
 * SetForShop and SetForTrainingPrepare fill in the subclass's picture and names, then pass the
 * price and the flags to ShowForShop or ShowForChoice, which decide what is visible through the
 * shared Show. The row doesn't store the flags and only passes clicks on as events, so its owner
 * must set it again after a purchase or a choice.
 */
namespace Vemlo;

/// <summary>What the lists of instructors and songs have in common: a price, a choice and a heart.</summary>
public abstract class GoodsItemView<TRow> : View
{
    [Authored] protected Text _priceLabel = null!;
    [Authored] protected ButtonView _exchangebuttonView = null!;
    /// <summary>Missing where nothing is chosen.</summary>
    [Authored] protected ButtonView? _selectButton;
    [Authored] protected SceneObject? _selected;
    /// <summary>Tells in the shop that the player has it already.</summary>
    [Authored] protected SceneObject? _unlocked;
    [Authored] protected ButtonView _favoriteButton = null!;
    [Authored] protected Graphic _favoriteOnImage = null!;
    [Authored] protected Graphic _favoriteOffImage = null!;

    /// <summary>Shows what is offered.</summary>
    protected abstract Image Picture { get; }

    /// <summary>Cards like this one get their pictures, so that nothing jumps when they come into sight.</summary>
    public Task PrepareAsync(IEnumerable<Sprite?> pictures) => Picture.PrepareAsync(pictures);

    /// <summary>
    /// Without a button this neither fires nor completes, so subscribers need no null check.
    /// </summary>
    public Observable<Unit> SelectEvent => _selectButton?.OnClickObservable ?? Observable.Never<Unit>();

    public Observable<Unit> ExchangeEvent => _exchangebuttonView.OnClickObservable;

    public Observable<Unit> FavoriteEvent => _favoriteButton.OnClickObservable;

    public abstract void SetForShop(TRow row, bool unlocked, bool selected, bool favorited, IAssetMap assetMap);

    /// <summary>The player chooses among what he has, and can get more.</summary>
    public abstract void SetForTrainingPrepare(TRow row, bool unlocked, bool selected, bool favorited, IAssetMap assetMap);

    /// <summary>
    /// Owning decides between the exchange button and the owned sign; the price is not hidden in
    /// either case and only changes its paint.
    /// </summary>
    protected void ShowForShop(int price, bool unlocked, bool selected, bool favorited)
    {
        Show(price, favorited, exchange: !unlocked, select: false, mark: selected);
        SetActive(_unlocked, unlocked);
        _priceLabel.Paint = unlocked ? "ink2" : "ink";
    }

    /// <summary>Exactly one of the mark, the choice and the exchange; a price only on what can be got.</summary>
    protected void ShowForChoice(int price, bool unlocked, bool selected, bool favorited)
    {
        // Selected beats unlocked: a selected row gets the mark alone, an unselected one the
        // choice if owned and else the exchange.
        Show(price, favorited, exchange: !selected && !unlocked, select: !selected && unlocked, mark: selected);
        _priceLabel.Object.Active = !unlocked;
    }

    /// <summary>
    /// Sets its parts on or off at each call, so that a reused row keeps nothing of the one before.
    /// A price of 30 reads "30枚", and the two hearts are opposites.
    /// </summary>
    void Show(int price, bool favorited, bool exchange, bool select, bool mark)
    {
        _priceLabel.Value = $"{price}枚";
        _exchangebuttonView.Object.Active = exchange;
        SetActive(_selectButton?.Object, select);
        SetActive(_selected, mark);
        _favoriteOnImage.Object.Active = favorited;
        _favoriteOffImage.Object.Active = !favorited;
    }

    /// <summary>
    /// Lets templates leave out the optional parts; null is skipped.
    /// </summary>
    static void SetActive(SceneObject? part, bool isActive)
    {
        if (part != null) part.Active = isActive;
    }
}

public sealed class CharacterListItemView : GoodsItemView<Character>
{
    [Authored] Image _icon = null!;
    [Authored] Text _characterName = null!;
    [Authored] ButtonView? _detailButton;
    [Authored] SceneObject? _detailImage;

    protected override Image Picture => _icon;

    public Observable<Unit> ClickEvent => _detailButton?.OnClickObservable ?? Observable.Never<Unit>();

    public override void SetForShop(Character row, bool unlocked, bool selected, bool favorited, IAssetMap assetMap)
    {
        SetCharacter(row, assetMap);
        ShowForShop(row.MuscleCoin, unlocked, selected, favorited);
    }

    public override void SetForTrainingPrepare(Character row, bool unlocked, bool selected, bool favorited, IAssetMap assetMap)
    {
        SetCharacter(row, assetMap);
        // SetForShop leaves this part as it is; only here it is switched off.
        if (_detailImage != null) _detailImage.Active = false;
        ShowForChoice(row.MuscleCoin, unlocked, selected, favorited);
    }

    /// <summary>
    /// PaintFor sets the colour "his" for what lies below this row, so character 3 gets
    /// "instructor.3". The picture is taken from the map within this call; nothing is awaited here.
    /// </summary>
    void SetCharacter(Character character, IAssetMap assetMap)
    {
        Object.PaintFor(character.Id);
        _icon.Sprite = assetMap.GetAsset<Sprite>(CharacterPath.Square1(character.Id));
        _characterName.Value = character.Name ?? "";
    }
}

public sealed class MusicListItemView : GoodsItemView<Music>
{
    [Authored] Image _jacket = null!;
    [Authored] Text _title = null!;
    [Authored] Text _singerName = null!;
    [Authored] PreviewButtonView _playMusicButton = null!;
    [Authored] SceneObject _fast = null!;
    [Authored] SceneObject _long = null!;

    protected override Image Picture => _jacket;

    public Observable<Unit> PlayMusicEvent => _playMusicButton.OnClickObservable;

    public override void SetForShop(Music row, bool unlocked, bool selected, bool favorited, IAssetMap assetMap)
    {
        SetMusic(row, assetMap);
        ShowForShop(row.MuscleCoin, unlocked, selected, favorited);
    }

    public override void SetForTrainingPrepare(Music row, bool unlocked, bool selected, bool favorited, IAssetMap assetMap)
    {
        SetMusic(row, assetMap);
        ShowForChoice(row.MuscleCoin, unlocked, selected, favorited);
    }

    /// <summary>
    /// The id goes to the preview button together with the picture and the names, or a reused row
    /// would keep the earlier song's id there.
    /// </summary>
    void SetMusic(Music music, IAssetMap assetMap)
    {
        _playMusicButton.MusicId = music.Id;
        _jacket.Sprite = assetMap.GetAsset<Sprite>(LiveSelectPath.Square1(music.Id));
        (_title.Value, _singerName.Value) = (music.Title ?? "", music.SingerName ?? "");
        SetTags(music);
    }

    /// <summary>
    /// Both tags are assigned each time, so a song can show one, both or neither.
    /// </summary>
    public void SetTags(Music music) => (_fast.Active, _long.Active) = (music.Fast, music.Long);
}
