namespace Tavit;

/// <summary>Lays out what stands in rows. Places grow to the right and downwards.</summary>
public static class GUIUtilities
{
    public const float ScrollBarWidth = 16, UISpacing = 8, ButtonHeight = 24;
    /// <summary>The size of the element that takes what the others leave.</summary>
    public const float ElementAutoSize = -1;

    public static Rect GetPaddedFullWidthButtonRect(float containerWidth, float height, float padding) =>
        new(UISpacing, UISpacing, containerWidth - 2 * padding, height);

    public static Rect ExpandRect(Rect rect, float expandAmount) =>
        new(rect.X - expandAmount, rect.Y - expandAmount, rect.Width + 2 * expandAmount, rect.Height + 2 * expandAmount);

    /// <summary>Of each element, when all are equal.</summary>
    public static float GetAutoElementSize(float containerSize, float spacing, int itemCount) =>
        itemCount < 1 ? 0 : (containerSize - (itemCount - 1) * spacing) / itemCount;

    /// <param name="minimumSize">Of the element with <see cref="ElementAutoSize"/>.</param>
    public static List<Rect> GetRowElementRects(Rect containerRect, float spacing, IEnumerable<float> elementSizes, float minimumSize)
    {
        float[] sizes = [.. elementSizes];
        int auto = Array.FindIndex(sizes, size => size < 0);
        if (auto >= 0) sizes[auto] = Math.Max(minimumSize, containerRect.Width - (sizes.Length - 1) * spacing - (sizes.Sum() - sizes[auto]));
        var rects = new List<Rect>();
        float x = containerRect.X;
        foreach (float size in sizes)
        {
            rects.Add(containerRect with { X = x, Width = size });
            x += size + spacing;
        }
        return rects;
    }
}
