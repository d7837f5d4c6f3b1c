namespace Engine;

/// <summary>
/// What a voice sounds: interleaved stereo at <see cref="Sound.Rate"/>. Frames count on through a loop, so every frame has a number of its own.
/// </summary>
abstract class Source
{
    public abstract long Length { get; }

    /// <summary>As many frames as lie together from a frame on; empty when they aren't there (yet).</summary>
    public abstract ReadOnlySpan<float> At(long frame);
}

/// <summary>A sound that was decoded when it was loaded; all its voices share it.</summary>
sealed class Samples : Source
{
    readonly float[] frames;
    readonly bool isLoop;

    public Samples(SoundFile file)
    {
        var reader = new Resampler(file);
        frames = new float[reader.Length * 2];
        for (int done = 0; done < frames.Length;) done += reader.Read(frames.AsSpan(done)) * 2;
    }

    Samples(float[] frames) => (this.frames, isLoop) = (frames, true);

    /// <summary>The same sound without an end.</summary>
    public Samples Looped => field ??= new(frames);

    public override long Length => frames.Length / 2;

    public override ReadOnlySpan<float> At(long frame)
    {
        if (isLoop && frame >= Length) frame %= Length;
        return frame < 0 || frame >= Length ? [] : frames.AsSpan((int)frame * 2);
    }
}
