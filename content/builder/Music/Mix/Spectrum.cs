namespace Content.Music;

/// <summary>Long-term octave levels, compared with those of finished pop records.</summary>
public static class Spectrum
{
    const int Size = 8192;

    public static readonly double[] Octaves = [31.5, 63, 125, 250, 500, 1000, 2000, 4000, 8000, 16000];

    /// <summary>dB relative to 1 kHz.</summary>
    static readonly double[] Target = [-1, 6.5, 5, 3.2, 1.6, 0, -1.5, -3.3, -6.5, -12];

    static readonly double[] Window = [.. Enumerable.Range(0, Size).Select(i => .5 - .5 * Math.Cos(2 * Math.PI * i / Size))];

    /// <summary>How far each octave lies above the target once the overall level is taken out.</summary>
    public static double[] Deviation(Stereo sound)
    {
        double[] difference = [.. Levels(sound).Zip(Target, (level, target) => level - target)];
        double mean = difference[1..9].Average();
        return [.. difference.Select(d => d - mean)];
    }

    /// <summary>dB per octave, from samples taken all over the sound.</summary>
    public static double[] Levels(Stereo sound)
    {
        double[] power = new double[Octaves.Length], real = new double[Size], imaginary = new double[Size];
        for (int start = 0; start + Size <= sound.Length; start += Size * 6)
        {
            for (int i = 0; i < Size; i++)                                          // left and right in one transform
            {
                real[i] = sound.Left[start + i] * Window[i];
                imaginary[i] = sound.Right[start + i] * Window[i];
            }
            Transform(real, imaginary);
            for (int k = 1; k < Size / 2; k++)
            {
                int octave = (int)Math.Round(Math.Log2((double)k * Tone.Rate / Size / Octaves[0])), mirror = Size - k;
                if (octave < 0 || octave >= power.Length) continue;
                power[octave] += real[k] * real[k] + imaginary[k] * imaginary[k];
                power[octave] += real[mirror] * real[mirror] + imaginary[mirror] * imaginary[mirror];
            }
        }
        return [.. power.Select(Decibels.FromPower)];
    }

    /// <summary>Fast Fourier transform in place; the length is a power of two.</summary>
    public static void Transform(double[] real, double[] imaginary)
    {
        int n = real.Length;
        for (int i = 1, j = 0; i < n; i++)
        {
            int bit = n >> 1;
            for (; (j & bit) != 0; bit >>= 1) j ^= bit;
            j ^= bit;
            if (i >= j) continue;
            (real[i], real[j]) = (real[j], real[i]);
            (imaginary[i], imaginary[j]) = (imaginary[j], imaginary[i]);
        }
        for (int length = 2; length <= n; length <<= 1)
        {
            double turnReal = Math.Cos(2 * Math.PI / length), turnImaginary = -Math.Sin(2 * Math.PI / length);
            for (int start = 0; start < n; start += length)
            {
                double wr = 1, wi = 0;
                for (int a = start, b = start + length / 2; b < start + length; a++, b++)
                {
                    double xr = real[b] * wr - imaginary[b] * wi, xi = real[b] * wi + imaginary[b] * wr;
                    (real[b], imaginary[b]) = (real[a] - xr, imaginary[a] - xi);
                    (real[a], imaginary[a]) = (real[a] + xr, imaginary[a] + xi);
                    (wr, wi) = (wr * turnReal - wi * turnImaginary, wi * turnReal + wr * turnImaginary);
                }
            }
        }
    }
}
