using SkiaSharp;

namespace Engine;

/// <summary>
/// What a <see cref="Graphic"/> draws itself with. Places are units from the rectangle's upper left corner, y downwards. The result is
/// kept until the graphic changes.
/// </summary>
public sealed class Brush
{
    readonly Atlas atlas;
    Quad[] quads = new Quad[64];

    internal Brush(Atlas atlas) => this.atlas = atlas;

    internal int Count { get; private set; }

    internal ReadOnlySpan<Quad> Quads => quads.AsSpan(0, Count);

    /// <summary>The one texture that the graphic shows instead of parts of the atlas.</summary>
    internal OwnTexture? Texture { get; private set; }

    /// <summary>Of the rectangle, in units.</summary>
    public Vector2 Size { get; private set; }

    /// <summary>Pixels per unit.</summary>
    public float Scale { get; private set; }

    /// <summary>Who is drawing; colour names may have a meaning of their own where it stands.</summary>
    Graphic Owner { get; set; } = null!;

    internal void Begin(Graphic owner, Vector2 size, float scale) => (Owner, Size, Scale, Count, Texture) = (owner, size, scale, 0, null);

    /// <summary>A colour by its name in the style sheet, or as "RRGGBB".</summary>
    public Color ColorOf(string paint) => StyleSheet.Current.ColorOf(paint, Owner.Object);

    /// <summary>A box with round corners.</summary>
    /// <param name="radii">Upper left, upper right, lower right, lower left; smaller where two would meet.</param>
    /// <param name="foot">The colour at the lower edge, when it isn't the same.</param>
    /// <param name="border">The width of the rim when the inside stays empty.</param>
    /// <param name="lean">Degrees to the right.</param>
    public void Box(Rect area, Color color, Vector4 radii = default, Color? foot = null, float border = 0, float lean = 0)
    {
        if (area.Width <= 0 || area.Height <= 0 || color.A <= 0 && (foot ?? color).A <= 0) return;
        var corners = Fit(radii, area.Size) * Scale;
        var (part, slices) = FindBox(corners, border * Scale);
        ref var quad = ref Next();
        float lent = MathF.Tan(lean * MathF.PI / 180) * area.Height * Scale / 2;
        Vector2 start = area.Min * Scale, end = start + area.Size * Scale;
        (quad.A, quad.B, quad.C, quad.D) = (new(start.X + lent, start.Y), new(end.X + lent, start.Y), new(end.X - lent, end.Y), new(start.X - lent, end.Y));
        quad.Source = new(part.X, part.Y, part.X + part.Width, part.Y + part.Height);
        quad.Slices = slices;
        (quad.Top, quad.Bottom) = (color.Packed, (foot ?? color).Packed);
        quad.IsHollow = border > 0;
        quad.IsPlain = corners == default && lean == 0;
    }

    /// <summary>A circle, or a share of it clockwise from the top with round ends.</summary>
    /// <param name="radius">To the middle of the line.</param>
    public void Arc(Vector2 center, float radius, float thickness, Color color, float share = 1)
    {
        share = Math.Clamp(share, 0, 1);
        if (share == 0 || color.A <= 0) return;
        // Short straight pieces; a texture across them makes both edges smooth.
        float across = thickness * Scale;
        int width = (int)MathF.Ceiling(across) + 2, pieces = Math.Max(3, (int)(MathF.Sqrt(radius * Scale) * 5 * share));
        var part = atlas.Drawing(DrawingKey.Of(("line", across)), width, 1, across, static (canvas, across) =>
        {
            using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
            float middle = (MathF.Ceiling(across) + 2) / 2;
            canvas.DrawRect(middle - across / 2, -1, across, 3, paint);
        });
        Vector2 middle = center * Scale, from = default;
        for (int i = 0; i <= pieces; i++)
        {
            var (sin, cos) = MathF.SinCos(share * 2 * MathF.PI * i / pieces);
            var to = new Vector2(sin, -cos);
            if (i > 0)
            {
                float inner = radius * Scale - width / 2f, outer = radius * Scale + width / 2f;
                ref var quad = ref Next();
                (quad.A, quad.B, quad.C, quad.D) = (middle + from * inner, middle + from * outer, middle + to * outer, middle + to * inner);
                quad.Source = new(part.X, part.Y + .5f, part.X + width, part.Y + .5f);
                quad.Top = quad.Bottom = color.Packed;
                quad.Kind = QuadKind.Free;
            }
            from = to;
        }
        if (share == 1) return;
        Dot(new(0, -1));
        Dot(from);

        void Dot(Vector2 direction)
        {
            var spot = center + direction * radius;
            Box(new(spot.X - thickness / 2, spot.Y - thickness / 2, thickness, thickness), color, new(thickness));
            quads[Count - 1].Kind = QuadKind.Free;
        }
    }

    /// <summary>A drawing whose middle is stretched to the size of an area.</summary>
    /// <param name="key">Tells whether it was drawn before.</param>
    /// <param name="picture">All that is drawn, in pixels from the area's corner as it is in the drawing.</param>
    /// <param name="room">The area's size in the drawing, in pixels.</param>
    /// <param name="slices">See <see cref="Quad.Slices"/>; a direction without any isn't stretched.</param>
    internal void Stretched<T>(object key, Rect area, Rect picture, Vector2 room, Vector4 slices, Color color, T state, Action<SKCanvas, T> draw)
    {
        if (color.A <= 0) return;
        // What is larger than the atlas is drawn smaller, too.
        float shrink = Math.Min(1, Atlas.LongestSide / Math.Max(picture.Width, picture.Height));
        var part = atlas.Drawing(key, (int)(picture.Width * shrink), (int)(picture.Height * shrink), (draw, state, shrink), static (canvas, of) =>
        {
            canvas.Scale(of.shrink);
            of.draw(canvas, of.state);
        });
        var size = picture.Size;
        if (slices.X > 0) size.X += area.Width * Scale - room.X;
        if (slices.Y > 0) size.Y += area.Height * Scale - room.Y;
        ref var quad = ref AddPart(part, area.Min * Scale + picture.Min, size, color);
        quad.Slices = slices;
    }

