using SkiaSharp;

namespace Content.Stage.Crowd;

/// <summary>
/// All spectators in all poses on one sheet, a row for each pose. Its colours are numbers: red says what something is, green and blue how much
/// light from the left and from the right meets it; above a half they are the thin edge of light round a figure. So anybody can be
/// mirrored, dressed and lit while the game runs.
/// </summary>
static class SpectatorSheet
{
    public const int CellWidth = 80, CellHeight = 128;
    const float PixelsPerMetre = 80;

    public static int Width => CellWidth * Spectator.All.Length;

    public static int Height => CellHeight * Stance.All.Length;

    public static byte[] Paint()
    {
        using var drawn = new SKBitmap(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(drawn))
        {
            canvas.Clear(SKColors.Transparent);
            for (int row = 0; row < Stance.All.Length; row++)
                for (int column = 0; column < Spectator.All.Length; column++)
                {
                    canvas.Save();
                    canvas.ClipRect(new(column * CellWidth + 1, row * CellHeight + 1, (column + 1) * CellWidth - 1, (row + 1) * CellHeight));
                    canvas.Translate((column + .5f) * CellWidth, (row + 1) * CellHeight);
                    canvas.Scale(PixelsPerMetre, -PixelsPerMetre);
                    new SpectatorPainter(canvas, Spectator.All[column], Stance.All[row]).Draw();
                    canvas.Restore();
                }
        }
        return Light(drawn);
    }

    static byte[] Light(SKBitmap drawn)
    {
        var from = drawn.Pixels;
        var to = new SKColor[from.Length];
        Parallel.For(0, Height, y =>
        {
            for (int x = 0; x < Width; x++) to[y * Width + x] = Light(from, x, y);
        });
        using var lit = new SKBitmap(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Unpremul)) { Pixels = to };
        using var png = lit.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }

    /// <summary>Half of each spectator is lit, softly parted at his middle.</summary>
    static SKColor Light(SKColor[] drawn, int x, int y)
    {
        int column = x / CellWidth, row = y / CellHeight;
        byte tone = ToneNear(drawn, x, y, column, row);
        float middle = (column + .5f) * CellWidth + Stance.All[row].Aside * PixelsPerMetre, aside = (x - middle) / (.11f * PixelsPerMetre);
        // No edge of light below the chest, or many people make stripes.
        float edge = .8f * Math.Clamp(((row + 1) * CellHeight - y) / PixelsPerMetre / .3f - 1.6f, 0, 1), body = .25f + .75f * tone / 255f;
        return new(tone, From(-1), From(1), drawn[y * Width + x].Alpha);

        byte From(int side)
        {
            float face = .5f * body * Soft(.5f + side * aside * 1.4f), open = 1 - .5f * Cover(side, -1) - .5f * Cover(2 * side, -2);
            return (byte)(255 * Math.Clamp(face + edge * Math.Clamp(open, 0, 1), 0, 1));
        }

        float Cover(int right, int lower) => At(drawn, x + right, y + lower, column, row).Alpha / 255f;
    }

    /// <summary>Tones go on a little under clear pixels, so that no dark line shines through where the sheet is read between them.</summary>
    static byte ToneNear(SKColor[] drawn, int x, int y, int column, int row)
    {
        for (int away = 0; away < 4; away++)
            foreach (var (right, lower) in ((int, int)[])[(away, 0), (-away, 0), (0, away), (0, -away)])
                if (At(drawn, x + right, y + lower, column, row) is { Alpha: > 0 } own) return own.Red;
        return 0;
    }

    static SKColor At(SKColor[] drawn, int x, int y, int column, int row) =>
        x / CellWidth != column || x < 0 || y < row * CellHeight || y >= (row + 1) * CellHeight ? SKColors.Transparent : drawn[y * Width + x];

    static float Soft(float t)
    {
        t = Math.Clamp(t, 0, 1);
        return t * t * (3 - 2 * t);
    }
}
