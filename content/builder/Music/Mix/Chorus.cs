namespace Content.Music;

/// <summary>A second voice whose delay wanders, differently on both sides.</summary>
public static class Chorus
{
    const float Depth = .0018f, Hertz = .7f, Mix = .35f;

    public static void Run(Stereo sound, float phase)
    {
        Run(sound.Left, phase);
        Run(sound.Right, phase + .3f);
    }

    static void Run(float[] x, float phase)
    {
        float[] dry = (float[])x.Clone();
        float delay = 0;
        for (int i = 0; i < x.Length; i++)
        {
            if (i % 8 == 0) delay = (.009f + Depth * Waves.Sine(Hertz * i / Tone.Rate + phase)) * Tone.Rate;
            int at = i - (int)delay;
            float rest = delay - (int)delay, late = at < 1 ? 0 : dry[at] * (1 - rest) + dry[at - 1] * rest;
            x[i] = dry[i] * (1 - Mix * .4f) + Mix * late;
        }
    }
}
