using SkiaSharp;

namespace Content.Cast;

/// <summary>A picture drawn with vectors: written into packs, and read by the renderer.</summary>
sealed class CastDrawing
{
    readonly Vector4[] pixels;

    public int Width { get; }
    public int Height { get; }
    public byte[] Png { get; }

    public CastDrawing(int width, int height, Action<SKCanvas> draw)
    {
        (Width, Height) = (width, height);
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Clear(SKColors.Transparent);
            draw(canvas);
        }
        using var data = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        Png = data.ToArray();
        pixels = [.. bitmap.Pixels.Select(p => new Vector4(p.Red, p.Green, p.Blue, p.Alpha) / 255)];
    }

    public Vector4 this[int x, int y] => pixels[y * Width + x];

    /// <summary>Between pixels; transparent outside. v = 1 is the top.</summary>
    public Vector4 Sample(Vector2 at)
    {
        float x = at.X * Width - .5f, y = (1 - at.Y) * Height - .5f;
        if (x < -1 || y < -1 || x > Width || y > Height) return default;
        int left = (int)MathF.Floor(x), top = (int)MathF.Floor(y);
        var upper = Vector4.Lerp(Pixel(left, top), Pixel(left + 1, top), x - left);
        var lower = Vector4.Lerp(Pixel(left, top + 1), Pixel(left + 1, top + 1), x - left);
        return Vector4.Lerp(upper, lower, y - top);
    }

    /// <summary>Outside, the colour of the edge without its cover: clear pixels must not darken the rim.</summary>
    Vector4 Pixel(int x, int y)
    {
        var colour = this[Math.Clamp(x, 0, Width - 1), Math.Clamp(y, 0, Height - 1)];
        return x < 0 || y < 0 || x >= Width || y >= Height ? colour with { W = 0 } : colour;
    }

    public static SKColor Colour(uint hex) => new((byte)(hex >> 16), (byte)(hex >> 8), (byte)hex);
}
