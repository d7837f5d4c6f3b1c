using SkiaSharp;

namespace Content.Cast;

/// <summary>The pictures printed on shirts.</summary>
static class Emblems
{
    const int Size = 512;
    const float Centimetres = 20, Middle = 118.5f;

    /// <summary>Where the picture lies on the chest. Front and back part at the sides and on the shoulders, far from it: a triangle that
    /// reached over both would show all of it at once.</summary>
    public static Vector2 OnChest(Vector3 p) => new(.5f + p.X / Centimetres, p.Z > -1 ? .5f + (p.Y - Middle) / Centimetres : 5);

    public static CastDrawing Draw(Emblem emblem, KitColours kit) => new(Size, Size, canvas =>
    {
        using var paint = new SKPaint { IsAntialias = true, StrokeWidth = 22, StrokeCap = SKStrokeCap.Round };
        SKColor accent = CastDrawing.Colour(kit.Accent), second = CastDrawing.Colour(kit.Second);
        switch (emblem)
        {
            case Emblem.Sun: Sun(canvas, paint, accent, second); break;
            case Emblem.Peaks: Peaks(canvas, paint, accent, second); break;
            case Emblem.Bolt: Polygon(canvas, paint, accent, 300, 60, 150, 280, 246, 280, 206, 450, 372, 212, 270, 212, 340, 60); break;
            case Emblem.Moon: Moon(canvas, paint, accent, second); break;
            case Emblem.Waves: Waves(canvas, paint, accent, second); break;
            case Emblem.Kite: Kite(canvas, paint, accent, second); break;
        }
    });

    static void Polygon(SKCanvas canvas, SKPaint paint, SKColor colour, params float[] xy)
    {
        using var outline = new SKPathBuilder();
        outline.AddPoly([.. Enumerable.Range(0, xy.Length / 2).Select(i => new SKPoint(xy[2 * i], xy[2 * i + 1]))]);
        using var path = outline.Detach();
        paint.Style = SKPaintStyle.Fill;
        paint.Color = colour;
        canvas.DrawPath(path, paint);
    }

    static void Sun(SKCanvas canvas, SKPaint paint, SKColor accent, SKColor second)
    {
        canvas.Save();
        canvas.ClipRect(new(0, 0, 512, 292));
        paint.Color = accent;
        canvas.DrawCircle(256, 292, 104, paint);
        for (int i = 0; i < 7; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.PI * (i + .5f) / 7);
            canvas.DrawLine(256 - cos * 138, 292 - sin * 138, 256 - cos * 192, 292 - sin * 192, paint);
        }
        canvas.Restore();
        paint.Color = second;
        for (int i = 0; i < 3; i++) canvas.DrawLine(90 + i * 44, 322 + i * 40, 422 - i * 44, 322 + i * 40, paint);
    }

    static void Peaks(SKCanvas canvas, SKPaint paint, SKColor accent, SKColor second)
    {
        Polygon(canvas, paint, second, 60, 370, 190, 150, 320, 370);
        Polygon(canvas, paint, accent, 180, 370, 330, 90, 470, 370);
        Polygon(canvas, paint, SKColors.White, 330, 90, 284, 176, 318, 160, 336, 190, 356, 158, 374, 178);
    }

    static void Moon(SKCanvas canvas, SKPaint paint, SKColor accent, SKColor second)
    {
        paint.Color = accent;
        canvas.DrawCircle(236, 250, 132, paint);
        // A second disc takes away what is no moon.
        paint.BlendMode = SKBlendMode.Clear;
        canvas.DrawCircle(300, 214, 118, paint);
        paint.BlendMode = SKBlendMode.SrcOver;
        paint.Color = second;
        foreach (var (x, y, radius) in ((float, float, float)[])[(292, 196, 26), (366, 250, 16), (346, 128, 13)])
            canvas.DrawCircle(x, y, radius, paint);
    }

    static void Waves(SKCanvas canvas, SKPaint paint, SKColor accent, SKColor second)
    {
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 24;
        for (int i = 0; i < 4; i++)
        {
            using var wave = new SKPathBuilder();
            wave.MoveTo(60, 160 + i * 62);
            for (int k = 0; k < 3; k++) wave.RCubicTo(45, -62, 88, -62, 131, 0);
            using var path = wave.Detach();
            paint.Color = i % 2 == 0 ? accent : second;
            canvas.DrawPath(path, paint);
        }
    }

    static void Kite(SKCanvas canvas, SKPaint paint, SKColor accent, SKColor second)
    {
        Polygon(canvas, paint, accent, 256, 50, 390, 210, 256, 400, 122, 210);
        Polygon(canvas, paint, second, 256, 50, 390, 210, 256, 210);
        Polygon(canvas, paint, second, 256, 400, 122, 210, 256, 210);
        paint.Color = accent;
        paint.StrokeWidth = 12;
        canvas.DrawLine(256, 400, 300, 490, paint);
    }
}
