using System.Runtime.Intrinsics;

namespace Content.Music;

/// <summary>Loudness as broadcasters measure it (ITU-R BS.1770, gated), from energies per 50 ms that can be added up.</summary>
public static class Loudness
{
    /// <summary>Samples per energy.</summary>
    public const int Hop = Tone.Rate / 20;

    /// <summary>The ear's weighting for 44.1 kHz: a treble shelf and a high-pass.</summary>
    public static readonly Biquad[] Ear = EarFilters();
    /// <summary>Where voices and tunes live.</summary>
    public static readonly Biquad[] Voice = [Biquad.HighPass(600), Biquad.LowPass(4500)];

    /// <summary>The energy of both sides after the filters, summed up per hop.</summary>
    public static float[] Energies(Stereo sound, Biquad[] filters)
    {
        float[] left = sound.Left, right = sound.Right, energies = new float[(left.Length + Hop - 1) / Hop];
        var (a, b) = (filters[0], filters[1]);
        Vector128<double> a1 = default, a2 = default, b1 = default, b2 = default;
        for (int hop = 0, i = 0; hop < energies.Length; hop++)
        {
            var sum = Vector128<double>.Zero;
            for (int end = Math.Min(left.Length, i + Hop); i < end; i++)
            {
                var x = Vector128.Create(left[i], (double)right[i]);
                var y = x * a.B0 + a1;
                a1 = x * a.B1 - y * a.A1 + a2;
                a2 = x * a.B2 - y * a.A2;
                x = y * b.B0 + b1;
                b1 = y * b.B1 - x * b.A1 + b2;
                b2 = y * b.B2 - x * b.A2;
                sum += x * x;
            }
            energies[hop] = (float)(sum[0] + sum[1]);
        }
        return energies;
    }

    public static double Measure(Stereo sound) => Of(Energies(sound, Ear));

    /// <returns>LUFS; -99 for silence.</returns>
    public static double Of(ReadOnlySpan<float> energies)
    {
        // blocks of 400 ms that overlap by three quarters
        var blocks = new List<double>();
        for (int hop = 0; hop + 8 <= energies.Length; hop += 2)
        {
            double sum = 0;
            for (int i = hop; i < hop + 8; i++) sum += energies[i];
            if (Lufs(sum / (8 * Hop)) > -70) blocks.Add(sum / (8 * Hop));
        }
        if (blocks.Count == 0) return -99;
        double gate = Lufs(blocks.Average()) - 10;
        return Lufs(blocks.Where(block => Lufs(block) > gate).Average());
    }

    static double Lufs(double power) => -.691 + Decibels.FromPower(power);

    static Biquad[] EarFilters()
    {
        double k = Math.Tan(Math.PI * 1681.974450955533 / Tone.Rate), q = .7071752369554196, high = Math.Pow(10, 3.999843853973347 / 20);
        double band = Math.Pow(high, .4996667741545416);
        var shelf = Biquad.Of(high + band * k / q + k * k, 2 * (k * k - high), high - band * k / q + k * k,
            1 + k / q + k * k, 2 * (k * k - 1), 1 - k / q + k * k);
        k = Math.Tan(Math.PI * 38.13547087602444 / Tone.Rate);
        q = .5003270373238773;
        return [shelf, new(1, -2, 1, 2 * (k * k - 1) / (1 + k / q + k * k), (1 - k / q + k * k) / (1 + k / q + k * k))];
    }
}
