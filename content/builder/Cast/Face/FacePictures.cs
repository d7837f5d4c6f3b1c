using SkiaSharp;

namespace Content.Cast;

/// <summary>The painted parts of a face: iris, the lights on it, and the blush of the cheeks.</summary>
static class FacePictures
{
    const int Size = 512;

    public static CastDrawing Iris(FaceDesign face) => new(Size, Size, canvas =>
    {
        using var paint = new SKPaint { IsAntialias = true };
        SKColor dark = CastDrawing.Colour(face.IrisDark), light = CastDrawing.Colour(face.Iris);
        Oval(256, 256, 196, 238, Mix(dark, new(20, 8, 24), .6f));
        Shade(30, 490, [dark, dark, light, Mix(light, SKColors.White, .55f)], [0, .3f, .68f, 1]);
        canvas.DrawOval(256, 258, 176, 218, paint);

        canvas.Save();
        using (var oval = new SKPathBuilder())
        {
            oval.AddOval(new SKRect(80, 40, 432, 476));
            using var clip = oval.Detach();
            canvas.ClipPath(clip, antialias: true);
        }
        // A second, brighter crescent at the bottom makes the eye look wet.
        var glow = Mix(light, SKColors.White, .7f);
        paint.Shader = SKShader.CreateRadialGradient(new(256, 440), 190, [glow.WithAlpha(235), glow.WithAlpha(0)], SKShaderTileMode.Clamp);
        canvas.DrawOval(256, 430, 170, 90, paint);
        paint.Shader = null;
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 5;
        paint.Color = Mix(dark, light, .4f).WithAlpha(120);
        for (int i = 0; i < 22; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 22);
            canvas.DrawLine(256 + cos * 92, 262 + sin * 122, 256 + cos * 150, 262 + sin * 190, paint);
        }
        paint.Style = SKPaintStyle.Fill;
        // The upper lid throws a shadow on the eyeball.
        Shade(20, 215, [new(26, 10, 30, 235), new(26, 10, 30, 0)], [0, 1]);
        canvas.DrawRect(0, 0, Size, 220, paint);
        canvas.Restore();
        Oval(256, 262, 74, 104, Mix(dark, new(16, 4, 18), .7f));

        void Oval(float x, float y, float rx, float ry, SKColor colour)
        {
            paint.Shader = null;
            paint.Color = colour;
            canvas.DrawOval(x, y, rx, ry, paint);
        }

        void Shade(float top, float bottom, SKColor[] colours, float[] stops)
        {
            paint.Color = SKColors.White;
            paint.Shader = SKShader.CreateLinearGradient(new(0, top), new(0, bottom), colours, stops, SKShaderTileMode.Clamp);
        }
    });

    /// <summary>Covers the same square as the iris.</summary>
    public static CastDrawing Lights() => new(Size, Size, canvas =>
    {
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        canvas.DrawOval(186, 150, 62, 74, paint);
        paint.Color = SKColors.White.WithAlpha(235);
        canvas.DrawOval(336, 372, 28, 34, paint);
        paint.Color = SKColors.White.WithAlpha(200);
        canvas.DrawOval(300, 120, 16, 18, paint);
    });

    /// <summary>For a face seen from the front: see <see cref="HeadShape.OnCheeks"/>. Its strength is up to the face's mood.</summary>
    public static CastDrawing Blush() => new(256, 256, canvas =>
    {
        using var paint = new SKPaint { IsAntialias = true };
        foreach (float side in (float[])[-1, 1])
        {
            canvas.Save();
            canvas.Translate(128 + side * 4.9f * 16, 256 - 6.7f * 16);
            canvas.Scale(1, .62f);
            SKColor colour = new(255, 112, 104, 255);
            paint.Shader = SKShader.CreateRadialGradient(new(0, 0), 30, [colour, colour.WithAlpha(0)], SKShaderTileMode.Clamp);
            canvas.DrawCircle(0, 0, 30, paint);
            canvas.Restore();
        }
    });

    static SKColor Mix(SKColor a, SKColor b, float t) => new(Channel(a.Red, b.Red, t), Channel(a.Green, b.Green, t), Channel(a.Blue, b.Blue, t));

    static byte Channel(byte a, byte b, float t) => (byte)(a + (b - a) * t);
}
