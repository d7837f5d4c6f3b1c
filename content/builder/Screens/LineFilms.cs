using SkiaSharp;

namespace Content.Screens;

/// <summary>
/// Light that runs through strips of lamps, four beats long. Red says which of a song's colours it has, alpha how bright it is.
/// </summary>
static class LineFilms
{
    public const int Width = 64, Height = 16, Columns = 8, Cells = 32;
    const int CellsPerBeat = 8;

    /// <param name="along">From 0 to 1, as <paramref name="across"/>.</param>
    /// <param name="share">How much of the film is over.</param>
    delegate (float Tone, float Light) Film(float along, float across, float beat, float share);

    static readonly Dictionary<string, Film> All = new()
    {
        // Four arches share the film: light comes towards the viewer, from one to the next in a quarter of a beat.
        ["Tunnel"] = static (_, across, beat, _) => (MathF.Floor(across * 4) % 2, .14f + .86f * Fading(beat + MathF.Floor(across * 4) / 4, 2.6f)),
        // Over a whole build it climbs from both feet of the arch to its top.
        ["Rise"] = static (along, _, _, share) => (1, MathF.Min(along, 1 - along) * 2 < share ? 1 : 0),
        // On every beat it shoots up from the feet.
        ["Shots"] = static (along, _, beat, _) => (MathF.Floor(beat) % 2, Fading(1 - Part(MathF.Min(along, 1 - along) * 1.6f - 1.2f * Part(beat)), 6)),
    };

    public static IEnumerable<string> Names => All.Keys;

    public static byte[] Draw(string name)
    {
        using var sheet = new SKBitmap(new SKImageInfo(Width * Columns, Height * Cells / Columns, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        var pixels = new SKColor[sheet.Width * sheet.Height];
        for (int cell = 0; cell < Cells; cell++)
            for (int y = 0; y < Height; y++)
                for (int x = 0; x < Width; x++)
                {
                    var (tone, light) = All[name]((x + .5f) / Width, 1 - (y + .5f) / Height, (float)cell / CellsPerBeat, cell / (Cells - 1f));
                    pixels[(cell / Columns * Height + y) * sheet.Width + cell % Columns * Width + x] =
                        new((byte)(128 + 127 * tone), 128, 0, (byte)(255 * Math.Clamp(light, 0, 1)));
                }
        sheet.Pixels = pixels;
        return sheet.ToPng();
    }

    static float Fading(float time, float speed) => MathF.Exp(-speed * Part(time));

    static float Part(float value) => value - MathF.Floor(value);
}
