using static System.MathF;

namespace Content.Music;

/// <summary>Cymbals and the like: six squares in fixed ratios mixed with noise; a loud fast part and a quiet long one.</summary>
public sealed record Metal(float Hertz, float Noise, float HighPass, float Fast, float FastDecay, float SlowDecay) : Drum
{
    static readonly float[] Ratios = [1, 1.342f, 1.231f, 1.653f, 1.952f, 2.152f];

    protected override void Strike(float[] to, Tone note)
    {
        Span<float> turns = stackalloc float[6];
        turns.Clear();
        var band = new NoiseBand(HighPass, 15000);
        Fade fast = new(FastDecay), slow = new(SlowDecay);
        int n = Math.Min(to.Length, (int)(6 * Tone.Rate * Max(FastDecay, SlowDecay)) + 400);
        for (int i = 0; i < n; i++)
        {
            float squares = 0;
            for (int k = 0; k < 6; k++)
            {
                turns[k] += Hertz * Ratios[k] / Tone.Rate;
                if (turns[k] >= 1) turns[k] -= 1;
                squares += turns[k] < .5f ? .4f : -.4f;
            }
            float x = band.Filter(squares * (1 - Noise) + note.Noise.Next() * Noise * 1.5f);
            to[i] = x * (Fast * fast.Next() + slow.Next()) * Min(1, i / 30f) * Min(1, (n - i) / 300f);
        }
    }
}

/// <summary>A triangle.</summary>
public sealed record Triangle : Drum
{
    protected override void Strike(float[] to, Tone note)
    {
        var one = note with { Left = to, Right = new float[to.Length] };
        Ringing.Add(one, 3340, .5, .6f, 1, 0);
        Ringing.Add(one, 5170, .38, 1, 1, 0);
        Ringing.Add(one, 7810, .22, .5f, 1, 0);
        Ringing.Add(one, 1020, .3, .12f, 1, 0);
        for (int i = 0; i < 20; i++) to[i] *= i / 20f;
    }
}

/// <summary>Grains in a tube: every collision adds energy that dies at once; the more they move, the more collide. They hit the wall
/// at the end of the movement.</summary>
public sealed record Shaker : Drum
{
    protected override void Strike(float[] to, Tone note)
    {
        SweptFilter tube = new(), air = new();
        tube.Tune(8200, 1.3f);
        air.Tune(12000, .9f);
        float grains = 0;
        for (int i = 0; i < to.Length; i++)
        {
            float t = i / (float)Tone.Rate, after = t - Early;
            float movement = after < 0 ? t / Early * (t / Early) : Exp(-after / .014f) + .12f * Exp(-after / .06f);
            if (note.Noise.Share() < .22f * (.25f + movement)) grains += movement;
            grains *= .93f;
            float noise = note.Noise.Next() * grains;
            to[i] = tube.BandPass(noise) + .9f * air.BandPass(noise);
        }
    }
}

/// <summary>Noise and a tone that climb as long as the note is held and stop dead: the drop follows.</summary>
public sealed record Riser : Drum
{
    public override float Lasts(float held) => held + .01f;

    protected override void Strike(float[] to, Tone note)
    {
        var band = new SweptFilter();
        float turn = 0;
        int n = Math.Min(to.Length, note.Held);
        for (int i = 0; i < n; i++)
        {
            float share = i / (float)n;
            if (i % 32 == 0) band.Tune(400 * Pow(2, 4.6f * share), 1.3f);
            turn += 220 * (1 + 3 * share * share) / Tone.Rate;
            to[i] = (band.BandPass(note.Noise.Next()) * 1.5f + .1f * Waves.Sine(turn)) * share * share * Min(1, (n - i) / 700f);
        }
    }
}

/// <summary>The square-wave and shift-register drums of old consoles.</summary>
/// <param name="Hold">Samples that each random step is held; 0 for a falling square.</param>
public sealed record ChipDrum(int Hold, float Decay) : Drum
{
    protected override void Strike(float[] to, Tone note)
    {
        Fade drop = new(.015f), body = new(Decay);
        float turn = 0, held = 0;
        for (int i = 0; i < to.Length; i++)
        {
            turn = (turn + (60 + 400 * drop.Next()) / Tone.Rate) % 1;
            if (Hold > 0 && i % Hold == 0) held = note.Noise.Next() > 0 ? 1 : -1;
            to[i] = (Hold > 0 ? held : turn < .5f ? 1 : -1) * body.Next();
        }
    }
}
