/*
 * Shows the goods, the player's coins and the two buttons, and hands clicks on as observables
 * without acting on them itself.
 */
namespace Vemlo;

public abstract class GoodsChangeDialogView<TRow> : DialogView where TRow : class
{
    [Authored] ButtonView _cancelButton = null!;
    [Authored] ButtonView _decideButton = null!;
    [Authored] Text _muscleCoinText = null!;
    [Authored] GoodsListView<TRow> _listView = null!;

    public Observable<Unit> CancelEvent => _cancelButton.OnClickObservable;

    public Observable<Unit> DecideEvent => _decideButton.OnClickObservable;

    public GoodsListView<TRow> List => _listView;

    /// <param name="rows">In the order in which they are offered.</param>
    /// <returns>Ends when all pictures are ready to be seen.</returns>
    public Task Initialize(IReadOnlyList<TRow> rows, long selectedId, IAssetMap pictures)
    {
        // The overload without parameters, so this is no recursion.
        Initialize();
        UpdateMuscleCoin();
        return _listView.Initialize(rows, pictures, selectedId);
    }

    /// <summary>
    /// Needed after every change of highlight, favourite or ownership: the list is told the id
    /// again, and the coins are read anew from GameData.
    /// </summary>
    public void Update(long selectedId)
    {
        _listView.UpdateList(selectedId);
        UpdateMuscleCoin();
    }

    void UpdateMuscleCoin() => _muscleCoinText.Value = NumberFormatter.WithDelimiter(GameData.Instance.MuscleCoin);
}
