using System.Runtime.Intrinsics;

namespace Content.Music;

/// <summary>Fading sines: what strings, bars and pipes are made of.</summary>
public static class Ringing
{
    const float Silence = 2e-5f;

    /// <summary>Adds level · sin(2π · hertz · t + phase), falling to 1/e in the given seconds, to both sides.</summary>
    public static void Add(Tone note, float hertz, double seconds, float level, float left, float right, double phase = 0)
    {
        // Lanes are eight samples in a row; one turn of the pointer moves them all on by eight.
        const int lanes = 8;
        double angle = 2 * Math.PI * hertz / Tone.Rate, fade = Math.Exp(-1 / (seconds * Tone.Rate));
        Span<float> sines = stackalloc float[lanes], cosines = stackalloc float[lanes];
        for (int k = 0; k < lanes; k++)
        {
            double size = level * Math.Pow(fade, k);
            sines[k] = (float)(size * Math.Sin(phase + angle * k));
            cosines[k] = (float)(size * Math.Cos(phase + angle * k));
        }
        Vector256<float> x = Vector256.Create<float>(sines), y = Vector256.Create<float>(cosines);
        var cos = Vector256.Create((float)(Math.Cos(angle * lanes) * Math.Pow(fade, lanes)));
        var sin = Vector256.Create((float)(Math.Sin(angle * lanes) * Math.Pow(fade, lanes)));
        Vector256<float> toLeft = Vector256.Create(left), toRight = Vector256.Create(right);
        int audible = (int)Math.Min(note.Length, Math.Log(Math.Max(1, level / Silence)) * seconds * Tone.Rate);
        for (int i = 0; i + lanes <= audible; i += lanes)
        {
            (Vector256.LoadUnsafe(ref note.Left[i]) + x * toLeft).StoreUnsafe(ref note.Left[i]);
            (Vector256.LoadUnsafe(ref note.Right[i]) + x * toRight).StoreUnsafe(ref note.Right[i]);
            (x, y) = (x * cos + y * sin, y * cos - x * sin);
        }
    }
}
