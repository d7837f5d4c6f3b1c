using System.Globalization;

namespace Engine;

/// <summary>
/// A rectangle of the interface. Anchors are shares of the parent's rectangle, from its lower left corner; a rectangle without a parent
/// of its kind lies on the <see cref="Canvas"/>. Sizes and places are worked out when they are asked for.
/// </summary>
public sealed class RectTransform : Transform
{
    Vector2 anchorMin = new(.5f), anchorMax = new(.5f), pivot = new(.5f), anchoredPosition, sizeDelta, offset;
    float depth;

    [Authored] public Vector2 AnchorMin { get => anchorMin; set => Set(ref anchorMin, value); }

    [Authored] public Vector2 AnchorMax { get => anchorMax; set => Set(ref anchorMax, value); }

    /// <summary>
    /// The point, as a share of the own size, that the anchored position places and that turns and scales leave alone. Choosing another one leaves
    /// the rectangle where it is.
    /// </summary>
    [Authored]
    public Vector2 Pivot
    {
        get => pivot;
        set
        {
            anchoredPosition += (value - pivot) * sizeDelta;
            Set(ref pivot, value);
        }
    }

    /// <summary>From the anchors' point to the pivot.</summary>
    [Authored] public Vector2 AnchoredPosition { get => anchoredPosition; set => Place(ref anchoredPosition, value); }

    /// <summary>The size, or what it has more than the distance of its anchors.</summary>
    [Authored] public Vector2 SizeDelta { get => sizeDelta; set => Set(ref sizeDelta, value); }

    /// <summary>How far a movement has carried the rectangle from its place: clips slide things in from an offset to zero.</summary>
    [Authored] public Vector2 Offset { get => offset; set => Place(ref offset, value); }

    /// <summary>
    /// "24,24 420x128": the upper left corner from the parent's upper left corner, and the size. "R424" counts to the left edge from the
    /// right, "M-450" from the middle; in the second number "B" and "M" count from the bottom and the middle.
    /// </summary>
    [Authored]
    string? At
    {
        get => null;
        set
        {
            if (value != null) PlaceAt(value);
        }
    }

    /// <summary>"left,top,right,bottom": the parent's rectangle without these margins; "0" for all of it.</summary>
    [Authored]
    string? Fill
    {
        get => null;
        set
        {
            if (value == null) return;
            float[] margins = [.. value.Split(',').Select(part => float.Parse(part, CultureInfo.InvariantCulture))];
            if (margins.Length == 1) margins = [margins[0], margins[0], margins[0], margins[0]];
            if (margins.Length != 4) throw new FormatException("One or four margins are needed.");
            (anchorMin, anchorMax) = (Vector2.Zero, Vector2.One);
            SetEdges(margins[0], margins[1], margins[2], margins[3]);
        }
    }

    public Vector2 Size
    {
        get => sizeDelta + Stretched;
        set => SizeDelta = value - Stretched;
    }

    /// <summary>What the anchors give of the parent's size.</summary>
    Vector2 Stretched => anchorMax == anchorMin ? default : (anchorMax - anchorMin) * Surrounding.Size;

    /// <summary>Changes the size and leaves the edges, or the middle, that the anchors hold where they are.</summary>
    public void Resize(Vector2 wanted)
    {
        var more = wanted - Size;
        if (more == default) return;
        Size = wanted;
        AnchoredPosition += more * (pivot - (anchorMin + anchorMax) / 2);
    }

    /// <summary>In its own space: the pivot is at zero, y grows upwards.</summary>
    public Rect Rect
    {
        get
        {
            // Asked for once: the size may have to be asked for all the way up.
            var size = Size;
            return new(-pivot.X * size.X, -pivot.Y * size.Y, size.X, size.Y);
        }
    }

    /// <summary>What the anchors count from.</summary>
    Rect Surrounding => Parent is RectTransform above ? above.Rect : new(-Canvas.Width / 2, -Canvas.Height / 2, Canvas.Width, Canvas.Height);

    public override Vector3 LocalPosition
    {
        get
        {
            var point = AnchorPoint + anchoredPosition + offset;
            return new(point, depth);
        }
        set
        {
            depth = value.Z;
            Place(ref anchoredPosition, new Vector2(value.X, value.Y) - AnchorPoint - offset);
        }
    }

    Vector2 AnchorPoint
    {
        get
        {
            var around = Surrounding;
            return around.Min + around.Size * (anchorMin + (anchorMax - anchorMin) * pivot);
        }
    }

    /// <summary>True when a point of the interface lies inside.</summary>
    public bool Contains(Vector2 point) => Rect.Contains(ToLocal(point));

    public Vector2 ToLocal(Vector2 point)
    {
        var local = ToLocalPoint(new(point, Position.Z));
        return new(local.X, local.Y);
    }

    void PlaceAt(string text)
    {
        string[] parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        string[] corner = parts[0].Split(','), wanted = parts.Length == 2 ? parts[1].Split('x', '×') : [];
        if (parts.Length > 2 || corner.Length != 2 || wanted.Length is not (0 or 2)) throw new FormatException("Write it as \"R424,586 400x140\".");
        var (x, across) = Read(corner[0], 'R', 0, 1);
        var (y, up) = Read(corner[1], 'B', 1, 0);
        anchorMin = anchorMax = new(across, up);
        if (wanted.Length == 2) sizeDelta = new(Number(wanted[0]), Number(wanted[1]));
        anchoredPosition = new(x + sizeDelta.X * pivot.X, -y - sizeDelta.Y * (1 - pivot.Y));
        Resized();

        static (float Distance, float Anchor) Read(string text, char far, float near, float end) =>
            text[0] == far ? (-Number(text[1..]), end) : text[0] == 'M' ? (Number(text[1..]), .5f) : (Number(text), near);

        static float Number(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);
    }

    void SetEdges(float left, float top, float right, float bottom)
    {
        sizeDelta = new(-left - right, -top - bottom);
        anchoredPosition = new(left * (1 - pivot.X) - right * pivot.X, bottom * (1 - pivot.Y) - top * pivot.Y);
        Resized();
    }

    void Set(ref Vector2 member, Vector2 value)
    {
        if (member == value) return;
        member = value;
        Resized();
    }

    void Place(ref Vector2 member, Vector2 value)
    {
        if (member == value) return;
        member = value;
        Moved();
    }

    /// <summary>Everything below hangs on the size, so all of it has moved.</summary>
    void Resized()
    {
        Moved();
        Interface.Change();
    }

    /// <summary>The canvas has another size than when this was last looked at.</summary>
    internal void Refit()
    {
        if (Parent is RectTransform above) above.Refit(); else Resized();
    }

    protected override void OnMoved() => Interface.Change();

    protected override void OnChildrenChanged() => Interface.Change();
}
