namespace Engine;

/// <summary>
/// Reads a sound as the mixer wants it: two channels, <see cref="Sound.Rate"/> frames a second.
/// </summary>
sealed class Resampler
{
    const int Taps = 32, Chunk = 2048;
    readonly SoundFile file;
    readonly bool isLoop;
    readonly int up, down;
    readonly float[] kernel, raw, left = new float[Taps + Chunk], right = new float[Taps + Chunk];
    // The source's frame that stands first in both, and how many stand there.
    long first, position;
    int held;
    SoundFile.Reader reader;
    bool hasEnded;

    /// <param name="isLoop">Behind the end it begins anew, for as long as neighbouring frames matter.</param>
    public Resampler(SoundFile file, bool isLoop)
    {
        (this.file, this.isLoop) = (file, isLoop);
        reader = file.Open();
        int common = (int)BigInteger.GreatestCommonDivisor(file.Rate, Sound.Rate);
        (up, down) = (Sound.Rate / common, file.Rate / common);
        Length = LengthOf(file);
        kernel = up == down ? [] : Kernel(up, Math.Min(1, up / (double)down));
        raw = new float[Chunk * file.Channels];
        // Silence stands before the first frame.
        first = 1 - Taps / 2;
        held = Taps / 2 - 1;
    }

    public long Length { get; }

    public static long LengthOf(SoundFile file) => (file.Frames * Sound.Rate + file.Rate - 1) / file.Rate;

    /// <returns>How many frames were written; none at the end.</returns>
    public int Read(Span<float> stereo)
    {
        int count = (int)Math.Min(stereo.Length / 2, Length + (isLoop ? Taps : 0) - position);
        for (int i = 0; i < count; i++, position++)
        {
            long at = position * down;
            int start = (int)(at / up - Taps / 2 + 1 - first);
            if (start + Taps > held) start -= Refill(start);
            if (up == down)
            {
                (stereo[i * 2], stereo[i * 2 + 1]) = (left[start + Taps / 2 - 1], right[start + Taps / 2 - 1]);
                continue;
            }
            var weights = kernel.AsSpan((int)(at % up) * Taps, Taps);
            stereo[i * 2] = Sum(weights, left.AsSpan(start, Taps));
            stereo[i * 2 + 1] = Sum(weights, right.AsSpan(start, Taps));
        }
        return count;
    }

    /// <summary>Drops the frames that are done and reads on behind the others.</summary>
    int Refill(int done)
    {
        held -= done;
        left.AsSpan(done, held).CopyTo(left);
        right.AsSpan(done, held).CopyTo(right);
        first += done;
        while (held < Taps)
        {
            int channels = reader.Channels, count = hasEnded ? 0 : reader.Read(raw);
            if (count == 0 && isLoop) count = (reader = file.Open()).Read(raw);
            if (count == 0)
            {
                hasEnded = true;
                count = Chunk;
                left.AsSpan(held, count).Clear();
                right.AsSpan(held, count).Clear();
            }
            else
            {
                for (int i = 0; i < count; i++)
                {
                    left[held + i] = raw[i * channels];
                    right[held + i] = raw[i * channels + channels - 1];
                }
            }
            held += count;
        }
        return done;
    }

    static float Sum(ReadOnlySpan<float> weights, ReadOnlySpan<float> samples)
    {
        var sum = Vector<float>.Zero;
        for (int i = 0; i < Taps; i += Vector<float>.Count) sum += new Vector<float>(weights[i..]) * new Vector<float>(samples[i..]);
        return Vector.Sum(sum);
    }

    /// <summary>A windowed sine cardinal for each place between two frames.</summary>
    static float[] Kernel(int phases, double cutoff)
    {
        cutoff *= .94;
        float[] kernel = new float[phases * Taps];
        for (int phase = 0; phase < phases; phase++)
        {
            var weights = kernel.AsSpan(phase * Taps, Taps);
            float sum = 0;
            for (int k = 0; k < Taps; k++)
            {
                double x = k - (Taps / 2 - 1) - phase / (double)phases;
                double window = .42 + .5 * Math.Cos(2 * Math.PI * x / Taps) + .08 * Math.Cos(4 * Math.PI * x / Taps);
                weights[k] = (float)(window * (x == 0 ? cutoff : Math.Sin(Math.PI * x * cutoff) / (Math.PI * x)));
                sum += weights[k];
            }
            foreach (ref float weight in weights) weight /= sum;
        }
        return kernel;
    }
}
