namespace Vemlo;

[TemplatePath("UI/Templates/Record/RecordStatusView"), CommonNavigatedPresenter(typeof(RecordStatusPresenter))]
public sealed class RecordStatusView : RecordNavigatedView
{
    /// <summary>Its frame follows it by itself.</summary>
    [Authored] Text _userName = null!;
    [Authored] Image _companion = null!;
    /// <summary>The patterns for the first, third and fifth rows, and for those between.</summary>
    [Authored] RecordStatusListItemView _oddItemViewPrefab = null!, _evenItemViewPrefab = null!;
    [Authored] RectTransform _contentRoot = null!;
    readonly List<RecordStatusListItemView> contentList = [];

    public void SetUserName(string userName) => _userName.Value = $"{userName}さんのステータス";

    /// <summary>The companion stands beside the list and gives the page its colour.</summary>
    public void SetCompanion(Character character)
    {
        Object.PaintFor(character.Id);
        _companion.Sprite = Resources.Load<Sprite>(UIResourcesPath.CharacterSdLeftGuts(character.Id));
    }

    public void AddRow(string label, string value)
    {
        var pattern = contentList.Count % 2 == 0 ? _oddItemViewPrefab : _evenItemViewPrefab;
        var row = pattern.Object.Copy(_contentRoot).Get<RecordStatusListItemView>()!;
        row.Object.Active = true;
        row.Set(label, value);
        contentList.Add(row);
    }

    public void ClearRows()
    {
        foreach (var row in contentList) row.Object.Destroy();
        contentList.Clear();
        _oddItemViewPrefab.Object.Active = _evenItemViewPrefab.Object.Active = false;
    }
}

public sealed class RecordStatusListItemView : View
{
    [Authored] Text _labelText = null!;
    [Authored] Text _valueText = null!;

    /// <summary>What belongs to the heading above has no label but a name and its number, "Name　12": they stand in the same two columns.</summary>
    public void Set(string label, string value)
    {
        int gap = label == "" ? value.LastIndexOf('　') : -1;
        (_labelText.Value, _labelText.Paint) = gap < 0 ? (label, "blue") : ($"　{value[..gap]}", "ink");
        _valueText.Value = value[(gap + 1)..];
    }
}
