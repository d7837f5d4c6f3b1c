/*
 * Paints the backdrop of one sky as a WebP picture. Paint makes the bitmap and Draw lays the
 * layers from back to front: gradient, stars, clouds, far town, near town, trees, each covering
 * what lies behind it. The layers draw their chance from one generator in that order, so a change
 * in how many numbers one of them takes also alters the layers after it. Heights in metres become
 * rows through the constants taken from Measures.
 */
using Content.Cast;
using SkiaSharp;
using static Content.Stage.Measures;

namespace Content.Stage;

/// <summary>Colours of a backdrop.</summary>
/// <param name="Lights">Share of windows that shine.</param>
sealed record Sky(string Name, uint Top, uint Middle, uint Horizon, uint Cloud, uint CloudShade, uint FarCity, uint NearCity, uint Trees,
    float Clouds = 1, float Lights = 0, float Stars = 0)
{
    /// <summary>
    /// The names end the asset paths "Stage/Sky/…" under which StageRoom stores the pictures.
    /// Defaults mean clouds of full size, no lit windows and no stars.
    /// </summary>
    public static readonly Sky[] All =
    [
        new("Day", 0x2F8DEB, 0x6DBBF7, 0xD6EEFF, 0xF6FBFF, 0xC4DCF5, 0xB5D6F3, 0x9CC4EA, 0x6FB8A8),
        new("Night", 0x070B2E, 0x141A5C, 0x3B3FA0, 0x26307C, 0x1B2368, 0x1C2670, 0x121A54, 0x0C1340, .8f, .22f, 1),
        new("Evening", 0x6C86D8, 0xC3A8E0, 0xFFD9BF, 0xFFE9DF, 0xE0B8D4, 0xC7AEDC, 0xA795D0, 0x7C7FB8, .9f),
    ];
}

/// <summary>Draws sky, clouds, town and trees.</summary>
sealed class SkyPainter(Sky sky)
{
    /// <summary>
    /// The height spans the 50 m from -4 to 46, so a metre takes 1280 / 50 = 25.6 rows and the
    /// ground lies at 46 × 25.6, about row 1178.
    /// </summary>
    const int Width = 4096, Height = 1280;
    const float RowsPerMetre = Height / (BackdropTop - BackdropBottom);
    /// <summary>The row of the ground.</summary>
    const float Horizon = BackdropTop * RowsPerMetre;

    /// <summary>Left and right of the middle, where heads are: place across, height, size.</summary>
    static readonly (float X, float Y, float Size)[] Clouds =
    [
        (.431f, .60f, 1f), (.562f, .50f, 1.25f), (.332f, .66f, 1.35f), (.675f, .70f, 1.2f), (.464f, .30f, .7f), (.544f, .78f, .55f),
        (.442f, .81f, .5f), (.223f, .6f, 1.4f), (.777f, .42f, 1.5f),
    ];

    /// <summary>
    /// The fixed seed gives the same picture at every build. Each painter has its own generator,
    /// which lets several skies be painted at once.
    /// </summary>
    readonly Random random = new(11);

    public byte[] Paint()
    {
        using var bitmap = new SKBitmap(Width, Height);
        using (var canvas = new SKCanvas(bitmap)) Draw(canvas);
        using var data = bitmap.Encode(SKEncodedImageFormat.Webp, 92);
        return data.ToArray();
    }

