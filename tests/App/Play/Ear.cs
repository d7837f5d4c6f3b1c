using NVorbis;

namespace Tests.App.Play;

/// <summary>Finds known sounds in what was heard.</summary>
static class Ear
{
    /// <summary>The left side at <see cref="Sound.Rate"/>.</summary>
    public static float[] Decode(ReadOnlyMemory<byte> ogg)
    {
        using var reader = new VorbisReader(new MemoryStream(ogg.ToArray()));
        float[] samples = new float[reader.TotalSamples * reader.Channels];
        for (int at = 0, n; (n = reader.ReadSamples(samples, at, samples.Length - at)) > 0;) at += n;
        int length = (int)(reader.TotalSamples * Sound.Rate / reader.SampleRate);
        return [.. Enumerable.Range(0, length).Select(i =>
        {
            double place = (double)i * reader.SampleRate / Sound.Rate;
            int before = (int)place, after = Math.Min(before + 1, (int)reader.TotalSamples - 1);
            float part = (float)(place - before);
            return samples[before * reader.Channels] * (1 - part) + samples[after * reader.Channels] * part;
        })];
    }

    /// <summary>The same for what an instructor says, with the consonants that the game gives him back.</summary>
    public static float[] DecodeSpeech(ReadOnlyMemory<byte> ogg)
    {
        short[] samples = [.. Decode(ogg).Select(sample => (short)(sample * short.MaxValue))];
        SpeechTone.Apply(samples);
        return [.. samples.Select(sample => (float)sample)];
    }

    /// <summary>Where a sound lies in what was heard, near the place where it is expected.</summary>
    /// <returns>How alike they are there, up to 1, and how many seconds late the sound came.</returns>
    public static (float Likeness, float Late) Find(ReadOnlySpan<float> sound, ReadOnlySpan<float> heard, int expected, float reach)
    {
        (float Likeness, float Late) best = (0, 0);
        // An eighth of a millisecond is fine enough.
        for (int late = (int)(-reach * Sound.Rate); late <= reach * Sound.Rate; late += 6)
        {
            if (expected + late < 0 || expected + late + sound.Length > heard.Length) continue;
            var part = heard.Slice(expected + late, sound.Length);
            float alike = Likeness(sound, part);
            if (alike > best.Likeness) best = (alike, (float)late / Sound.Rate);
        }
        return best;
    }

    static float Likeness(ReadOnlySpan<float> a, ReadOnlySpan<float> b)
    {
        float both = 0, first = 1e-9f, second = 1e-9f;
        for (int i = 0; i < a.Length; i += 2)
        {
            both += a[i] * b[i];
            first += a[i] * a[i];
            second += b[i] * b[i];
        }
        return both / MathF.Sqrt(first * second);
    }
}
