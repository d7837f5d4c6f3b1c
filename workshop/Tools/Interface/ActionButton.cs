namespace Tavit;

/// <summary>A button of a list: it says what it does, shows whether that is chosen, and has a picture where there is room for one.</summary>
public sealed class ActionButton : Component, IPointerClick
{
    [Authored] Text _label = null!;
    [Authored] Text? _tooltip;
    [Authored] Image? _icon;
    [Authored] SceneObject? _selected;

    /// <summary>What is chosen stands between marks.</summary>
    [Authored] bool _isMarked = true;

    /// <summary>Narrower buttons show no picture.</summary>
    [Authored] public float MinWidthForIcon { get; set; } = 180;

    public Action? OnPress { get; set; }

    public void Show(string label, bool isSelected, string tooltip = "", Sprite? icon = null)
    {
        _label.Value = isSelected && _isMarked ? $"◄【 {label} 】►" : label;
        if (_selected != null) _selected.Active = isSelected;
        if (_tooltip != null) _tooltip.Value = tooltip;
        if (_icon != null) (_icon.Sprite, _icon.Object.Active) = (icon, icon != null && ((RectTransform)Transform).Size.X >= MinWidthForIcon);
    }

    void IPointerClick.OnPointerClick(PointerEvent e) => OnPress?.Invoke();
}
