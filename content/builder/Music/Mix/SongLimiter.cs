using System.Runtime.Intrinsics;

namespace Content.Music;

/// <summary>Looks 4 ms ahead and keeps true peaks (between the samples too) under a ceiling.</summary>
public static class SongLimiter
{
    const int Ahead = 176, Taps = 12, Before = 5;

    /// <summary>Per tap its weight for the three points between two samples, for the left and for the right side.</summary>
    static readonly Vector256<float>[] Between = Interpolators();

    public static void Run(Stereo sound, double ceilingDecibels)
    {
        float ceiling = Decibels.ToGain(ceilingDecibels), current = 1, recover = 1 - MathF.Exp(-1 / (.07f * Tone.Rate));
        // The lowest gain that any sample from here to the look-ahead needs: candidates rise from the head of a queue to its tail.
        const int size = 256;
        Span<int> places = stackalloc int[size];
        Span<float> gains = stackalloc float[size], window = stackalloc float[Ahead];
        window.Fill(1);
        int head = 0, tail = 0, oldest = 0;
        double sum = Ahead;
        for (int i = 0; i < sound.Length + Ahead; i++)
        {
            if (i < sound.Length)
            {
                float needed = Math.Min(1, ceiling / PeakAt(sound, i, ceiling * .6f));
                while (tail > head && gains[(tail - 1) % size] >= needed) tail--;
                (places[tail % size], gains[tail % size]) = (i, needed);
                tail++;
            }
            int at = i - Ahead;
            if (at < 0) continue;
            while (places[head % size] < at) head++;
            float lowest = gains[head % size];
            current = lowest < current ? lowest : current + (lowest - current) * recover;
            // the moving average reaches the lowest gain exactly at the peak, without a corner
            sum += current - window[oldest];
            window[oldest] = current;
            if (++oldest == Ahead) oldest = 0;
            float smooth = (float)(sum / Ahead);
            sound.Left[at] *= smooth;
            sound.Right[at] *= smooth;
        }
    }

    /// <summary>The highest level between the samples, in dB.</summary>
    public static double TruePeak(Stereo sound)
    {
        float peak = 0;
        for (int i = 0; i < sound.Length; i++) peak = Math.Max(peak, PeakAt(sound, i, peak * .6f));
        return Decibels.FromGain(peak);
    }

    /// <summary>The level of a sample and of the three points after it at four times the rate, if the sample is loud enough to matter.</summary>
    static float PeakAt(Stereo sound, int i, float matters)
    {
        float[] left = sound.Left, right = sound.Right;
        float peak = Math.Max(Math.Abs(left[i]), Math.Abs(right[i]));
        if (peak <= matters || i < Before || i - Before + Taps > left.Length) return peak;
        var sum = Vector256<float>.Zero;
        for (int k = 0; k < Taps; k++)
            sum += Between[k] * Vector256.Create(Vector128.Create(left[i - Before + k]), Vector128.Create(right[i - Before + k]));
        sum = Vector256.Abs(sum);
        for (int lane = 0; lane < 8; lane++) peak = Math.Max(peak, sum[lane]);
        return peak;
    }

    static Vector256<float>[] Interpolators()
    {
        float[,] taps = new float[Taps, 4];
        for (int quarter = 1; quarter < 4; quarter++)
        {
            float sum = 0;
            for (int k = 0; k < Taps; k++)
            {
                float t = k - Before - quarter / 4f;
                sum += taps[k, quarter] = MathF.Sin(MathF.PI * t) / (MathF.PI * t) * (.5f + .5f * MathF.Cos(MathF.PI * t / 6.5f));
            }
            for (int k = 0; k < Taps; k++) taps[k, quarter] /= sum;
        }
        return [.. Enumerable.Range(0, Taps).Select(k => Vector256.Create(Vector128.Create(taps[k, 0], taps[k, 1], taps[k, 2], taps[k, 3])))];
    }
}
