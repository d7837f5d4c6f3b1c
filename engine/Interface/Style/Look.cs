using SkiaSharp;

namespace Engine;

/// <summary>
/// A drawing made of parts that fit themselves to any rectangle. Its parts are painted into one picture, as small as stretching its middle
/// allows, because every layer less is a layer that need not be drawn in each frame.
/// </summary>
sealed class Look(IReadOnlyList<LookPart> parts, IReadOnlyDictionary<string, string> paints) : Sprite
{
    /// <summary>Pictures of more pixels would fill the atlas; stretching a middle that saves fewer costs more than it brings.</summary>
    const int MostPixels = 400_000, LeastSaved = 100;

    static readonly List<(LookPart Part, Color Color, Color Foot)> Layers = [];

    public IReadOnlyList<LookPart> Parts { get; } = parts;

    /// <summary>Colours that the parts call by names of their own: the same shape comes in several kinds.</summary>
    public IReadOnlyDictionary<string, string> Paints { get; } = paints;

    /// <summary>Some parts lie on others when it is drawn.</summary>
    public bool HasLayers { get; } = parts.Count > 1 && parts.Any(p => p.IsLive);

    readonly record struct PictureKey(IReadOnlyList<LookPart> Parts, int First, int Width, int Height, ulong Colors);

    internal override void Draw(Brush brush, Rect area, in SpriteUse use)
    {
        for (int i = 0; i < Parts.Count;)
        {
            int first = i;
            Layers.Clear();
            do
            {
                var part = Parts[i++];
                if (part.BelongsTo(area.Size)) Layers.Add((part, ColorOf(part.Paint, brush), ColorOf(part.Foot, brush)));
            }
            while (i < Parts.Count && !Parts[first].IsLive && !Parts[i].IsLive);
            if (Parts[first].IsLive || !TryPaint(brush, area, use.Tint, first)) DrawLayers(brush, area, use);
        }
    }

    Color ColorOf(string paint, Brush brush) => brush.ColorOf(Paints.GetValueOrDefault(paint, paint));

    static void DrawLayers(Brush brush, Rect area, in SpriteUse use)
    {
        foreach (var (part, color, foot) in Layers) part.Draw(brush, part.PlaceIn(area, 1), color.Times(use.Tint), foot.Times(use.Tint), use.Share);
    }

    /// <returns>False when the picture would be too large and the parts can do without one.</returns>
    bool TryPaint(Brush brush, Rect area, Color tint, int first)
    {
        ulong colors = 14695981039346656037;
        foreach (var (_, color, foot) in Layers) colors = ((colors ^ color.Packed) * 1099511628211 ^ foot.Packed) * 1099511628211;
        Layers.RemoveAll(static l => l.Color.A <= 0 && l.Foot.A <= 0);
        if (Layers.Count == 0 || area.Width <= 0 || area.Height <= 0) return true;
        var (left, right, width) = Shorten(isAcross: true, area.Size, brush.Scale);
        var (top, bottom, height) = Shorten(isAcross: false, area.Size, brush.Scale);
        var room = new Rect(0, 0, width, height);
        Vector2 least = default, most = room.Size;
        foreach (var (part, _, _) in Layers)
        {
            var around = part.Around(OnPixels(part.PlaceIn(room, brush.Scale)));
            (least, most) = (Vector2.Min(least, around.Min), Vector2.Max(most, around.Min + around.Size));
        }
        int x = (int)MathF.Floor(least.X), y = (int)MathF.Floor(least.Y), wide = (int)MathF.Ceiling(most.X) - x, high = (int)MathF.Ceiling(most.Y) - y;
        if (wide * high > MostPixels && Layers.TrueForAll(static l => l.Part.CanStandAlone)) return false;
        var slices = new Vector4(
            left > 0 ? left - x : 0, top > 0 ? top - y : 0,
            right > 0 ? right + wide + x - width : 0, bottom > 0 ? bottom + high + y - height : 0);
        brush.Stretched(DrawingKey.Of(new PictureKey(Parts, first, width, height, colors)), area, new(x, y, wide, high), room.Size, slices, tint,
            (room, brush.Scale, x, y), static (canvas, of) =>
            {
                canvas.Translate(-of.x, -of.y);
                foreach (var (part, color, foot) in Layers) Paint(canvas, part, OnPixels(part.PlaceIn(of.room, of.Scale)), of.Scale, color, foot);
            });
        return true;
    }

    /// <summary>The size in pixels with a middle of one pixel, when every part allows it, and what lies before and behind that.</summary>
    static (int Near, int Far, int Length) Shorten(bool isAcross, Vector2 size, float scale)
    {
        int whole = Math.Max(1, (int)MathF.Round((isAcross ? size.X : size.Y) * scale));
        float near = 1, far = 1;
        foreach (var (part, _, _) in Layers)
        {
            if (part.Ends(isAcross, size) is not { } ends) return (0, 0, whole);
            (near, far) = (Math.Max(near, ends.Near), Math.Max(far, ends.Far));
        }
        int before = (int)MathF.Ceiling(near * scale), behind = (int)MathF.Ceiling(far * scale);
        return before + 1 + behind < whole - LeastSaved ? (before, behind, before + 1 + behind) : (0, 0, whole);
    }

    static void Paint(SKCanvas canvas, LookPart part, Rect place, float scale, Color color, Color foot)
    {
        using var paint = new SKPaint { Color = ToSkia(color), IsAntialias = true };
        if (color != foot)
            paint.Shader = SKShader.CreateLinearGradient(new(0, place.Y), new(0, place.Upper), [ToSkia(color), ToSkia(foot)], SKShaderTileMode.Clamp);
        canvas.Save();
        part.Draw(canvas, place, scale, paint);
        canvas.Restore();
    }

    static Rect OnPixels(Rect place)
    {
        float x = MathF.Round(place.X), y = MathF.Round(place.Y);
        return new(x, y, Math.Max(1, MathF.Round(place.Right) - x), Math.Max(1, MathF.Round(place.Upper) - y));
    }

    static SKColor ToSkia(Color color) =>
        new((byte)(color.R * 255 + .5f), (byte)(color.G * 255 + .5f), (byte)(color.B * 255 + .5f), (byte)(color.A * 255 + .5f));
}
