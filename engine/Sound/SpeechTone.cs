namespace Engine;

/// <summary>
/// The speech synthesiser mumbles: above 1 kHz its voices are ten decibels weaker than people, and music covers their consonants. This gives
/// them back when a spoken sound is decoded.
/// </summary>
static class SpeechTone
{
    const int Taps = 256;

    static readonly (float Hertz, float Decibels)[] Curve =
    [
        (60, -15), (125, -8), (250, -5.5f), (500, -1.7f), (1000, 3.8f), (1400, 7.7f), (2000, 9.2f), (2800, 9.3f), (4000, 6.5f), (5600, 3),
        (8000, .5f), (16000, -1.5f),
    ];

    static readonly float[] Kernel = MakeKernel();

    /// <summary>Shapes a mono sound in place.</summary>
    public static void Apply(Span<short> samples)
    {
        float[] plain = new float[samples.Length + Taps];
        for (int i = 0; i < samples.Length; i++) plain[Taps / 2 + i] = samples[i];
        for (int i = 0; i < samples.Length; i++)
        {
            var sum = Vector<float>.Zero;
            for (int k = 0; k < Taps; k += Vector<float>.Count) sum += new Vector<float>(plain, i + k) * new Vector<float>(Kernel, k);
            samples[i] = (short)Math.Clamp(Vector.Sum(sum), short.MinValue, short.MaxValue);
        }
    }

    /// <summary>What it does to a frequency.</summary>
    public static float DecibelsAt(double hertz)
    {
        int next = 1;
        while (next < Curve.Length - 1 && Curve[next].Hertz < hertz) next++;
        var (from, to) = (Curve[next - 1], Curve[next]);
        double share = Math.Log(hertz / from.Hertz) / Math.Log(to.Hertz / from.Hertz);
        return float.Lerp(from.Decibels, to.Decibels, (float)Math.Clamp(share, 0, 1));
    }

    /// <summary>A wave that has every frequency as loud as the curve, all in step in its middle.</summary>
    static float[] MakeKernel()
    {
        float[] kernel = new float[Taps];
        for (int i = 0; i < Taps; i++)
        {
            double sum = 0;
            for (int band = 1; band < Taps / 2; band++)
                sum += Math.Pow(10, DecibelsAt((double)band * Sound.Rate / Taps) / 20) * Math.Cos(2 * Math.PI * band * (i - Taps / 2) / Taps);
            kernel[i] = (float)(sum * 2 / Taps * (.5 - .5 * Math.Cos(2 * Math.PI * i / Taps)));
        }
        return kernel;
    }
}
