/*
 * Sets children in a single row or column, the axis being chosen by IsUpright. Arrange adds up
 * lengths and gaps, lets FitTo resize the rectangle along that axis, and then moves a running
 * place from child to child. Across the line each child is aligned by itself.
 */
namespace Engine;

/// <summary>Children one after the other.</summary>
public abstract class LineLayout : Layout
{
    [Authored] public float Spacing { get; set; }

    /// <summary>Children get the full size across the line.</summary>
    [Authored] public bool Stretches { get; set; }

    private protected abstract bool IsUpright { get; }

    protected override void Arrange(List<RectTransform> items)
    {
        bool upright = IsUpright;
        float needed = Spacing * Math.Max(0, items.Count - 1);
        foreach (var item in items) needed += upright ? item.Size.Y : item.Size.X;
        Vector2 start = new(Padding.X, Padding.Y), end = new(Padding.Z, Padding.W);
        // Both components carry the sum, but FitTo takes only the one along the line.
        FitTo(new Vector2(needed) + start + end, upright);
        var room = Rectangle.Size - start - end;
        float place = upright ? start.Y + Math.Max(0, room.Y - needed) * Align.Y : start.X + Math.Max(0, room.X - needed) * Align.X;
        foreach (var item in items)
        {
            // Changes only the size across, so needed stays right; free and Put below read the new
            // size.
            if (Stretches) item.Size = upright ? item.Size with { X = room.X } : item.Size with { Y = room.Y };
            var free = (room - item.Size) * Align;
            if (upright) Put(item, start.X + free.X, place); else Put(item, place, start.Y + free.Y);
            place += (upright ? item.Size.Y : item.Size.X) + Spacing;
        }
    }
}

/// <summary>Children side by side.</summary>
public sealed class HorizontalLayout : LineLayout
{
    private protected override bool IsUpright => false;
}

/// <summary>Children below each other.</summary>
public sealed class VerticalLayout : LineLayout
{
    private protected override bool IsUpright => true;
}
