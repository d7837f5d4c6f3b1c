using SkiaSharp;

namespace Engine;

/// <summary>A drawing in one size.</summary>
/// <param name="Key">Tells whether the atlas has it.</param>
/// <param name="Width">In texels; what is larger than the atlas is drawn smaller and stretched.</param>
/// <param name="Pixels">The size in which it is shown.</param>
/// <param name="Size">The same in units.</param>
readonly record struct SizedDrawing<T>(object Key, int Width, int Height, Vector2 Pixels, Vector2 Size, T State, Action<SKCanvas, Vector2, T> Paint)
{
    public static SizedDrawing<T> Of(object key, Vector2 size, float scale, T state, Action<SKCanvas, Vector2, T> paint)
    {
        var pixels = Vector2.Max(new(MathF.Round(size.X * scale), MathF.Round(size.Y * scale)), Vector2.One);
        float shrink = Math.Min(1, Atlas.LongestSide / Math.Max(pixels.X, pixels.Y));
        int width = Math.Max(1, (int)(pixels.X * shrink)), height = Math.Max(1, (int)(pixels.Y * shrink));
        return new(DrawingKey.Of((key, width, height)), width, height, pixels, size, state, paint);
    }

    public void Draw(SKCanvas canvas)
    {
        canvas.Scale(Width / Size.X, Height / Size.Y);
        Paint(canvas, Size, State);
    }
}
