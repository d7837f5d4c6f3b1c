using static System.MathF;

namespace Content.Music;

/// <summary>Stiff strings in pairs that drift apart: a strong first partial, then a plateau up to the edge that the felt of the
/// hammer sets; a hard stroke moves the edge up.</summary>
public sealed record Piano(float Bright, float Ring, float Release) : Instrument
{
    public override float Tail => Release * 2;

    public override void Play(Tone note)
    {
        float hertz = note.Hertz, stiffness = .00038f * Pow(hertz / 261, 1.4f);
        float edge = 4430 * (.45f + .75f * note.Velocity), plateau = .28f * Bright;
        float ring = Ring * 261 / hertz, side = Math.Clamp(Log2(hertz / 300) * .16f, -.3f, .3f);
        int partials = Math.Min(30, (int)(12000 / hertz));
        for (int k = 1; k <= partials; k++)
        {
            float at = k * hertz * Sqrt(1 + stiffness * k * k);
            float level = (Pow(k, -2.2f) + plateau) / (1 + Pow(at / edge, 4.7f));
            if (level < .0008f) continue;
            float fade = ring / 6.9f / (1 + .095f * (k - 1)), phase = note.Noise.Share() * .6f;
            Ringing.Add(note, at, fade * .75f, level * .35f, 1 - side, (1 + side) * .94f, phase);
            Ringing.Add(note, at * 1.00035f, fade, level * .65f, .8f - side, 1.1f + side, phase);
        }
        // the wooden knock of hammer and key
        var knock = new SweptFilter();
        knock.Tune(420, 1.1f);
        var gone = new Fade(.016f);
        for (int i = 0; i < Math.Min(3500, note.Length); i++)
        {
            float thump = knock.BandPass(note.Noise.Next()) * 1.5f * gone.Next();
            note.Left[i] += thump;
            note.Right[i] += thump;
        }
        Damper.Shape(note, note.Velocity * .34f, 50, Release / 6);
    }
}
