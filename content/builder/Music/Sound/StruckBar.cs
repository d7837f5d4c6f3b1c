using static System.MathF;

namespace Content.Music;

/// <summary>A vibrating mode of a struck bar: frequency ratio, level, seconds to 1/e.</summary>
public readonly record struct Mode(float Ratio, float Level, float Decay);

/// <summary>Glockenspiel, marimba, vibraphone, kalimba: a few fading sines and the click of the mallet.</summary>
public sealed record StruckBar(params Mode[] Modes) : Instrument
{
    public float Mallet { get; init; } = .1f;
    public float Release { get; init; } = .3f;

    public override float Tail => Release;

    public override void Play(Tone note)
    {
        float shorter = Pow(440 / note.Hertz, .4f);                                 // small bars ring shorter
        float hardness = .35f + .65f * note.Velocity;                               // a hard stroke wakes the overtones
        foreach (var (ratio, level, decay) in Modes)
            if (note.Hertz * ratio < 16000) Ringing.Add(note, note.Hertz * ratio, decay * shorter, level * (ratio == 1 ? 1 : hardness), 1, 1);
        var click = new SweptFilter();
        click.Tune(Math.Clamp(note.Hertz * 3, 1500, 7000), .8f);
        var gone = new Fade(.0025f);
        for (int i = 0; i < Math.Min(700, note.Length); i++)
        {
            float mallet = click.BandPass(note.Noise.Next()) * Mallet * 4 * gone.Next();
            note.Left[i] += mallet;
            note.Right[i] += mallet;
        }
        Damper.Shape(note, note.Velocity * .5f, 25, Release / 5);
    }
}

/// <summary>The end of a tone that would ring on.</summary>
public static class Damper
{
    /// <param name="rise">Samples until the full level.</param>
    /// <param name="fall">Seconds to 1/e after the key was released.</param>
    public static void Shape(Tone note, float level, int rise, float fall)
    {
        float factor = Exp(-1 / (fall * Tone.Rate));
        int held = note.Held;
        for (int i = 0; i < note.Length; i++)
        {
            if (i > held) level *= factor;
            float gain = i < rise ? level * i / rise : level;
            note.Left[i] *= gain;
            note.Right[i] *= gain;
        }
    }
}
