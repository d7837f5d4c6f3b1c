using System.Runtime.Intrinsics;
using static System.MathF;

namespace Content.Music;

/// <summary>Detuned saws, pulses and triangles through a swept low-pass, optionally through a mouth.</summary>
public sealed record AnalogSynth : Instrument
{
    const int Rate = Tone.Rate;

    public float Saw { get; init; } = 1;
    public float Pulse { get; init; }
    public float PulseWidth { get; init; } = .5f;
    public float Triangle { get; init; }
    public float Sine { get; init; }
    public float SubOctave { get; init; }
    public float Breath { get; init; }

    /// <summary>Up to eight, spread over <see cref="Detune"/> cents and the stereo width.</summary>
    public int Voices { get; init; } = 1;
    public float Detune { get; init; }
    public float Spread { get; init; }
    public float Vibrato { get; init; }
    /// <summary>Cents below the pitch from which a tone slides in.</summary>
    public float Scoop { get; init; }
    public float Drive { get; init; }

    /// <summary>Hertz for a C4; the sweep adds octaves on top.</summary>
    public float Cutoff { get; init; } = 8000;
    public float Sweep { get; init; }
    public float KeyFollow { get; init; } = .5f;
    public float Resonance { get; init; } = .7f;
    public float SweepAttack { get; init; } = .002f;
    public float SweepDecay { get; init; } = .25f;
    public float SweepSustain { get; init; }

    /// <summary>Pairs of vowels that a tone glides between; repeated tones take turns.</summary>
    public string[] Vowels { get; init; } = [];

    public float Attack { get; init; } = .003f;
    public float Decay { get; init; } = .2f;
    public float Sustain { get; init; } = .7f;
    public float Release { get; init; } = .1f;

    public override float Tail => Release * 1.5f;

    public override void Play(Tone note)
    {
        // Lanes are voices: the lowest leans to one side, its neighbour to the other.
        Span<float> phases = stackalloc float[8], ratios = stackalloc float[8], lefts = stackalloc float[8], rights = stackalloc float[8];
        ratios.Fill(1);
        for (int v = 0; v < Voices; v++)
        {
            float place = Voices == 1 ? 0 : 2f * v / (Voices - 1) - 1, pan = place * Spread * (v % 2 == 0 ? 1 : -1);
            phases[v] = Voices == 1 ? 0 : note.Noise.Share();
            ratios[v] = Pow(2, place * Detune / 2400);
            lefts[v] = Cos((pan + 1) * PI / 4) / Sqrt(Voices);
            rights[v] = Sin((pan + 1) * PI / 4) / Sqrt(Voices);
        }
        Vector256<float> zero = default, one = Vector256<float>.One, width = Vector256.Create(1 - PulseWidth);
        Vector256<float> phase = Vector256.Create<float>(phases), ratio = Vector256.Create<float>(ratios);
        Vector256<float> left = Vector256.Create<float>(lefts), right = Vector256.Create<float>(rights);

        var loudness = new Envelope(Attack, Decay, Sustain);
        var sweep = new Envelope(SweepAttack, SweepDecay, SweepSustain);
        var saturation = new Saturation();
        var filter = new SweptFilter();
        var mouth = Vowels.Length == 0 ? null : new Mouth(Vowels[note.Variant % Vowels.Length]);
        bool slurred = note.FromHertz != note.Hertz;
        float slide = slurred ? 1200 * Log2(note.FromHertz / note.Hertz) : -Scoop * Math.Min(1, note.Seconds / .3f);
        float release = Exp(-5 / (Release * Rate)), level = 0, sine = 0, breath = 0, air = new Noise(note.Variant).Share();
        int held = note.Held;
        for (int i = 0; i < note.Length;)
        {
            // slow things need no sample accuracy
            float t = i / (float)Rate;
            float vibrato = Vibrato * Math.Clamp((t - .22f) * 4, 0, 1) * Waves.Sine(5.4f * t + air * .2f);
            float cents = vibrato + slide * Exp(-t / .026f);
            float hertz = note.Hertz * Pow(2, cents / 1200);
            float octaves = Sweep * sweep.Value * (.6f + .4f * note.Velocity) + vibrato * .015f;      // a held tone shimmers as it sways
            filter.Tune(Cutoff * Pow(note.Hertz / 261.6f, KeyFollow) * Pow(2, octaves), Resonance);
            mouth?.Move(t);
            Vector256<float> step = ratio * (hertz / Rate), sharp = one / step;
            for (int end = Math.Min(note.Length, i + 16); i < end; i++)
            {
                level = i < held ? loudness.Next() : level * release;
                sweep.Next();
                phase += step;
                phase -= Vector256.Floor(phase);
                var wave = SawWave(phase, sharp) * (Saw - Pulse);
                if (Pulse > 0)
                {
                    var later = phase + width;
                    wave += SawWave(later - Vector256.Floor(later), sharp) * Pulse;
                }
                if (Triangle > 0) wave += (one - Vector256.Abs(phase - Vector256.Create(.5f)) * 4) * Triangle;
                float l = Vector256.Sum(wave * left), r = Vector256.Sum(wave * right);
                if (Sine > 0 || SubOctave > 0)
                {
                    sine += hertz / Rate;
                    if (sine >= 2) sine -= 2;
                    float low = .7f * (Sine * Waves.Sine(sine) + SubOctave * Waves.Sine(sine * .5f));
                    l += low;
                    r += low;
                }
                if (Breath > 0)
                {
                    breath += .5f * (note.Noise.Next() - breath);
                    float blown = breath * Breath * (1 + 4 * Math.Max(0, 1 - i / 1800f));                // more air at the start of a tone
                    l += blown;
                    r += blown;
                }
                var pair = Vector256.Create(Vector128.Create(l, r, l, r));
                if (Drive > 0) pair = saturation.Next(pair * Drive) * (1.2f / Drive);
                pair = filter.LowPass(pair);
                if (mouth != null) pair = mouth.Shape(pair);
                pair *= level * note.Velocity * .5f;
                note.Left[i] = pair[0];
                note.Right[i] = pair[1];
            }
        }

        // A falling edge alone would whistle on high notes: it is rounded over the two samples around it.
        Vector256<float> SawWave(Vector256<float> at, Vector256<float> sharp)
        {
            var after = Vector256.Max(zero, one - at * sharp);
            var before = Vector256.Max(zero, one - (one - at) * sharp);
            return at + at - one + after * after - before * before;
        }
    }
}
