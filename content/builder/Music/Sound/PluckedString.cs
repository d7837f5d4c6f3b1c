using static System.MathF;

namespace Content.Music;

/// <summary>A string that is plucked: acoustic guitar and basses.</summary>
public sealed record PluckedString : Instrument
{
    /// <summary>1 keeps the treble, 0 loses it at once.</summary>
    public float Bright { get; init; } = .5f;
    /// <summary>Seconds until the string is 60 dB down.</summary>
    public float Ring { get; init; } = 2;
    /// <summary>Share of the string's length.</summary>
    public float PickAt { get; init; } = .13f;
    /// <summary>Hertz up to which the plectrum gives energy.</summary>
    public float Pick { get; init; } = 400;
    /// <summary>How much of the treble of its touch gets through: 0 a thumb, 1 a hard plectrum.</summary>
    public float Snap { get; init; }
    public float Release { get; init; } = .1f;
    public float Drive { get; init; }
    /// <summary>Played twice, once for each side.</summary>
    public bool Doubled { get; init; }

    public override float Tail => Release * 2;

    public override void Play(Tone note)
    {
        Pluck(note.Left, note.Hertz, note.Velocity, note.Noise);
        var saturation = new Saturation();
        if (Drive > 0)
            for (int i = 0; i < note.Length; i++) note.Left[i] = saturation.Next(note.Left[i] * Drive) / Drive * 1.3f;
        int late = Math.Min(note.Length, (int)note.Noise.Between(0, 400));
        if (Doubled) Pluck(note.Right.AsSpan(late), note.Hertz * 1.001f, note.Velocity, note.Noise); else note.Left.CopyTo(note.Right, 0);
        Damper.Shape(note, 1, 30, Release / 6);
    }

    /// <summary>
    /// A burst of soft noise runs round a loop as long as the string and loses its treble. Too bright a
    /// burst sounds like a harpsichord.
    /// </summary>
    public void Pluck(Span<float> to, float hertz, float velocity, Noise noise)
    {
        float loss = .5f * (1 - Bright) * .96f + .01f;                              // two-point average in the loop; it also delays
        float exact = Tone.Rate / hertz - loss;
        int length = (int)(exact - .5f);
        float rest = exact - length, allPass = (1 - rest) / (1 + rest);             // tunes the fraction of a sample
        float[] loop = Burst(length, velocity, noise);
        float gain = Pow(10, -3 / (hertz * Ring)), last = 0, allIn = 0, allOut = 0;
        for (int i = 0, at = 0; i < to.Length; i++)
        {
            float x = loop[at], dull = (1 - loss) * x + loss * last, y = allPass * dull + allIn - allPass * allOut;
            (last, allIn, allOut) = (x, dull, y);
            loop[at] = y * gain;
            if (++at == length) at = 0;
            to[i] += x * velocity;
        }
    }

    /// <summary>Noise minus itself at the picking point, scaled to equal energy.</summary>
    float[] Burst(int length, float velocity, Noise noise)
    {
        float once = 0, twice = 0, smooth = 1 - Exp(-2 * PI * Math.Min(Pick, 9000) * (.5f + .5f * velocity) / Tone.Rate);
        float[] soft = new float[length], burst = new float[length];
        for (int i = 0; i < length; i++)
        {
            once += smooth * (noise.Next() - once);
            twice += smooth * (once - twice);
            soft[i] = twice + Snap * (once - twice);
        }
        int pick = Math.Max(1, (int)(PickAt * length));
        float energy = 1e-9f;
        for (int i = 0; i < length; i++)
        {
            burst[i] = soft[i] - soft[(i + length - pick) % length];
            energy += burst[i] * burst[i];
        }
        float scale = .35f / Sqrt(energy / length);
        for (int i = 0; i < length; i++) burst[i] *= scale;
        return burst;
    }
}
