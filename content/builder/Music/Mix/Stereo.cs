using System.Runtime.Intrinsics;

namespace Content.Music;

/// <summary>Two channels of samples and the plain arithmetic on them.</summary>
public sealed class Stereo(float[] left, float[] right)
{
    public Stereo(int samples) : this(new float[samples], new float[samples]) { }

    public float[] Left => left;
    public float[] Right => right;
    public int Length => left.Length;
    public double Seconds => Length / (double)Tone.Rate;

    public Stereo Part(int from, int to) => new(left[from..to], right[from..to]);

    public void Gain(double decibels) => Multiply(Decibels.ToGain(decibels));

    public void Multiply(float gain)
    {
        for (int i = 0; i < left.Length; i++) left[i] *= gain;
        for (int i = 0; i < right.Length; i++) right[i] *= gain;
    }

    public void Add(Stereo other, float gain = 1, int at = 0) => Add(other, gain, gain, at);

    public void Add(Stereo other, float gainLeft, float gainRight, int at)
    {
        Add(other.Left, left, gainLeft, at, [], 0);
        Add(other.Right, right, gainRight, at, [], 0);
    }

    /// <summary>Adds a sound that the curve pushes down by a share.</summary>
    public void Add(Stereo other, float gainLeft, float gainRight, int at, float[] duck, float share)
    {
        Add(other.Left, left, gainLeft, at, duck, share);
        Add(other.Right, right, gainRight, at, duck, share);
    }

    static void Add(float[] from, float[] to, float gain, int at, float[] duck, float share)
    {
        int n = Math.Min(from.Length, to.Length - at), i = 0;
        if (share == 0)
            for (; i + 8 <= n; i += 8)
                (Vector256.LoadUnsafe(ref from[i]) * gain + Vector256.LoadUnsafe(ref to[at + i])).StoreUnsafe(ref to[at + i]);
        else
            for (; i + 8 <= n; i += 8)
            {
                var open = Vector256.Create(gain) - Vector256.LoadUnsafe(ref duck[at + i]) * (gain * share);
                (Vector256.LoadUnsafe(ref from[i]) * open + Vector256.LoadUnsafe(ref to[at + i])).StoreUnsafe(ref to[at + i]);
            }
        for (; i < n; i++) to[at + i] += from[i] * gain * (share == 0 ? 1 : 1 - share * duck[at + i]);
    }

    /// <summary>Moves the sides apart, or together when the width is below 1.</summary>
    public void Widen(float width)
    {
        for (int i = 0; i < left.Length; i++) Widen(i, width);
    }

    public void Widen(int at, float width)
    {
        float middle = (left[at] + right[at]) * .5f, side = (left[at] - right[at]) * .5f * width;
        (left[at], right[at]) = (middle + side, middle - side);
    }

    public float Peak()
    {
        float peak = 1e-9f;
        foreach (float x in left) peak = Math.Max(peak, Math.Abs(x));
        foreach (float x in right) peak = Math.Max(peak, Math.Abs(x));
        return peak;
    }

    /// <summary>Fades in and out with a curve that starts and ends softly.</summary>
    public void FadeEnds(double secondsIn, double secondsOut)
    {
        int up = Math.Min(Length, (int)(secondsIn * Tone.Rate)), down = Math.Min(Length, (int)(secondsOut * Tone.Rate));
        for (int i = 0; i < up; i++) Scale(i, i / (float)up);
        for (int i = 0; i < down; i++) Scale(Length - 1 - i, i / (float)down);

        void Scale(int at, float share)
        {
            left[at] *= share * share;
            right[at] *= share * share;
        }
    }
}

public static class Decibels
{
    public static float ToGain(double decibels) => (float)Math.Pow(10, decibels / 20);
    public static double FromGain(double gain) => 20 * Math.Log10(gain + 1e-12);
    public static double FromPower(double power) => 10 * Math.Log10(power + 1e-20);
}
