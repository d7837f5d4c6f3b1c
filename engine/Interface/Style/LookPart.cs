using System.Globalization;
using SkiaSharp;

namespace Engine;

/// <summary>
/// One shape of a <see cref="Look"/>. Edges count inwards from the rectangle's. With a width, one edge or none says where the shape stands;
/// with neither it stands in the middle. The same holds for the height.
/// </summary>
abstract class LookPart
{
    [Authored] string paint = "white";
    /// <summary>The colour at the lower edge, when it isn't the same.</summary>
    [Authored] string? foot;
    [Authored] float? left, top, right, bottom, width, height;
    /// <summary>The part is only drawn on rectangles of at least, or at most, this size.</summary>
    [Authored] float fromWidth, fromHeight, toHeight = float.PositiveInfinity;
    /// <summary>The part shows how full a gauge is.</summary>
    [Authored] protected bool isGauge;

    public string Paint => paint;

    public string Foot => foot ?? paint;

    /// <summary>It changes too often, or is too large, to be kept as a picture.</summary>
    public virtual bool IsLive => isGauge;

    public bool BelongsTo(Vector2 size) => size.X >= fromWidth && size.Y >= fromHeight && size.Y <= toHeight;

    /// <summary>Where it stands in an area.</summary>
    /// <param name="unit">What the authored numbers are worth there.</param>
    public Rect PlaceIn(Rect area, float unit)
    {
        var (x, wide) = Stretch(left * unit, right * unit, width * unit, area.Width);
        var (y, high) = Stretch(top * unit, bottom * unit, height * unit, area.Height);
        return new(area.X + x, area.Y + y, wide, high);
    }

    /// <summary>
    /// How far from the left and the right edge the part reaches before it is the same all the way; from the upper and the lower one when asked for
    /// the height. Null when it never is, and so can't be stretched.
    /// </summary>
    public (float Near, float Far)? Ends(bool isAcross, Vector2 size)
    {
        var (near, far, length) = isAcross ? (left, right, width) : (top, bottom, height);
        if (length is { } given) return near is { } start ? (start + given, 0) : far is { } end ? (0, end + given) : null;
        return Corner(isAcross, PlaceIn(new(0, 0, size.X, size.Y), 1).Size) is { } corner ? ((near ?? 0) + corner, (far ?? 0) + corner) : null;
    }

    /// <summary>The same, from the part's own edges.</summary>
    protected virtual float? Corner(bool isAcross, Vector2 size) => null;

    /// <summary>All that it covers, in the unit of its place.</summary>
    public virtual Rect Around(Rect place) => place;

    /// <summary>Draws it into the picture of its look.</summary>
    public abstract void Draw(SKCanvas canvas, Rect place, float unit, SKPaint paint);

    /// <summary>Draws it by itself. Parts that can't aren't asked to.</summary>
    public virtual void Draw(Brush brush, Rect place, Color color, Color foot, float share) => throw new NotSupportedException();

    /// <summary>True when <see cref="Draw(Brush, Rect, Color, Color, float)"/> works.</summary>
    public virtual bool CanStandAlone => false;

    /// <summary>One radius for all corners, or four from the upper left one on.</summary>
    protected static Vector4 Corners(float[] radius) => radius.Length switch
    {
        0 => default, 1 => new(radius[0]), 4 => new(radius), _ => throw new FormatException("A box has one radius or four."),
    };

    static (float Start, float Length) Stretch(float? near, float? far, float? length, float whole) => length is not { } given
        ? (near ?? 0, whole - (near ?? 0) - (far ?? 0))
        : (near ?? (far is { } end ? whole - end - given : (whole - given) / 2), given);
}

/// <summary>A box: filled, or only its rim.</summary>
sealed class BoxPart : LookPart
{
    [Authored] float[] radius = [];
    [Authored] float border;
    /// <summary>Degrees to the right.</summary>
    [Authored] float lean;

    public override bool CanStandAlone => true;

    float Slope => MathF.Tan(lean * MathF.PI / 180);

    protected override float? Corner(bool isAcross, Vector2 size)
    {
        if (!isAcross && (lean != 0 || Foot != Paint)) return null;
        var radii = Brush.Fit(Corners(radius), size);
        return Math.Max(border, Math.Max(Math.Max(radii.X, radii.Y), Math.Max(radii.Z, radii.W))) + MathF.Abs(Slope) * size.Y;
    }

