using System.Runtime.Intrinsics;

namespace Content.Music;

/// <summary>Looks 4 ms ahead and keeps true peaks (between the samples too) under a ceiling.</summary>
public static class Limiter
{
    const int Ahead = 176, Taps = 12, Before = 5;

    /// <summary>Per tap its weight for the three points between two samples, for the left and for the right side.</summary>
    static readonly Vector256<float>[] Between = Interpolators();

    public static void Run(Stereo sound, double ceiling)
    {
        float[] gain = Lowest(Needed(sound, Decibels.ToGain(ceiling)));
        float current = 1, recover = 1 - MathF.Exp(-1 / (.07f * Tone.Rate));
        for (int i = 0; i < gain.Length; i++)
            gain[i] = current = gain[i] < current ? gain[i] : current + (gain[i] - current) * recover;
        // the moving average reaches the lowest gain exactly at the peak, without a corner
        double sum = Ahead * (double)gain[0];
        float[] window = new float[Ahead];
        Array.Fill(window, gain[0]);
        for (int i = 0, at = 0; i < gain.Length; i++)
        {
            sum += gain[i] - window[at];
            window[at] = gain[i];
            if (++at == Ahead) at = 0;
            float smooth = (float)(sum / Ahead);
            sound.Left[i] *= smooth;
            sound.Right[i] *= smooth;
        }
    }

    /// <summary>The highest level between the samples, in dB.</summary>
    public static double TruePeak(Stereo sound) => Decibels.FromGain(1e-3 / Needed(sound, 1e-3f).Min());

    /// <summary>The gain that each sample needs on its own, judged at four times the sample rate.</summary>
    static float[] Needed(Stereo sound, float ceiling)
    {
        float[] needed = new float[sound.Length], left = sound.Left, right = sound.Right;
        for (int i = 0; i < needed.Length; i++)
        {
            float peak = Math.Max(Math.Abs(left[i]), Math.Abs(right[i]));
            if (peak > ceiling * .6f && i >= Before && i - Before + Taps <= needed.Length)
            {
                var sum = Vector256<float>.Zero;
                for (int k = 0; k < Taps; k++)
                    sum += Between[k] * Vector256.Create(Vector128.Create(left[i - Before + k]), Vector128.Create(right[i - Before + k]));
                sum = Vector256.Abs(sum);
                for (int lane = 0; lane < 8; lane++) peak = Math.Max(peak, sum[lane]);
            }
            needed[i] = peak > ceiling ? ceiling / peak : 1;
        }
        return needed;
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

    /// <summary>The smallest value between each sample and the end of the look-ahead.</summary>
    static float[] Lowest(float[] needed)
    {
        float[] lowest = new float[needed.Length];
        int[] queue = new int[needed.Length + 1];
        int head = 0, tail = 0;
        for (int i = 0; i < needed.Length + Ahead; i++)
        {
            if (i < needed.Length)
            {
                while (tail > head && needed[queue[tail - 1]] >= needed[i]) tail--;
                queue[tail++] = i;
            }
            int at = i - Ahead;
            if (at < 0) continue;
            while (queue[head] < at) head++;
            lowest[at] = needed[queue[head]];
        }
        return lowest;
    }
}
