namespace Engine;

/// <summary>What was heard from its beginning to its disposal, as interleaved stereo.</summary>
public sealed class Recording : IDisposable
{
    float[] samples = new float[Sound.Rate * 2];
    int length;

    public ReadOnlySpan<float> Samples => samples.AsSpan(0, length);

    public void Dispose() => Sound.End(this);

    internal Span<float> Next(int frames)
    {
        if (length + frames * 2 > samples.Length) Array.Resize(ref samples, Math.Max(samples.Length * 2, length + frames * 2));
        length += frames * 2;
        return samples.AsSpan(length - frames * 2, frames * 2);
    }
}