    public override Rect Around(Rect place)
    {
        float more = MathF.Abs(Slope) * place.Height / 2;
        return new(place.X - more, place.Y, place.Width + 2 * more, place.Height);
    }

    public override void Draw(SKCanvas canvas, Rect place, float unit, SKPaint paint)
    {
        var center = place.Center;
        canvas.Translate(center.X, center.Y);
        canvas.Skew(-Slope, 0);
        canvas.Translate(-center.X, -center.Y);
        canvas.DrawBox(place, Brush.Fit(Corners(radius) * unit, place.Size), border * unit, paint);
    }

    public override void Draw(Brush brush, Rect place, Color color, Color foot, float share)
    {
        // A round end stays round until the very beginning.
        float least = Math.Min(place.Height, place.Width);
        if (isGauge) place = place with { Width = share <= 0 ? 0 : least + (place.Width - least) * Math.Min(1, share) };
        brush.Box(place, color, Corners(radius), foot, border, lean);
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

    public override void Draw(SKCanvas canvas, Rect place, float unit, SKPaint paint)
    {
        using var box = Shapes.Box(place, Brush.Fit(Corners(radius) * unit, place.Size));
        canvas.ClipRoundRect(box, antialias: true);
        (paint.Style, paint.StrokeWidth) = (SKPaintStyle.Stroke, thickness * unit);
        // Somewhat longer than the box, so that no end is seen.
        float slope = MathF.Tan(lean * MathF.PI / 180), more = thickness * unit;
        for (int i = 0; i < count; i++)
        {
            float start = place.X + (first + i * pitch) * unit;
            canvas.DrawLine(start - more * slope, place.Upper + more, start + (place.Height + more) * slope, place.Y - more, paint);
        }
    }
}

/// <summary>Circles that spread from a point, counted from the upper right corner, and grow fainter.</summary>
sealed class RingsPart : LookPart
{
    [Authored] Vector2 center;
    [Authored] float first = 260, pitch = 112, thickness = 5, fading = .065f;
    [Authored] int count = 12;

    public override bool IsLive => true;

    public override bool CanStandAlone => true;

    public override void Draw(SKCanvas canvas, Rect place, float unit, SKPaint paint) => throw new NotSupportedException();

    public override void Draw(Brush brush, Rect place, Color color, Color foot, float share)
    {
        for (int i = 0; i < count; i++)
            brush.Arc(new(place.Right - center.X, place.Y + center.Y), first + i * pitch, thickness, color.WithAlpha(color.A * (1 - i * fading)));
    }
}

/// <summary>A ring, or as much of it as the gauge is full.</summary>
sealed class ArcPart : LookPart
{
    [Authored] float thickness = 15;

    public override bool CanStandAlone => true;

    public override void Draw(SKCanvas canvas, Rect place, float unit, SKPaint paint)
    {
        (paint.Style, paint.StrokeWidth) = (SKPaintStyle.Stroke, thickness * unit);
        canvas.DrawCircle(place.Center.X, place.Center.Y, (Math.Min(place.Width, place.Height) - thickness * unit) / 2, paint);
    }

    public override void Draw(Brush brush, Rect place, Color color, Color foot, float share) =>
        brush.Arc(place.Center, (Math.Min(place.Width, place.Height) - thickness) / 2, thickness, color, isGauge ? share : 1);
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

    /// <summary>Strokes on the grid's edge stand out.</summary>
    public override Rect Around(Rect place)
    {
        float more = Math.Min(place.Width, place.Height) / (grid + 2 * margin) * stroke;
        return new(place.X - more, place.Y - more, place.Width + 2 * more, place.Height + 2 * more);
    }

    public override void Draw(SKCanvas canvas, Rect place, float unit, SKPaint full)
    {
        // The grid stays square.
        float step = Math.Min(place.Width, place.Height) / (grid + 2 * margin);
        canvas.Translate(place.Center.X - grid / 2 * step, place.Center.Y - grid / 2 * step);
        canvas.Scale(step);
        using var line = full.Clone();
        (line.Style, line.StrokeWidth, line.StrokeCap, line.StrokeJoin) = (SKPaintStyle.Stroke, stroke, SKStrokeCap.Round, SKStrokeJoin.Round);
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
