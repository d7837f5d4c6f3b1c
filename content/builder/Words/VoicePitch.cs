using Content.Music;

namespace Content.Words;

/// <summary>How high a voice speaks, and how far two voices lie apart for a listener who only hears them.</summary>
static class VoicePitch
{
    /// <summary>What people need to tell two speakers apart by pitch alone, and by the size of the throat alone. Semitones.</summary>
    const double TellingPitch = 6.4, TellingSize = 3.8;

    const int Lowest = 60, Highest = 400;
    /// <summary>Of two moments' likeness, 1 for the same wave: below it a sound is a consonant.</summary>
    const double Voiced = .6;

    /// <summary>The median of all moments at which the throat sounds, in hertz.</summary>
    public static double MedianOf(IEnumerable<Stereo> lines)
    {
        double[] pitches = [.. lines.SelectMany(Pitches).Order()];
        return pitches[pitches.Length / 2];
    }

    /// <summary>1 where two voices are just told apart.</summary>
    public static double Distance((double Pitch, VoiceStyle Style) one, (double Pitch, VoiceStyle Style) other)
    {
        double pitch = Semitones(one.Pitch / other.Pitch) / TellingPitch, size = Semitones(one.Style.Throat / other.Style.Throat) / TellingSize;
        return Math.Sqrt(pitch * pitch + size * size);
    }

    static double Semitones(double ratio) => 12 * Math.Log2(ratio);

    /// <summary>Of every moment in which the wave repeats itself.</summary>
    static IEnumerable<double> Pitches(Stereo line)
    {
        const int step = 4, rate = Speaker.Rate / step, window = rate / 25;
        float[] wave = [.. line.Left.Chunk(step).Select(part => part.Average())];
        float loudest = wave.Max(Math.Abs);
        for (int start = 0; start + window + rate / Lowest < wave.Length; start += window / 2)
        {
            if (wave.AsSpan(start, window).ToArray().Max(Math.Abs) < loudest / 8) continue;
            double[] alike = [.. Enumerable.Range(0, rate / Lowest + 1).Select(lag => lag < rate / Highest ? 0 : Likeness(wave, start, start + lag, window))];
            double best = alike.Max();
            if (best < Voiced) continue;
            // Two rounds of a wave are as alike as one: the first one that is nearly as good counts.
            int round = Array.FindIndex(alike, one => one > best * .92);
            while (round + 1 < alike.Length && alike[round + 1] > alike[round]) round++;
            yield return (double)rate / round;
        }
    }

    static double Likeness(float[] wave, int one, int other, int length)
    {
        double product = 0, first = 1e-9, second = 1e-9;
        for (int i = 0; i < length; i++)
        {
            product += wave[one + i] * wave[other + i];
            first += wave[one + i] * wave[one + i];
            second += wave[other + i] * wave[other + i];
        }
        return product / Math.Sqrt(first * second);
    }
}
