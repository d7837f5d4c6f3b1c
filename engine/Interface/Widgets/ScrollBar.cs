namespace Engine;

/// <summary>Shows which part of a <see cref="ScrollArea"/> is seen, and moves it. It hides while everything is seen.</summary>
public sealed class ScrollBar : Component, IPointerDown, IDrag
{
    [Authored] ScrollArea? area;
    /// <summary>Lies in the bar's own rectangle.</summary>
    [Authored] RectTransform? handle;
    [Authored] float minHandle = 40;
    float grabbed;

    /// <summary>The seen share of the content.</summary>
    public float Size { get; private set; } = 1;

    /// <summary>0 at the top, 1 at the end.</summary>
    public float Value { get; private set; }

    RectTransform Bar => (RectTransform)Transform;

    protected internal override void OnLateUpdate()
    {
        if (area?.Content is not { } content || handle == null) return;
        float hidden = area.MaxPosition.Y;
        Size = content.Size.Y > 0 ? (content.Size.Y - hidden) / content.Size.Y : 1;
        Value = hidden > 0 ? Math.Clamp(area.Position.Y / hidden, 0, 1) : 0;
        handle.Object.Active = hidden > 1;
        float length = Math.Clamp(Bar.Size.Y * Size, Math.Min(minHandle, Bar.Size.Y), Bar.Size.Y);
        handle.AnchorMin = handle.AnchorMin with { Y = 1 };
        handle.AnchorMax = handle.AnchorMax with { Y = 1 };
        handle.Size = handle.Size with { Y = length };
        handle.AnchoredPosition = handle.AnchoredPosition with { Y = -Value * (Bar.Size.Y - length) - length * (1 - handle.Pivot.Y) };
    }

    void IPointerDown.OnPointerDown(PointerEvent e)
    {
        // The handle is taken where it was touched; elsewhere it comes to the pointer.
        if (handle == null) return;
        float place = Bar.Rect.Upper - Bar.ToLocal(e.Position).Y, top = -handle.AnchoredPosition.Y - handle.Size.Y * (1 - handle.Pivot.Y);
        grabbed = place >= top && place <= top + handle.Size.Y ? place - top : handle.Size.Y / 2;
        Follow(e);
    }

    void IDrag.OnDrag(PointerEvent e) => Follow(e);

    void Follow(PointerEvent e)
    {
        if (area == null || handle == null) return;
        float way = Bar.Size.Y - handle.Size.Y, place = Bar.Rect.Upper - Bar.ToLocal(e.Position).Y - grabbed;
        if (way <= 0) return;
        area.Velocity = default;
        area.Position = area.Position with { Y = Math.Clamp(place / way, 0, 1) * area.MaxPosition.Y };
    }
}
