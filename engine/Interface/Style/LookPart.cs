using System.Globalization;
using SkiaSharp;

namespace Engine;

/// <summary>
/// One shape of a <see cref="Look"/>. Edges count inwards from the rectangle's. With a width, one edge or none says where the shape stands;
/// with neither it stands in the middle. The same holds for the height.
/// </summary>
abstract class LookPart
{
    [Authored] protected string paint = "white";
    [Authored] float? left, top, right, bottom, width, height;
    /// <summary>The part is only drawn on rectangles of at least, or at most, this size.</summary>
    [Authored] float fromWidth, fromHeight, toHeight = float.PositiveInfinity;
    /// <summary>The part shows how full a gauge is.</summary>
    [Authored] protected bool isGauge;

    public void Draw(Brush brush, Rect area, in LookUse use)
    {
        if (area.Width < fromWidth || area.Height < fromHeight || area.Height > toHeight) return;
        var (x, wide) = Stretch(left, right, width, area.Width);
        var (y, high) = Stretch(top, bottom, height, area.Height);
        DrawIn(brush, new(area.X + x, area.Y + y, wide, high), use);
    }

    protected abstract void DrawIn(Brush brush, Rect area, in LookUse use);

    /// <summary>One radius for all corners, or four from the upper left one on.</summary>
    protected static Vector4 Corners(float[] radius) => radius.Length switch
    {
        0 => default, 1 => new(radius[0]), 4 => new(radius), _ => throw new FormatException("A box has one radius or four."),
    };

    static (float Start, float Length) Stretch(float? near, float? far, float? length, float whole) => length is not { } given
        ? (near ?? 0, whole - (near ?? 0) - (far ?? 0))
        : (near ?? (far is { } end ? whole - end - given : (whole - given) / 2), given);
}

/// <summary>A box: filled, with a second colour at its foot, or only its rim.</summary>
sealed class BoxPart : LookPart
{
    [Authored] string? foot;
    [Authored] float[] radius = [];
    [Authored] float border, lean;

    protected override void DrawIn(Brush brush, Rect area, in LookUse use)
    {
        if (isGauge)
        {
            // A round end stays round until the very beginning.
            float least = Math.Min(area.Height, area.Width);
            if (use.Share <= 0) return;
            area = area with { Width = least + (area.Width - least) * Math.Min(1, use.Share) };
        }
        brush.Box(area, use.ColorOf(paint, brush), Corners(radius), foot == null ? null : use.ColorOf(foot, brush), border, lean);
    }
}

/// <summary>Slanted stripes, the track's lanes, cut to a box.</summary>
sealed class LanesPart : LookPart
{
    [Authored] float[] radius = [];
    /// <summary>Where the first one meets the lower edge.</summary>
    [Authored] float first;
    [Authored] float pitch = 16, thickness = 7, lean = 9;
    [Authored] int count = 3;

    protected override void DrawIn(Brush brush, Rect area, in LookUse use) =>
        brush.Drawing(this, area, use.ColorOf(paint, brush), this, static (canvas, size, part) => part.Draw(canvas, size));

    void Draw(SKCanvas canvas, Vector2 size)
    {
        using var box = new SKRoundRect();
        var radii = Corners(radius);
        box.SetRectRadii(new(0, 0, size.X, size.Y), [new(radii.X, radii.X), new(radii.Y, radii.Y), new(radii.Z, radii.Z), new(radii.W, radii.W)]);
        canvas.ClipRoundRect(box, antialias: true);
        using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = thickness };
        // Somewhat longer than the box, so that no end is seen.
        float slope = MathF.Tan(lean * MathF.PI / 180), more = thickness;
        for (int i = 0; i < count; i++)
        {
            float foot = first + i * pitch;
            canvas.DrawLine(foot - more * slope, size.Y + more, foot + (size.Y + more) * slope, -more, paint);
        }
    }
}

/// <summary>Circles that spread from a point, counted from the upper right corner, and grow fainter.</summary>
sealed class RingsPart : LookPart
{
    [Authored] Vector2 center;
    [Authored] float first = 260, pitch = 112, thickness = 5, fading = .065f;
    [Authored] int count = 12;

    protected override void DrawIn(Brush brush, Rect area, in LookUse use)
    {
        var color = use.ColorOf(paint, brush);
        for (int i = 0; i < count; i++)
            brush.Arc(new(area.Right - center.X, area.Y + center.Y), first + i * pitch, thickness, color.WithAlpha(color.A * (1 - i * fading)));
    }
}

/// <summary>A ring, or as much of it as the gauge is full.</summary>
sealed class ArcPart : LookPart
{
    [Authored] float thickness = 15;

    protected override void DrawIn(Brush brush, Rect area, in LookUse use) =>
        brush.Arc(area.Center, (Math.Min(area.Width, area.Height) - thickness) / 2, thickness, use.ColorOf(paint, brush), isGauge ? use.Share : 1);
}

/// <summary>
/// Free lines and shapes on a grid of 48, in SVG's notation. "|" stands between pieces; "F" before a path fills it, "c x y r" is a circle
/// and "f x y r" a filled one.
/// </summary>
sealed class PathPart : LookPart
{
    [Authored] string path = "";
    /// <summary>In units of the grid; the margin lies around it.</summary>
    [Authored] float stroke = 5, grid = 48, margin;

    public PathPart() { }

    public PathPart(string path) => this.path = path;

    protected override void DrawIn(Brush brush, Rect area, in LookUse use)
    {
        // The grid stays square; strokes may stand out by their own width.
        float unit = Math.Min(area.Width, area.Height) / (grid + 2 * margin), side = unit * (grid + 2 * stroke);
        var corner = area.Center - new Vector2(side / 2);
        brush.Drawing((path, stroke, grid), new(corner.X, corner.Y, side, side), use.ColorOf(paint, brush), this,
            static (canvas, size, part) => part.Draw(canvas, size.X / (part.grid + 2 * part.stroke)));
    }

    void Draw(SKCanvas canvas, float unit)
    {
        canvas.Scale(unit);
        canvas.Translate(stroke, stroke);
        using var line = new SKPaint
        {
            Color = SKColors.White, IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = stroke, StrokeCap = SKStrokeCap.Round,
            StrokeJoin = SKStrokeJoin.Round,
        };
        using var full = new SKPaint { Color = SKColors.White, IsAntialias = true };
        foreach (string piece in path.Split('|'))
        {
            if (piece[0] is 'c' or 'f')
            {
                float[] n = [.. piece[1..].Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(part => float.Parse(part, CultureInfo.InvariantCulture))];
                canvas.DrawCircle(n[0], n[1], n[2], piece[0] == 'c' ? line : full);
                continue;
            }
            using var shape = SKPath.ParseSvgPathData(piece.TrimStart('F')) ?? throw new FormatException($"\"{piece}\" is no path.");
            if (piece[0] == 'F') canvas.DrawPath(shape, full);
            if (piece[0] != 'F' || stroke > 0) canvas.DrawPath(shape, line);
        }
    }
}
