namespace Engine;

/// <summary>
/// Places the active children of its object; those that fill the rectangle, such as grounds, are left alone. Every frame it looks whether sizes
/// or children have changed and else does nothing.
/// </summary>
public abstract class Layout : Component
{
    static readonly List<Layout> Active = [];
    static readonly List<RectTransform> Items = [];
    int arranged;

    /// <summary>Left, top, right, bottom.</summary>
    [Authored] public Vector4 Padding { get; set; }

    /// <summary>Where the children stand when there is more room than they need: 0 left and top, 0.5 middle, 1 right and bottom.</summary>
    [Authored] public Vector2 Align { get; set; }

    /// <summary>The rectangle takes the size of what it holds, in the direction in which that grows.</summary>
    [Authored] public bool FitsContent { get; set; }

    /// <summary>It fits its content, but never gets smaller than its parent: a few things in a list that scrolls can then stand in its middle.</summary>
    [Authored] public bool FillsParent { get; set; }

    public RectTransform Rectangle => (RectTransform)Transform;

    protected internal override void OnEnabled()
    {
        Active.Add(this);
        arranged = 0;
    }

    protected internal override void OnDisabled() => Active.Remove(this);

    Vector2 LeastSize => FillsParent && Transform.Parent is RectTransform above ? above.Size : default;

    /// <summary>Places everything now, for callers that need to know where things are before the next picture.</summary>
    public void Rebuild()
    {
        Collect();
        Arrange(Items);
        arranged = Fingerprint();
    }

    /// <summary>An inner one may change the size of an outer one's child, so it goes on until all are content.</summary>
    internal static void RefreshAll()
    {
        bool anyChanged = true;
        for (int round = 0; anyChanged && round < 8; round++)
        {
            anyChanged = false;
            for (int i = Active.Count - 1; i >= 0; i--) anyChanged |= Active[i].Renew();
        }
    }

    /// <param name="items">The children to place, in their order.</param>
    protected abstract void Arrange(List<RectTransform> items);

    /// <summary>Gives the rectangle the size that its content needs, if it shall have that.</summary>
    /// <param name="isDown">Another child makes the content higher, not wider.</param>
    private protected void FitTo(Vector2 needed, bool isDown)
    {
        if (!FitsContent && !FillsParent) return;
        Vector2 size = Rectangle.Size, wanted = Vector2.Max(needed, LeastSize);
        Rectangle.Resize(isDown ? size with { Y = wanted.Y } : size with { X = wanted.X });
    }

    /// <summary>Puts a child's upper left corner at a place, counted from the rectangle's.</summary>
    protected static void Put(RectTransform item, float x, float y)
    {
        item.AnchorMin = item.AnchorMax = new(0, 1);
        item.AnchoredPosition = new(x + item.Size.X * item.Pivot.X, -y - item.Size.Y * (1 - item.Pivot.Y));
    }

    bool Renew()
    {
        Collect();
        if (Fingerprint() == arranged) return false;
        Arrange(Items);
        arranged = Fingerprint();
        return true;
    }

    void Collect()
    {
        Items.Clear();
        for (int i = 0; i < Transform.Children.Count; i++)
            if (Transform.Children[i] is RectTransform item && item.Object.Active && item.AnchorMin == item.AnchorMax) Items.Add(item);
    }

    int Fingerprint()
    {
        var hash = new HashCode();
        hash.Add(Rectangle.Size);
        hash.Add(LeastSize);
        foreach (var item in Items)
        {
            hash.Add(item.Size);
            hash.Add(System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(item));
        }
        return hash.ToHashCode();
    }
}
