using System.Runtime.Intrinsics;

namespace Content.Music;

/// <summary>A fixed second-order filter, after the formulas that every mixing desk uses.</summary>
public readonly record struct Biquad(double B0, double B1, double B2, double A1, double A2)
{
    public static Biquad HighPass(double hertz, double q = .707)
    {
        var (cos, alpha) = Angle(hertz, q);
        return Of((1 + cos) / 2, -1 - cos, (1 + cos) / 2, 1 + alpha, -2 * cos, 1 - alpha);
    }

    public static Biquad LowPass(double hertz, double q = .707)
    {
        var (cos, alpha) = Angle(hertz, q);
        return Of((1 - cos) / 2, 1 - cos, (1 - cos) / 2, 1 + alpha, -2 * cos, 1 - alpha);
    }

    /// <summary>Raises or lowers a band.</summary>
    public static Biquad Peak(double hertz, double q, double decibels)
    {
        double amp = Math.Pow(10, decibels / 40);
        var (cos, alpha) = Angle(hertz, q);
        return Of(1 + alpha * amp, -2 * cos, 1 - alpha * amp, 1 + alpha / amp, -2 * cos, 1 - alpha / amp);
    }

    static (double Cos, double Alpha) Angle(double hertz, double q)
    {
        double w = 2 * Math.PI * hertz / Tone.Rate;
        return (Math.Cos(w), Math.Sin(w) / (2 * q));
    }

    public static Biquad Of(double b0, double b1, double b2, double a0, double a1, double a2) =>
        new(b0 / a0, b1 / a0, b2 / a0, a1 / a0, a2 / a0);

    /// <summary>What it does to a steady tone, in dB.</summary>
    public double DecibelsAt(double hertz)
    {
        double w = 2 * Math.PI * hertz / Tone.Rate;
        var z = Complex.FromPolarCoordinates(1, -w);
        return Decibels.FromGain(((B0 + B1 * z + B2 * z * z) / (1 + A1 * z + A2 * z * z)).Magnitude);
    }

    public void Run(Span<float> x)
    {
        double z1 = 0, z2 = 0;
        for (int i = 0; i < x.Length; i++)
        {
            double input = x[i], output = B0 * input + z1;
            z1 = B1 * input - A1 * output + z2;
            z2 = B2 * input - A2 * output;
            x[i] = (float)output;
        }
    }

    /// <summary>Runs several filters, one after the other, over both sides at once.</summary>
    public static void Run(Stereo sound, params ReadOnlySpan<Biquad> filters)
    {
        if (filters.Length == 0) return;
        float[] left = sound.Left, right = sound.Right;
        Span<Vector128<double>> z1 = stackalloc Vector128<double>[filters.Length], z2 = stackalloc Vector128<double>[filters.Length];
        z1.Clear();
        z2.Clear();
        for (int i = 0; i < left.Length; i++)
        {
            var x = Vector128.Create(left[i], (double)right[i]);
            for (int f = 0; f < filters.Length; f++)
            {
                ref readonly var filter = ref filters[f];
                var output = x * filter.B0 + z1[f];
                z1[f] = x * filter.B1 - output * filter.A1 + z2[f];
                z2[f] = x * filter.B2 - output * filter.A2;
                x = output;
            }
            left[i] = (float)x[0];
            right[i] = (float)x[1];
        }
    }
}
