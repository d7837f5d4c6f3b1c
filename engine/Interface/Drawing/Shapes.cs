using SkiaSharp;

namespace Engine;

/// <summary>Boxes as Skia knows them.</summary>
static class Shapes
{
    /// <param name="radii">Upper left, upper right, lower right, lower left.</param>
    public static SKRoundRect Box(Rect area, Vector4 radii)
    {
        var box = new SKRoundRect();
        box.SetRectRadii(new(area.X, area.Y, area.Right, area.Upper),
            [new(radii.X, radii.X), new(radii.Y, radii.Y), new(radii.Z, radii.Z), new(radii.W, radii.W)]);
        return box;
    }

    /// <param name="border">The width of the rim when the inside stays empty.</param>
    public static void DrawBox(this SKCanvas canvas, Rect area, Vector4 radii, float border, SKPaint paint)
    {
        using var box = Box(area, radii);
        if (border > 0)
        {
            box.Deflate(border / 2, border / 2);
            (paint.Style, paint.StrokeWidth) = (SKPaintStyle.Stroke, border);
        }
        canvas.DrawRoundRect(box, paint);
    }
}