    /// <summary>Something that is drawn once for each size and then kept.</summary>
    /// <param name="key">With the size in pixels, it tells whether it was drawn before.</param>
    /// <param name="draw">Gets a canvas with one unit per unit, and the size.</param>
    /// <param name="share">How much of it is shown, from the left.</param>
    internal void Drawing<T>(object key, Rect area, Color color, T state, Action<SKCanvas, Vector2, T> draw, float share = 1)
    {
        if (color.A <= 0) return;
        var drawing = SizedDrawing<T>.Of(key, area.Size, Scale, state, draw);
        var part = atlas.Drawing(drawing.Key, drawing.Width, drawing.Height, drawing, static (canvas, drawing) => drawing.Draw(canvas));
        ref var quad = ref AddPart(part, area.Min * Scale, drawing.Pixels * new Vector2(share, 1), color);
        quad.Source.Z = quad.Source.X + drawing.Width * share;
    }

    /// <summary>One character's shape; its origin lies on the baseline.</summary>
    /// <param name="outline">How much it stands out on every side.</param>
    /// <param name="lean">The tangent of the angle.</param>
    internal void Glyph(Typeface face, ushort glyph, float size, Vector2 origin, Color color, float outline = 0, float lean = 0)
    {
        var place = origin * Scale;
        // Small type is drawn at quarters of a pixel, so that its rhythm is even; lines stand on whole pixels.
        float pixels = size * Scale, left = pixels < 48 ? MathF.Floor(place.X) : MathF.Round(place.X);
        int phase = pixels < 48 ? (int)((place.X - left) * 4) : 0;
        var part = atlas.Glyph(new(face, glyph, (int)MathF.Round(pixels * 16), (byte)phase, (short)MathF.Round(outline * 2 * Scale * 16), lean));
        if (part.Width > 0) AddPart(part, new(left + part.Left, MathF.Round(place.Y) + part.Top), new(part.Width, part.Height), color);
    }

    /// <summary>A texture of the graphic's own; nothing else is seen of the graphic then.</summary>
    /// <param name="aspect">Width ÷ height as it is meant to be seen.</param>
    internal void Picture(OwnTexture texture, Rect area, Color color, TextureFit fit, float? aspect = null)
    {
        Texture = texture;
        Vector2 size = new(texture.Texture.Width, texture.Texture.Height), cut = default;
        float wider = (aspect ?? size.X / size.Y) / (area.Width / area.Height);
        if (fit == TextureFit.Cover) cut = size * (wider > 1 ? new Vector2(1 - 1 / wider, 0) : new Vector2(0, 1 - wider)) / 2;
        else if (fit == TextureFit.Inside)
        {
            var shown = wider > 1 ? new Vector2(area.Width, area.Height / wider) : new Vector2(area.Width * wider, area.Height);
            area = new(area.Center.X - shown.X / 2, area.Center.Y - shown.Y / 2, shown.X, shown.Y);
        }
        ref var quad = ref AddPart(default, area.Min * Scale, area.Size * Scale, color);
        quad.Source = new(cut, size.X - cut.X, size.Y - cut.Y);
        quad.Kind = QuadKind.Box;
    }

    ref Quad AddPart(AtlasPart part, Vector2 corner, Vector2 size, Color color)
    {
        ref var quad = ref Next();
        (quad.A, quad.B, quad.C, quad.D) = (corner, corner + new Vector2(size.X, 0), corner + size, corner + new Vector2(0, size.Y));
        quad.Source = new(part.X, part.Y, part.X + part.Width, part.Y + part.Height);
        quad.Top = quad.Bottom = color.Packed;
        quad.Kind = QuadKind.Drawing;
        return ref quad;
    }

    /// <summary>Makes radii smaller where two would meet.</summary>
    internal static Vector4 Fit(Vector4 radii, Vector2 size)
    {
        float across = Math.Max(radii.X + radii.Y, radii.Z + radii.W), down = Math.Max(radii.X + radii.W, radii.Y + radii.Z);
        return radii * Math.Min(1, Math.Min(size.X / Math.Max(across, .001f), size.Y / Math.Max(down, .001f)));
    }

    /// <summary>The smallest box with these corners; its middle texel is stretched to any size.</summary>
    (AtlasPart Part, Vector4 Slices) FindBox(Vector4 radii, float border)
    {
        float least = MathF.Max(1, border);
        var slices = new Vector4(MathF.Ceiling(Math.Max(least, Math.Max(radii.X, radii.W))), MathF.Ceiling(Math.Max(least, Math.Max(radii.X, radii.Y))),
            MathF.Ceiling(Math.Max(least, Math.Max(radii.Y, radii.Z))), MathF.Ceiling(Math.Max(least, Math.Max(radii.Z, radii.W))));
        int width = (int)(slices.X + slices.Z) + 1, height = (int)(slices.Y + slices.W) + 1;
        var part = atlas.Drawing(DrawingKey.Of((radii, border)), width, height, (radii, border, width, height), static (canvas, of) =>
        {
            using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
            canvas.DrawBox(new(0, 0, of.width, of.height), of.radii, of.border, paint);
        });
        return (part, slices);
    }

    ref Quad Next()
    {
        if (Count == quads.Length) Array.Resize(ref quads, Count * 2);
        quads[Count] = default;
        return ref quads[Count++];
    }
}
