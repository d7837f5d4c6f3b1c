using System.Runtime.Intrinsics;
using static System.MathF;

namespace Content.Music;

/// <summary>A sine bent by a second one, plus a quickly fading overtone: electric piano, bell, steel drum.</summary>
public sealed record FmSynth : Instrument
{
    public float Index { get; init; }
    public float Ratio { get; init; } = 1;
    public float IndexDecay { get; init; } = .3f;
    /// <summary>The overtone colours only the attack.</summary>
    public float Overtone { get; init; }
    public float OvertoneRatio { get; init; } = 14;
    public float OvertoneDecay { get; init; } = .06f;
    public float Attack { get; init; } = .001f;
    public float Decay { get; init; } = 1;
    public float Release { get; init; } = .2f;

    public override float Tail => Release;

    public override void Play(Tone note)
    {
        // Lanes are eight samples in a row.
        const int lanes = 8;
        float index = Index * (.4f + .6f * note.Velocity);
        float overtone = OvertoneRatio * note.Hertz > .42f * Tone.Rate ? 0 : Overtone * note.Velocity;
        float indexFade = Exp(-lanes / (IndexDecay * Tone.Rate)), overtoneFade = Exp(-lanes / (OvertoneDecay * Tone.Rate));
        float decay = Decay * Pow(261 / note.Hertz, .35f) / 3.5f;
        double step = note.Hertz / (double)Tone.Rate;
        var row = Vector256.Create(0f, 1, 2, 3, 4, 5, 6, 7);
        for (int i = 0; i + lanes <= note.Length; i += lanes)
        {
            var wave = Waves.Sine(Turns(1) + Waves.Sine(Turns(Ratio)) * (index / (2 * PI)));
            if (overtone > 1e-4f) wave += Waves.Sine(Turns(OvertoneRatio)) * overtone;
            index *= indexFade;
            overtone *= overtoneFade;
            wave.StoreUnsafe(ref note.Left[i]);

            Vector256<float> Turns(double ratio) => Vector256.Create((float)(i * step * ratio % 1)) + row * (float)(step * ratio);
        }
        float level = note.Velocity * .5f, fall = Exp(-1 / (decay * Tone.Rate)), release = Exp(-5 / (Release * Tone.Rate));
        int held = note.Held;
        for (int i = 0; i < note.Length; i++)
        {
            level *= i < held ? fall : release;
            note.Right[i] = note.Left[i] *= level * Math.Min(1, i / (Attack * Tone.Rate));
        }
    }
}
