/*
 * Mirrors the text of a field as a filter and tells listeners when it changes. OnUpdate polls the
 * field, while setting FilterText adopts the value at once; both go through Adopt, which raises
 * Changed only for a different text. Lists then call IsMatch for each entry.
 */
using System.Globalization;

namespace Tavit;

/// <summary>A field for what is looked for, with a button beside it that empties it.</summary>
public sealed class SearchUI : Component, IPointerClick
{
    [Authored] TextField _field = null!;
    [Authored] SceneObject? _clearButton;
    string filterText = "";

    /// <summary>Raised with the frame in which the filter has changed.</summary>
    public event Action? Changed;

    public bool HasFocus => _field.IsFocused;

    public string FilterText
    {
        get => filterText;
        set
        {
            _field.Value = value;
            Adopt();
        }
    }

    public void Focus() => Engine.Focus.Current = _field;

    /// <summary>
    /// An empty filter is found at index 0 and so matches every text.
    /// </summary>
    public bool IsMatch(string testString) => CultureInfo.CurrentCulture.CompareInfo.IndexOf(testString, filterText, CompareOptions.IgnoreCase) >= 0;

    public bool IsMatch(string testString, StringComparison comparison) => testString.Contains(filterText, comparison);

    void IPointerClick.OnPointerClick(PointerEvent e)
    {
        // The click may land anywhere on this component, so its position decides whether the
        // button was meant.
        if (_clearButton?.Transform is not RectTransform button || !button.Contains(e.Position)) return;
        FilterText = "";
        Focus();
    }

    protected override void OnUpdate() => Adopt();

    void Adopt()
    {
        if (_clearButton != null) _clearButton.Active = _field.Value != "";
        if (filterText == _field.Value) return;
        // Stored before the event, so that listeners who call IsMatch already use the new text.
        filterText = _field.Value;
        Changed?.Invoke();
    }
}
