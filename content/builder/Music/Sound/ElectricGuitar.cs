using static System.MathF;

namespace Content.Music;

/// <summary>
/// Strings into a distorting amplifier and its loudspeaker. The strings of a chord meet before the distortion, which is why a whole
/// chord is one note here. A soft stroke is played with the hand on the strings.
/// </summary>
public sealed record ElectricGuitar : Instrument
{
    static readonly PluckedString Open = new() { Bright = .93f, Ring = 7, PickAt = .16f, Pick = 1500 };
    static readonly PluckedString Muted = new() { Bright = .35f, Ring = .32f, PickAt = .12f, Pick = 900 };

    /// <summary>Semitones above the written note.</summary>
    public int[] Strings { get; init; } = [0];
    public float Gain { get; init; } = 20;
    /// <summary>Played twice, once for each side: the width of rock records.</summary>
    public bool Doubled { get; init; }
    public float Vibrato { get; init; }
    /// <summary>Hertz below which the amplifier gets little: low values growl, high ones bite.</summary>
    public float Tight { get; init; } = 120;
    public float Release { get; init; } = .05f;

    public override float Tail => Release * 2;

    public override void Play(Tone note)
    {
        Take(note, note.Left, 0);
        if (Doubled) Take(note, note.Right, 1); else note.Left.CopyTo(note.Right, 0);
        Damper.Shape(note, .5f, 20, Release / 6);
    }

    void Take(Tone note, float[] to, int take)
    {
        var hand = note.Velocity < .5f ? Muted : Open;
        float[] strings = new float[note.Length + 64];
        for (int s = 0; s < Strings.Length; s++)
        {
            int late = (int)(s * note.Noise.Between(60, 160)) + take * (int)note.Noise.Between(60, 260);
            float hertz = note.Hertz * Pow(2, Strings[s] / 12f + note.Noise.Between(-3, 3) / 1200);
            if (late < strings.Length) hand.Pluck(strings.AsSpan(late), hertz, .75f + .25f * note.Velocity, note.Noise);
        }
        Bend(note, strings, to);
        Amplify(to, take);
    }

    /// <summary>Slides and vibrato: the string is read faster or slower.</summary>
    void Bend(Tone note, float[] strings, float[] to)
    {
        if (Vibrato == 0) { strings.AsSpan(0, to.Length).CopyTo(to); return; }
        float slide = note.FromHertz == note.Hertz ? -30 : 1200 * Log2(note.FromHertz / note.Hertz), speed = 1;
        double at = 0;
        for (int i = 0; i < to.Length; i++)
        {
            if (i % 16 == 0)
            {
                float t = i / (float)Tone.Rate;
                speed = Pow(2, (slide * Exp(-t / .03f) + Vibrato * Math.Clamp((t - .18f) * 4, 0, 1) * Waves.Sine(5.6f * t)) / 1200);
            }
            int whole = (int)at;
            if (whole + 2 >= strings.Length) return;
            // a curve through four samples keeps the treble that a straight line would lose
            float a = strings[Math.Max(0, whole - 1)], b = strings[whole], c = strings[whole + 1], d = strings[whole + 2], x = (float)(at - whole);
            to[i] = b + .5f * x * (c - a + x * (2 * a - 5 * b + 4 * c - d + x * (3 * (b - c) + d - a)));
            at += speed;
        }
    }

    void Amplify(float[] x, int take)
    {
        Biquad.HighPass(Tight, .5).Run(x);
        var first = new Saturation();
        var second = new Saturation();
        for (int i = 0; i < x.Length; i++) x[i] = first.Next(x[i] * Gain);
        Biquad.LowPass(6500).Run(x);
        for (int i = 0; i < x.Length; i++) x[i] = second.Next(x[i] * 1.8f + .25f) - .24f;
        // the loudspeaker: no deep bass, nothing above 5 kHz, and a hollow that differs a little between the takes
        Biquad.HighPass(70).Run(x);
        Biquad.Peak(take == 0 ? 430 : 560, 1.2, -2).Run(x);
        Biquad.LowPass(4700, .9).Run(x);
        Biquad.LowPass(5600, .6).Run(x);
    }
}
