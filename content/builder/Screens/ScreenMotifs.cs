using SkiaSharp;

namespace Content.Screens;

/// <summary>
/// What a song is about, for the stage's screens: rows of one small drawing (content/shows/motifs.txt) that move with the beat. After four beats
/// every place looks as in the beginning.
/// </summary>
static class ScreenMotifs
{
    const int Rows = 2, Columns = 3;
    const float Cell = (float)ScreenPatterns.Height / Rows;
    /// <summary>Of its place.</summary>
    const float Size = .86f;

    /// <summary>Places to the right and up from where it belongs.</summary>
    readonly record struct Pose(float Right, float Up, float Degrees = 0, float Size = 1);

    /// <param name="jump">Beats, but each is over almost as soon as it begins.</param>
    delegate Pose Move(int column, int row, float beat, float jump);

    static readonly Move
        Rise = static (column, _, _, jump) => new(0, jump / 2 + column * .5f),
        Fall = static (column, _, beat, _) => new(0, column * .5f - beat / 2, 8 * Swing(beat + column)),
        March = static (_, _, beat, jump) => new(jump / 2, .1f * MathF.Abs(MathF.Sin(beat * MathF.PI))),
        Pass = static (_, row, beat, _) => new(row % 2 == 0 ? beat / 2 : -beat / 2, 0),
        Roll = static (_, row, _, jump) => row % 2 == 0 ? new(jump / 2, 0, jump * 90) : new(-jump / 2, 0, jump * -90),
        Spin = static (column, row, _, jump) => new(row * .5f, 0, ((column + row) % 2 == 0 ? 90 : -90) * jump),
        Flip = static (_, row, _, jump) => new(row * .5f, 0, 180 * jump),
        Rock = static (column, row, beat, _) => new(row * .5f, 0, 16 * Swing(beat + 2 * (column + row))),
        Bounce = static (column, row, beat, _) => new(row * .5f, (column + row + (int)beat) % 2 == 0 ? .2f * MathF.Sin(beat % 1 * MathF.PI) : 0),
        Strike = static (column, row, beat, _) => new(row * .5f, 0, 0, (column + row + (int)beat) % 2 == 0 ? .75f + .4f * MathF.Exp(-3 * (beat % 1)) : .75f);

    static readonly Dictionary<string, Move> All = new()
    {
        ["Sneakers"] = March, ["Envelopes"] = Pass, ["Bolts"] = Strike, ["Wheels"] = Roll, ["Trams"] = Pass, ["Rockets"] = Rise, ["Pins"] = Flip,
        ["Lemons"] = Spin, ["Cones"] = Rock, ["Cups"] = Bounce, ["Loose"] = Spin, ["Parade"] = March, ["Umbrellas"] = Fall, ["Pillows"] = Bounce,
        ["Marbles"] = Rise, ["Runners"] = March, ["Anchors"] = Rock, ["Moons"] = Rock, ["Laundry"] = Rock,
    };

    public const string Texts = "content/shows/motifs.txt";

    public static IEnumerable<string> Names => All.Keys;

    static float Swing(float beat) => MathF.Sin(beat * MathF.PI / 2);

    /// <exception cref="FormatException">A movement has no drawing.</exception>
    public static byte[] Draw(string name)
    {
        var drawing = Pictures.PictureDrawing.Read(Repository.PathOf(Texts))
            .FirstOrDefault(drawing => drawing.Name.Equals(name, StringComparison.OrdinalIgnoreCase))
            ?? throw new FormatException($"{Texts} has no \"{name}\".");
        using var motif = drawing.Draw(_ => throw new KeyNotFoundException("Motifs contain no others."));
        return ScreenPatterns.DrawSheet((beat, jump) =>
        {
            var cell = new SKBitmap(new SKImageInfo(ScreenPatterns.Width, ScreenPatterns.Height, SKColorType.Rgba8888, SKAlphaType.Opaque));
            using var canvas = new SKCanvas(cell);
            canvas.Clear(SKColors.Black);
            // Some wait outside for their turn.
            for (int row = 0; row < Rows + 4; row++)
                for (int column = 0; column < Columns + 4; column++) Put(canvas, motif, column, row, All[name](column, row, beat, jump));
            return (x, y) => cell.GetPixel(x, y).Red / 255f;
        });
    }

    static void Put(SKCanvas canvas, SKImage motif, int column, int row, Pose pose)
    {
        using var place = new SKAutoCanvasRestore(canvas);
        canvas.Translate((column - 1.5f + Around(pose.Right)) * Cell, (row - 1.5f - Around(pose.Up)) * Cell);
        canvas.RotateDegrees(pose.Degrees);
        canvas.Scale(pose.Size * Size * Cell / motif.Width);
        canvas.DrawImage(motif, -motif.Width / 2f, -motif.Height / 2f, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));

        // All of them are alike, so a drawing that has gone as far as two places may as well begin anew.
        static float Around(float way) => way % 2;
    }
}
