/*
 * Lets the player pick one entry from a list of ids and names. LoadAsync builds the sheet, wires
 * its events, fills the list and marks the entry chosen before. A tap runs from the row through
 * the view's subject to OnClickListItem, which stores the id and closes the sheet; each way of
 * dismissing it goes through OnClose, which sets Canceled. Once the sheet is closed, read Canceled
 * before SelectedId, because a dismissal leaves the last id in place.
 */
namespace Vemlo;

/// <summary>A sheet with a list to choose one thing from. It can be pushed away downwards.</summary>
public sealed class GlobalSelectorPresenter : DialogPresenter<GlobalSelectorView>
{
    /// <summary>
    /// Holds the id passed to LoadAsync until a row is tapped, and 0 if none was passed, so 0 alone
    /// doesn't prove a choice.
    /// </summary>
    public int SelectedId { get; private set; }

    /// <summary>The sheet was closed without a choice.</summary>
    public bool Canceled { get; set; }

    /// <param name="selections">What each id stands for, in the order of the list.</param>
    public static async Task<GlobalSelectorPresenter> LoadAsync(IReadOnlyDictionary<int, string> selections, int? selectedId, string? title)
    {
        var selector = new GlobalSelectorPresenter();
        await selector.LoadViewAsync();
        if (title != null) selector.View.SetTitle(title);
        selector.SubscribeEventToTask(selector.View.CloseEvent, _ => selector.OnClose());
        selector.SubscribeEventToTask(selector.View.ClickListItemEvent, selector.OnClickListItem);
        selector.View.RefreshScrollViewItems(selections);
        // Comes after the list is filled, since only rows that exist can be marked. An id that
        // isn't in the list marks no row but still becomes SelectedId.
        if (selectedId is { } id) selector.SelectItem(id);
        return selector;
    }

    /// <summary>
    /// Serves both the preselection and the tap, so that the stored id and the mark in the list
    /// change together.
    /// </summary>
    public void SelectItem(int itemId)
    {
        SelectedId = itemId;
        View.SelectListItem(itemId);
    }

    void OnClickListItem(int id)
    {
        CommonSeManager.Instance.PlayOk2Effect();
        SelectItem(id);
        // Calls Close and not OnClose, which would play the back sound and report the choice as
        // cancelled.
        Close();
    }

    protected override Task OnClose()
    {
        CommonSeManager.Instance.PlayBackEffect();
        Canceled = true;
        return base.OnClose();
    }
}

[TemplatePath("UI/Templates/Global/GlobalSelectorView")]
public sealed class GlobalSelectorView : DialogView
{
    [Authored] Text _title = null!;
    [Authored] PointerTrigger _bgPointerDownTrigger = null!, _closePointerDownTrigger = null!;
    [Authored] HalfModal _halfModal = null!;
    [Authored] GlobalSelectorListItemView _listItemView = null!;
    [Authored] ListScrollView _listScrollView = null!;
    readonly Subject<int> clickSubject = new();
    GlobalSelectorListItemView[] listItems = [];

    /// <summary>
    /// The close area, the background and the downward swipe count as the same wish, so the
    /// presenter needs one subscription for them.
    /// </summary>
    public Observable<Unit> CloseEvent =>
        Observable.Merge(_closePointerDownTrigger.PointerDownEvent, _bgPointerDownTrigger.PointerDownEvent, _halfModal.OnSwipeObservable);

    public Observable<int> ClickListItemEvent => clickSubject;

    public void SetTitle(string title) => _title.Value = title;

    public void RefreshScrollViewItems(IReadOnlyDictionary<int, string> selections)
    {
        // The query is run once and its rows are kept in an array. SelectListItem needs these very
        // rows; running the query again would make new copies.
        listItems = [.. selections.Select(selection =>
        {
            var item = _listItemView.Object.Copy(_listItemView.Transform.Parent!).Get<GlobalSelectorListItemView>()!;
            item.Object.Active = true;
            item.Initialize(selection.Key, selection.Value);
            item.ClickEvent.Subscribe(_ => clickSubject.OnNext(selection.Key));
            return item;
        })];
        _listScrollView.Initialize(listItems);
    }

    public void SelectListItem(int selectedId)
    {
        // Goes through the whole list, so the row marked before loses its mark in the same pass
        // that marks the new one.
        foreach (var item in listItems) item.Select(item.Id == selectedId);
    }
}

public sealed class GlobalSelectorListItemView : View
{
    [Authored] ButtonView _buttonView = null!;
    [Authored] SceneObject _selectedObject = null!;
    [Authored] Text _text = null!;

    public int Id { get; private set; }

    public Observable<Unit> ClickEvent => _buttonView.OnClickObservable;

    /// <summary>A name stays on one line: its blanks don't divide it.</summary>
    public void Initialize(int id, string itemName)
    {
        (Id, _text.Value) = (id, itemName.Replace(' ', '\u00a0'));
        // A new row starts unmarked, whatever state the template was left in.
        Select(isSelected: false);
    }

    public void Select(bool isSelected) => _selectedObject.Active = isSelected;
}
