namespace DALU2;

/// <summary>
/// A list that gets all its items at once and can open at one of them. It sits beside a <see cref="ScrollArea"/>, whose content has a
/// <see cref="Layout"/>. Long lists of like rows are for <see cref="RowList"/>.
/// </summary>
public sealed class ListScrollView : Component
{
    static readonly Vector2 Upwards = new(1, -1);
    ScrollArea area = null!;

    public bool IsEnabled
    {
        get => area.Enabled;
        set => area.Enabled = value;
    }

    /// <summary>Gets the <see cref="ScrollPosition"/> whenever the list has moved.</summary>
    public Action<Vector2>? OnChangeScrollPosition { get; set; }

    /// <summary>The place in the content that is seen in the view's upper left corner. Further down is less.</summary>
    public Vector2 ScrollPosition
    {
        get => area.Position * Upwards;
        set => area.Position = value * Upwards;
    }

    public List<RectTransform> ActiveItems => [.. Content.Children.Where(item => item.Object.Active).Cast<RectTransform>()];

    RectTransform Content => area.Content!;

    protected override void OnCreated()
    {
        area = Object.Get<ScrollArea>() ?? throw new InvalidOperationException($"{this} needs a ScrollArea beside it.");
        area.Scrolled += () => OnChangeScrollPosition?.Invoke(ScrollPosition);
    }

    /// <summary>Puts new items in the place of all that were there.</summary>
    public void Initialize(IEnumerable<Component> items, Component? initialFocus = null)
    {
        Clear();
        foreach (var item in items)
        {
            item.Transform.SetParent(Content, keepWorld: false);
            item.Transform.LocalScale = Vector3.One;
        }
        ResetScroll();
        SetFocus(initialFocus);
    }

    public void Clear()
    {
        foreach (var item in Content.Children)
        {
            // It lives until the end of the frame, but no longer takes up room.
            item.Object.Active = false;
            item.Object.Destroy();
        }
    }

    /// <summary>Brings an item to the beginning of the view, as far as the list's end allows.</summary>
    public void SetFocus(Component? target)
    {
        if (target == null || GetItemPosition(target) is not { } place) return;
        var limit = GetScrollLimitPosition();
        ScrollPosition = new(Math.Min(place.X, limit.X), Math.Max(place.Y, limit.Y));
    }

    public void ResetScroll() => (ScrollPosition, area.Velocity) = (default, default);

    /// <returns>The <see cref="ScrollPosition"/> at which the list's end is seen.</returns>
    public Vector2 GetScrollLimitPosition() => area.MaxPosition * Upwards;

    /// <returns>The <see cref="ScrollPosition"/> at which the view begins with an item; none for what isn't in the list.</returns>
    public Vector2? GetItemPosition(Component target)
    {
        if (target.Transform is not RectTransform item || item.Parent != Content || !item.Object.Active) return null;
        Content.Object.Get<Layout>()?.Rebuild();
        return new(item.LocalPosition.X + item.Rect.X - Content.Rect.X, item.LocalPosition.Y + item.Rect.Upper - Content.Rect.Upper);
    }
}