    void Draw(SKCanvas canvas)
    {
        using var paint = new SKPaint { IsAntialias = true };
        // The blend starts a quarter of the way down, at about row 294, and has the middle colour
        // near row 780. Clamp keeps the top colour above it and the horizon's below the ground.
        paint.Shader = SKShader.CreateLinearGradient(new(0, Horizon * .25f), new(0, Horizon),
            [CastDrawing.Colour(sky.Top), CastDrawing.Colour(sky.Middle), CastDrawing.Colour(sky.Horizon)], [0, .55f, 1], SKShaderTileMode.Clamp);
        canvas.DrawRect(0, 0, Width, Height, paint);
        // The stars reuse this paint; with the gradient still set, their own colour would not
        // show.
        paint.Shader = null;
        for (int i = 0; i < 260 * sky.Stars; i++)
        {
            paint.Color = SKColors.White.WithAlpha((byte)random.Next(60, 210));
            canvas.DrawCircle(random.Next(Width), random.Next((int)(Horizon * .8f)), .8f + (float)random.NextDouble() * 1.3f, paint);
        }
        // The y of a cloud is its flat base, as a share of the way down to the ground.
        foreach (var (x, y, size) in Clouds) DrawCloud(canvas, x * Width, y * Horizon, size * 78 * sky.Clouds);
        DrawTown(canvas, sky.FarCity, 4.5f, 12, .5f);
        DrawTown(canvas, sky.NearCity, 3, 8.5f, 1);
        DrawTrees(canvas);
    }

    /// <summary>Two tones like the characters: a shaded body, and the same body shifted up and to the light.</summary>
    void DrawCloud(SKCanvas canvas, float x, float y, float size)
    {
        using var builder = new SKPathBuilder();
        builder.AddRoundRect(new SKRoundRect(new(x - size * 1.9f, y - size * .42f, x + size * 1.9f, y), size * .2f));
        for (int i = 0; i < 9; i++)
        {
            // t runs from -1 to 1 across nine puffs. Their radius is largest in the middle, .72 of
            // the size, and .30 at the ends, each varied by up to 15 percent.
            float t = i / 8f * 2 - 1, radius = size * (.30f + .42f * (1 - t * t)) * (.85f + .3f * (float)random.NextDouble());
            builder.AddCircle(x + t * size * 1.5f, y - radius * .75f, radius);
        }
        using var body = builder.Detach();
        using var paint = new SKPaint { IsAntialias = true, Color = CastDrawing.Colour(sky.CloudShade) };
        canvas.Save();
        // The puffs hang a quarter of their radius below y; this cuts them to a flat base.
        canvas.ClipRect(new(x - size * 3, 0, x + size * 3, y));
        canvas.DrawPath(body, paint);
        // The clip is set before the shift, so the light copy stays inside the body and leaves a
        // shaded rim at the lower right. Restore undoes both.
        canvas.ClipPath(body, antialias: true);
        canvas.Translate(-size * .14f, -size * .26f);
        paint.Color = CastDrawing.Colour(sky.Cloud);
        canvas.DrawPath(body, paint);
        canvas.Restore();
    }

    void DrawTown(SKCanvas canvas, uint colour, float lowest, float highest, float windows)
    {
        using var paint = new SKPaint();
        for (float x = 0; x < Width;)
        {
            // The power favours low houses: a draw of .5 becomes about .33, which gives a far
            // house 7 m instead of 8.25.
            float width = random.Next(26, 74), height = (lowest + (highest - lowest) * MathF.Pow((float)random.NextDouble(), 1.6f)) * RowsPerMetre;
            paint.Color = CastDrawing.Colour(colour);
            canvas.DrawRect(x, Horizon - height, width - 3, height, paint);
            // A sky without lights takes no random numbers here. At night a window shines with a
            // chance of .22 in the near town and .11 in the far one.
            if (sky.Lights > 0)
                for (float wx = x + 5; wx < x + width - 9; wx += 8)
                    for (float wy = Horizon - height + 7; wy < Horizon - 60; wy += 10)
                        if (random.NextDouble() < sky.Lights * windows)
                        {
                            paint.Color = new(255, 214, 150, (byte)random.Next(70, 200));
                            canvas.DrawRect(wx, wy, 3.5f, 4.5f, paint);
                        }
            x += width;
        }
    }

    void DrawTrees(SKCanvas canvas)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = CastDrawing.Colour(sky.Trees) };
        // Crowns of radius 24 every 17 pixels overlap, so no gap shows between them.
        for (int x = 0; x < Width; x += 17) canvas.DrawCircle(x, Horizon - 78 - random.Next(0, 26), 24, paint);
        canvas.DrawRect(0, Horizon - 82, Width, Height, paint);
    }
}
