namespace Engine;

/// <summary>
/// What a voice sounds: interleaved stereo at <see cref="Sound.Rate"/>. Frames count on through a loop, so every frame has a number of its own.
/// </summary>
abstract class Source
{
    public abstract long Length { get; }

    /// <returns>How many frames were written; fewer than there is room for at an end, none where they aren't there (yet).</returns>
    public abstract int Read(long frame, Span<float> stereo);
}

/// <summary>A sound that was decoded when it was loaded; all its voices share it.</summary>
sealed class Samples : Source
{
    readonly short[] samples;
    readonly int channels;
    readonly bool isLoop;

    public Samples(SoundFile file)
    {
        var reader = new Resampler(file);
        channels = file.Channels;
        samples = new short[reader.Length * channels];
        float[] part = new float[4096];
        for (int done = 0; done < samples.Length;)
        {
            int count = reader.Read(part) * 2;
            for (int i = 0; i < count; i += 3 - channels) samples[done++] = (short)MathF.Round(Math.Clamp(part[i], -1, 1) * short.MaxValue);
        }
    }

    Samples(Samples once) => (samples, channels, isLoop) = (once.samples, once.channels, true);

    /// <summary>The same sound without an end.</summary>
    public Samples Looped => field ??= new(this);

    public override long Length => samples.Length / channels;

    public override int Read(long frame, Span<float> stereo)
    {
        if (isLoop && frame >= Length) frame %= Length;
        if (frame < 0 || frame >= Length) return 0;
        var from = samples.AsSpan((int)frame * channels);
        int count = Math.Min(stereo.Length / 2, from.Length / channels);
        const float Scale = 1f / short.MaxValue;
        if (channels == 1)
            for (int i = 0; i < count; i++) stereo[i * 2] = stereo[i * 2 + 1] = from[i] * Scale;
        else
            for (int i = 0; i < count * 2; i++) stereo[i] = from[i] * Scale;
        return count;
    }
}
