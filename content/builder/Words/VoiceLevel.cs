namespace Content.Words;

/// <summary>Brings spoken lines to one loudness, as the ear judges it: a whispered word and a cheer both reach the player.</summary>
public static class VoiceLevel
{
    /// <summary>The synthesiser's samples per second; the filters below are made for them.</summary>
    public const int Rate = 48000;

    const float Target = -19, Ceiling = .7f;

    public static void Level(float[] samples)
    {
        float gain = MathF.Pow(10, (Target - Measure(samples)) / 20);
        for (int i = 0; i < samples.Length; i++) samples[i] = Bend(samples[i] * gain);
    }

    /// <summary>The part between the silences, which would make a count come late.</summary>
    public static Range Heard(float[] samples)
    {
        const int frame = Rate / 200;
        var levels = samples.Chunk(frame).Select(part => MathF.Sqrt(part.Sum(s => s * s) / frame)).ToArray();
        float silence = levels.Max() * .03f;
        int first = Array.FindIndex(levels, level => level > silence), last = Array.FindLastIndex(levels, level => level > silence);
        return Math.Max(0, (first - 1) * frame)..Math.Min(samples.Length, (last + 8) * frame);
    }

    /// <summary>Decibels of the parts that carry the line: blocks of 50 ms, without those 12 dB below the loudest.</summary>
    public static float Measure(ReadOnlySpan<float> samples)
    {
        // What the head adds in the treble, then what the ear misses in the bass.
        var treble = new Filter(1.53512486f, -2.69169619f, 1.19839281f, -1.69065929f, .73248077f);
        var bass = new Filter(1, -2, 1, -1.99004745f, .99007225f);
        const int block = Rate / 20;
        var powers = new List<float>();
        float sum = 0;
        for (int i = 0; i < samples.Length; i++)
        {
            float heard = bass.Next(treble.Next(samples[i]));
            sum += heard * heard;
            if ((i + 1) % block != 0) continue;
            powers.Add(sum / block);
            sum = 0;
        }
        if (powers.Count == 0) powers.Add(sum / Math.Max(1, samples.Length));
        float gate = powers.Max() / 16;
        return -.691f + 10 * MathF.Log10(powers.Where(p => p >= gate).Average() + 1e-12f);
    }

    /// <summary>Leaves most of a wave alone and rounds off what would go beyond the ceiling.</summary>
    static float Bend(float sample)
    {
        const float knee = Ceiling * .7f, room = Ceiling - knee;
        float size = MathF.Abs(sample);
        return size <= knee ? sample : MathF.CopySign(knee + room * MathF.Tanh((size - knee) / room), sample);
    }

    struct Filter(float b0, float b1, float b2, float a1, float a2)
    {
        float x1, x2, y1, y2;

        public float Next(float x)
        {
            float y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
            (x2, x1, y2, y1) = (x1, x, y1, y);
            return y;
        }
    }
}
