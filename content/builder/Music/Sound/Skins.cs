using static System.MathF;

namespace Content.Music;

/// <summary>A skin: two sines that drop in pitch, a noise tail and a click.</summary>
public sealed record Skin(float Hertz, float Drop, float DropTime, float Decay, float Ratio2, float Level2, float Decay2,
    float Noise, float HighPass, float LowPass, float NoiseDecay, float Click, float Drive) : Drum
{
    protected override void Strike(float[] to, Tone note)
    {
        var band = new NoiseBand(HighPass, LowPass);
        Fade drop = new(DropTime), first = new(Decay), second = new(Decay2), tail = new(NoiseDecay), click = new(.004f);
        int n = Math.Min(to.Length, (int)(6 * Tone.Rate * Max(Decay, Max(Decay2, NoiseDecay))) + 400);
        float turn1 = 0, turn2 = 0;
        for (int i = 0; i < n; i++)
        {
            float step = Hertz * (1 + Drop * drop.Next()) / Tone.Rate;
            turn1 = (turn1 + step) % 1;
            turn2 = (turn2 + step * Ratio2) % 1;
            float x = Waves.Sine(turn1) * first.Next() + Level2 * Waves.Sine(turn2) * second.Next();
            x += band.Filter(note.Noise.Next()) * (2 * Noise * tail.Next() + 3 * Click * click.Next());
            to[i] = Waves.Soft(x * Drive) * Min(1, i / 8f) * Min(1, (n - i) / 300f);
        }
    }
}

/// <summary>A bass drum: a sine that dives, and the beater's click.</summary>
public sealed record Kick(float Hertz, float Dive, float Knock, float Decay, float Click) : Drum
{
    protected override void Strike(float[] to, Tone note)
    {
        var beater = new SweptFilter();
        beater.Tune(3800, .6f);
        Fade dive = new(.022f), knock = new(.0022f), body = new(Decay), click = new(.004f);
        float turn = 0, end = .42f * Tone.Rate;
        for (int i = 0; i < Math.Min(to.Length, end); i++)
        {
            turn += (Hertz + Dive * dive.Next() + Knock * knock.Next()) / Tone.Rate;
            float skin = Waves.Soft(Waves.Sine(turn) * body.Next() * Min(1, i / 12f) * 2);
            float wood = beater.BandPass(note.Noise.Next()) * click.Next() * Click;
            to[i] = (skin + wood) * Min(1, (end - i) / (.08f * Tone.Rate));
        }
    }
}

/// <summary>A snare drum: two tones of the skin under rattling wires.</summary>
public sealed record Snare : Drum
{
    protected override void Strike(float[] to, Tone note)
    {
        SweptFilter low = new(), high = new();
        low.Tune(650, .6f);
        high.Tune(6500, .6f);
        Fade drop = new(.01f), first = new(.055f), second = new(.035f), wires = new(.085f), crack = new(.008f);
        float turn1 = 0, turn2 = 0;
        int n = Math.Min(to.Length, (int)(.35f * Tone.Rate));
        for (int i = 0; i < n; i++)
        {
            float fallen = drop.Next();
            turn1 += (185 + 90 * fallen) / Tone.Rate;
            turn2 += (330 + 60 * fallen) / Tone.Rate;
            float rattle = high.LowPass(low.HighPass(note.Noise.Next()));
            float x = .75f * Waves.Sine(turn1) * first.Next() + .35f * Waves.Sine(turn2) * second.Next();
            to[i] = Waves.Soft(1.6f * (x + rattle * (.75f * wires.Next() + .5f * crack.Next()))) * Min(1, (n - i) / 400f);
        }
    }
}

/// <summary>Several hands that never meet exactly: two bursts before the one that counts.</summary>
public sealed record Clap : Drum
{
    protected override void Strike(float[] to, Tone note)
    {
        SweptFilter body = new(), air = new();
        body.Tune(1150, 1.6f);
        air.Tune(2700, 1.1f);
        float level = 0, burst = Exp(-1 / (.0035f * Tone.Rate)), room = Exp(-1 / (.045f * Tone.Rate));
        int last = (int)(.016f * Tone.Rate);
        for (int i = 0; i < to.Length; i++)
        {
            if (i == 0 || i == last / 2) level = .8f;
            if (i == last) level = 1;
            float noise = note.Noise.Next() * level;
            to[i] = body.BandPass(noise) * 1.4f + air.BandPass(noise) * .6f;
            level *= i > last && level < .45f ? room : burst;
        }
    }
}

/// <summary>Fingers.</summary>
public sealed record Snap : Drum
{
    protected override void Strike(float[] to, Tone note)
    {
        var finger = new SweptFilter();
        finger.Tune(2100, 1.2f);
        Fade near = new(.012f), far = new(.045f);
        for (int i = 0; i < to.Length; i++)
            to[i] = (finger.BandPass(note.Noise.Next()) + .25f * Waves.Sine(1250f * i / Tone.Rate)) * (near.Next() + .12f * far.Next());
    }
}

/// <summary>The deep impact under a new section.</summary>
public sealed record Boom : Drum
{
    protected override void Strike(float[] to, Tone note)
    {
        var dust = new SweptFilter();
        Fade drop = new(.06f), close = new(.15f), body = new(.4f), cloud = new(.25f);
        float turn = 0;
        for (int i = 0; i < to.Length; i++)
        {
            float open = close.Next();
            if (i % 64 == 0) dust.Tune(500 + 3000 * open, .7f);
            turn += (38 + 60 * drop.Next()) / Tone.Rate;
            to[i] = Waves.Sine(turn) * body.Next() * .7f + dust.LowPass(note.Noise.Next()) * cloud.Next() * .35f;
        }
    }
}

/// <summary>Noise between two gentle slopes: two one-pole high-passes and two one-pole low-passes.</summary>
public struct NoiseBand(float highPass, float lowPass)
{
    readonly float up = 1 - Exp(-2 * PI * Min(highPass, 15000) / Tone.Rate), down = 1 - Exp(-2 * PI * Min(lowPass, 15000) / Tone.Rate);
    float high1, high2, low1, low2;

    public float Filter(float x)
    {
        high1 += up * (x - high1);
        x -= high1;
        high2 += up * (x - high2);
        x -= high2;
        low1 += down * (x - low1);
        low2 += down * (low1 - low2);
        return low2;
    }
}
