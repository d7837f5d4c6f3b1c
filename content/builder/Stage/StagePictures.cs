/*
 * Draws small pictures in memory and returns their encoded bytes. The methods don't depend on one
 * another and keep no state between calls; StageRoom calls them and gives the results their asset
 * names. Four of them paint shapes and gradients through CastDrawing, while Mist computes its
 * tones pixel by pixel and encodes the bitmap itself. Their measures are tied to their use: cells
 * must match the parts cut from them, and repeated pictures must join at the edges.
 */
using Content.Cast;
using SkiaSharp;

namespace Content.Stage;

/// <summary>Painted things of track and stands.</summary>
static class StagePictures
{
    /// <summary>Strokes of the digits 1 to 9 on a grid of 2 × 4, cut out like stencils.</summary>
    static readonly string[] Digits =
    [
        "10 14", "00 20 22 02 04 24", "00 20 24 04,02 22", "00 02 22,20 24", "20 00 02 22 24 04", "20 00 04 24 22 02", "00 20 14",
        "00 20 24 04 00,02 22", "22 02 00 20 24 04",
    ];

    public static byte[] LaneNumbers()
    {
        const int cell = 128;
        return new CastDrawing(cell * Digits.Length, cell, canvas =>
        {
            using var paint = new SKPaint
            {
                IsAntialias = true, Color = SKColors.White, Style = SKPaintStyle.Stroke, StrokeWidth = 17, StrokeJoin = SKStrokeJoin.Round,
            };
            // Digit n fills cell n - 1. A comma begins a new stroke, a space the next point.
            for (int i = 0; i < Digits.Length; i++)
                foreach (string stroke in Digits[i].Split(','))
                {
                    // A point is written as column and row. In the 2, which has i = 1, "24" lands
                    // at x = 128 + 38 + 2 × 26 = 218 and y = 18 + 4 × 23 = 110. With half the
                    // stroke's width added, the digits still keep clear of the neighbouring cells.
                    SKPoint[] points = [.. stroke.Split(' ').Select(p => new SKPoint(i * cell + 38 + (p[0] - '0') * 26, 18 + (p[1] - '0') * 23))];
                    using var builder = new SKPathBuilder();
                    // Left open, as closing would join the last point to the first and make a
                    // triangle of the 7.
                    builder.AddPoly(points, close: false);
                    using var path = builder.Detach();
                    canvas.DrawPath(path, paint);
                }
        }).Png;
    }

    /// <summary>One of the many that make a screen. It is repeated, so it ends in the dark.</summary>
    public static byte[] Lamp() => new CastDrawing(32, 32, canvas =>
    {
        // White reaches 9.6 pixels from the middle and has fallen to dark grey at 15.2. Clamp
        // fills the corners with that grey, so neighbouring lamps meet in one tone.
        SKColor[] colors = [SKColors.White, SKColors.White, new(0x28, 0x28, 0x28)];
        using var light = SKShader.CreateRadialGradient(new(16, 16), 16, colors, [0, .6f, .95f], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light };
        canvas.DrawRect(0, 0, 32, 32, paint);
    }).Png;

    /// <summary>Under a sole, round a foot, and under hips: see <see cref="StageRoom"/> for their places.</summary>
    public static byte[] SoftShadows()
    {
        // The order of these cells is fixed by the sprites "CharacterShadows" in StageRoom, which
        // cut them out at x = 0, 64 and 128.
        const int size = 64;
        return new CastDrawing(size * 3, size, canvas =>
        {
            // How far from the middle they begin to fade.
            foreach (var (i, full) in new[] { .5f, .1f, 0 }.Index())
            {
                var middle = new SKPoint((i + .5f) * size, size / 2);
                SKColor[] colors = [SKColors.White, SKColors.White, SKColors.White.WithAlpha(90), SKColors.White.WithAlpha(0)];
                // The radius of 30.7 ends inside the half cell of 32, so nothing spills into the
                // next shadow. With full = .5 the stops are 0, .5, .75 and 1; with 0 the fading
                // starts at the middle.
                using var shader = SKShader.CreateRadialGradient(middle, size * .48f, colors, [0, full, (1 + full) / 2, 1], SKShaderTileMode.Clamp);
                using var paint = new SKPaint { Shader = shader };
                canvas.DrawRect(i * size, 0, size, size, paint);
            }
        }).Png;
    }

    /// <summary>A low sun with a soft rim, and haze before its foot.</summary>
    public static byte[] Sun()
    {
        const int size = 256;
        return new CastDrawing(size, size, canvas =>
        {
            var middle = new SKPoint(size / 2, size / 2);
            // The halo goes first and the disc over it. It still has some strength at the disc's
            // rim, 79 pixels out, and is gone at 128.
            using var glow = SKShader.CreateRadialGradient(
                middle, size / 2, [SKColors.White.WithAlpha(120), SKColors.White.WithAlpha(40), SKColors.White.WithAlpha(0)],
                [.5f, .7f, 1], SKShaderTileMode.Clamp);
            using var halo = new SKPaint { Shader = glow };
            canvas.DrawRect(0, 0, size, size, halo);
            // Runs from near the disc's top to near its foot, where an alpha of 110 lets what lies
            // behind show through.
            using var fading = SKShader.CreateLinearGradient(
                new(0, size * .22f), new(0, size * .8f), [SKColors.White, SKColors.White.WithAlpha(110)], SKShaderTileMode.Clamp);
            using var disc = new SKPaint { Shader = fading, IsAntialias = true };
            canvas.DrawCircle(middle, size * .31f, disc);
        }).Png;
    }

    /// <summary>Soft clouds whose edges fit together, for everything that drifts.</summary>
    public static byte[] Mist()
    {
        const int size = 128;
        var random = new Random(11);
        double[,] light = new double[size, size];
        // Adds four grids of 3, 6, 12 and 24 cells, each with half the weight of the one before.
        for (int cells = 3, octave = 0; octave < 4; cells *= 2, octave++)
        {
            double[,] corners = new double[cells, cells];
            for (int i = 0; i < cells * cells; i++) corners[i / cells, i % cells] = random.NextDouble();
            for (int i = 0; i < size * size; i++)
            {
                double x = (double)(i % size) / size * cells, y = (double)(i / size) / size * cells;
                // The last cell takes its far corners from the first: at pixel 127 of the coarsest
                // grid x is 2.98, so left is 2 and right is 0. This makes opposite edges fit.
                int left = (int)x, top = (int)y, right = (left + 1) % cells, bottom = (top + 1) % cells;
                double across = Smooth(x - left), down = Smooth(y - top);
                double upper = double.Lerp(corners[left, top], corners[right, top], across),
                    lower = double.Lerp(corners[left, bottom], corners[right, bottom], across);
                // The weights 1, 1/2, 1/4 and 1/8 add up to 1.875; dividing by that keeps the sum
                // between 0 and 1, as the conversion to a byte needs.
                light[i % size, i / size] += double.Lerp(upper, lower, down) / (1 << octave) / 1.875;
            }
        }
        using var picture = new SKBitmap(size, size);
        var colors = new SKColor[size * size];
        for (int i = 0; i < colors.Length; i++)
        {
            byte tone = (byte)(255 * light[i % size, i / size]);
            colors[i] = new(tone, tone, tone);
        }
        picture.Pixels = colors;
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();

        // Flat at 0 and 1, so the borders of the cells don't show as creases: .25 gives .156, .5
        // stays .5.
        static double Smooth(double share) => share * share * (3 - 2 * share);
    }
}
