namespace Tavit;

/// <summary>Places pictures on a sheet: beside each other on shelves as wide as the widest of them, and as many shelves beside as below each other.</summary>
public static class RectPacking
{
    public readonly record struct IntVector2(int X, int Y)
    {
        public static IntVector2 operator +(IntVector2 a, IntVector2 b) => new(a.X + b.X, a.Y + b.Y);

        public static IntVector2 operator -(IntVector2 a, IntVector2 b) => new(a.X - b.X, a.Y - b.Y);
    }

    /// <summary>Something of a size that wants a place.</summary>
    public sealed class IdentifiedRect<T>(T identifier, int width, int height)
    {
        public T Identifier { get; } = identifier;

        public int Width { get; } = width;

        public int Height { get; } = height;

        public IntVector2 Position { get; set; }
    }

    public sealed record PackResult<T>(IntVector2 Bounds, List<IdentifiedRect<T>> PackedRects);

    /// <summary>Moves the given ones to their places.</summary>
    public static PackResult<T> PackRects<T>(IEnumerable<IdentifiedRect<T>>? rects)
    {
        var left = (rects ?? []).OrderByDescending(rect => rect.Height).ThenByDescending(rect => rect.Width).ToList();
        if (left.Count == 0) return new(default, []);
        if (left.Count == 1) return new(new(left[0].Width, left[0].Height), left);

        int width = left.Max(rect => rect.Width);
        var shelves = new List<List<IdentifiedRect<T>>>();
        while (left.Count > 0) shelves.Add(FillShelf(width, left));
        int columns = (int)MathF.Ceiling(MathF.Sqrt(shelves.Count)), top = 0;
        foreach (var row in shelves.Chunk(columns))
        {
            for (int column = 0; column < row.Length; column++)
                foreach (var rect in row[column]) rect.Position += new IntVector2(width * column, top);
            top += row.Max(shelf => shelf[0].Height);
        }
        return new(new(width * columns, top), [.. shelves.SelectMany(shelf => shelf)]);
    }

    /// <summary>The first one is the highest; of the others those come along that still fit.</summary>
    static List<IdentifiedRect<T>> FillShelf<T>(int width, List<IdentifiedRect<T>> left)
    {
        int used = 0;
        var shelf = new List<IdentifiedRect<T>>();
        foreach (var rect in left)
        {
            if (used + rect.Width > width) continue;
            rect.Position = new(used, 0);
            used += rect.Width;
            shelf.Add(rect);
        }
        left.RemoveAll(shelf.Contains);
        return shelf;
    }
}
