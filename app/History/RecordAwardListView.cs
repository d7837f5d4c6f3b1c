namespace Vemlo;

[TemplatePath("UI/Templates/Record/RecordAwardListView"), CommonNavigatedPresenter(typeof(RecordAwardListPresenter))]
public sealed class RecordAwardListView : RecordNavigatedView
{
    [Authored] AwardListItemView _itemViewPrefab = null!;
    /// <summary>One for each <see cref="AwardCategoryType">category</see>, in their order, as are the next two.</summary>
    [Authored] RectTransform[] _categoryListRoots = [];
    [Authored] Text[] _categoryProgressTexts = [];
    [Authored] SceneObject[] _tabbarContents = [];
    [Authored] TabBar _tabbar = null!;
    [Authored] ButtonView _hideAcquired = null!;
    /// <summary>Only shows the state: taps go to the area around it.</summary>
    [Authored] Toggle _hideCheck = null!;
    [Authored] SceneObject _emptyObject = null!;
    readonly Subject<AwardListItemView> awardSubject = new();
    List<AwardListItemView>[] awardCategoryContents = [];
    bool hideAcquired;

    public Observable<int> SwitchTabEvent => _tabbar.OnClickObservable;

    public Observable<Unit> HideAcquiredEvent => _hideAcquired.OnClickObservable;

    public Observable<AwardListItemView> AwardEvent => awardSubject;

    /// <param name="awards">In the order in which they are shown.</param>
    public Task Initialize(IReadOnlyList<Award> awards, IReadOnlyCollection<long> acquiredAwardIds)
    {
        _itemViewPrefab.Object.Active = false;
        awardCategoryContents = [.. _categoryListRoots.Select(_ => new List<AwardListItemView>())];
        foreach (var award in awards)
        {
            int tab = award.CategoryId - 1;
            var item = _itemViewPrefab.Object.Copy(_categoryListRoots[tab]).Get<AwardListItemView>()!;
            item.Object.Active = true;
            item.Set(award, acquiredAwardIds.Contains(award.Id));
            item.ClickEvent.Subscribe(_ => awardSubject.OnNext(item));
            awardCategoryContents[tab].Add(item);
        }
        for (int i = 0; i < _categoryProgressTexts.Length; i++)
        {
            var items = awardCategoryContents[i];
            _categoryProgressTexts[i].Value = NumberFormatter.Fraction(items.Count(item => item.IsAcquired), items.Count);
        }
        _tabbar.Initialize(0);
        SwitchTab(0);
        return _itemViewPrefab.PrepareAsync(awardCategoryContents.SelectMany(items => items));
    }

    public void SwitchTab(int index)
    {
        _tabbar.ChangeFocus(index);
        for (int i = 0; i < _tabbarContents.Length; i++) _tabbarContents[i].Active = i == index;
        ToggleEmptyMessage(index);
    }

    /// <summary>Hides what the player has in all tabs, or shows it again.</summary>
    public void ToggleUnAcquired()
    {
        hideAcquired = !hideAcquired;
        HideAcquired(hideAcquired);
        ToggleEmptyMessage(_tabbar.CurrentFocus);
    }

    public void HideAcquired(bool hide)
    {
        _hideCheck.SetSilently(hide);
        foreach (var item in awardCategoryContents.SelectMany(items => items)) item.Object.Active = !(hide && item.IsAcquired);
    }

    /// <summary>Says so when nothing is left in a tab.</summary>
    public void ToggleEmptyMessage(int index) => _emptyObject.Active = !awardCategoryContents[index].Exists(item => item.Object.Active);
}

/// <summary>An award in the list. What the player doesn't have yet shows a lock, and its name as a hint.</summary>
public sealed class AwardListItemView : View
{
    /// <summary>The picture that all awards share until they are earned.</summary>
    public const long LOCKED_AWARD_ID = 0;

    [Authored] Image _image = null!;
    [Authored] ButtonView _clickTrigger = null!;
    [Authored] Text _nameText = null!;
    [Authored] Image _sheet = null!;

    public Award Award { get; private set; } = null!;

    public bool IsAcquired { get; private set; }

    public Observable<Unit> ClickEvent => _clickTrigger.OnClickObservable;

    /// <summary>Items like this one get their pictures, so that nothing jumps when they come into sight.</summary>
    public Task PrepareAsync(IEnumerable<AwardListItemView> items) => _image.PrepareAsync(items.Select(item => item._image.Sprite));

    public void Set(Award award, bool isAcquired)
    {
        (Award, IsAcquired) = (award, isAcquired);
        _sheet.Sprite = StyleSheet.Current.Look(isAcquired ? "sheet" : "sheet.locked");
        _nameText.Value = award.NameWithFormat ?? "";
        _nameText.Paint = isAcquired ? "ink" : "ink2";
        _image.Sprite = Resources.Load<Sprite>(UIResourcesPath.Award(isAcquired ? award.Id : LOCKED_AWARD_ID));
    }
}
