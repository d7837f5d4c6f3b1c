using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Engine;

/// <summary>A glyph as it lies in the atlas: sizes in 1/16 pixel, the start's fraction in quarters of a pixel.</summary>
readonly record struct GlyphKey(Typeface Face, ushort Glyph, int Size, byte Phase, short Stroke, float Lean);

/// <summary>One weight of one typeface.</summary>
sealed class Typeface
{
    readonly SKFont measure;
    readonly float boldness;

    /// <param name="boldness">How much wider strokes get, in sizes of the type, where the face has no weight of its own for it.</param>
    public Typeface(SKTypeface drawn, float boldness)
    {
        Drawn = drawn;
        this.boldness = boldness;
        measure = new(drawn, 1000);
        // Shaping reads the file's bytes for as long as it lives, and the blob gives them up after that.
        var stream = drawn.OpenStream(out int index);
        using var blob = stream.ToHarfBuzzBlob();
        using var face = new Face(blob, index);
        Shaping = new(face);
        Shaping.SetFunctionsOpenType();
        Shaping.GetScale(out int scale, out _);
        Units = scale;
    }

    public SKTypeface Drawn { get; }

    public Font Shaping { get; }

    /// <summary>Units of the shaping font in one size of the type.</summary>
    public float Units { get; }

    public bool Has(int codepoint) => measure.GetGlyph(codepoint) != 0;

    /// <summary>The glyph's shape in pixels around its origin on the baseline.</summary>
    public SKPath Outline(in GlyphKey key)
    {
        using var font = new SKFont(Drawn, key.Size / 16f) { Hinting = SKFontHinting.None, Subpixel = true, SkewX = -key.Lean };
        var path = font.GetGlyphPath(key.Glyph) ?? new SKPath();
        float stroke = boldness * font.Size + key.Stroke / 16f;
        if (stroke > 0 && !path.IsEmpty)
        {
            using var paint = new SKPaint { Style = SKPaintStyle.StrokeAndFill, StrokeWidth = stroke, StrokeJoin = SKStrokeJoin.Round };
            var thick = paint.GetFillPath(path);
            path.Dispose();
            path = thick;
        }
        if (key.Phase != 0) path.Offset(key.Phase / 4f, 0);
        return path;
    }
}
