namespace Engine;

/// <summary>Turns the sum down, block by block, before it would get too loud; it knows the next block while it finishes one.</summary>
sealed class Limiter
{
    const float Ceiling = .97f, Recovery = .02f;
    // The gain at the beginning of each block of the last seconds: mixing may return to any of them.
    readonly float[] gains = new float[1024];
    long known = -1;

    /// <summary>Goes on from a block whose sum may be another one now.</summary>
    public void Return(long block, ReadOnlySpan<float> samples)
    {
        float before = block > known ? 1 : gains[block % gains.Length];
        gains[block % gains.Length] = Math.Min(before, Bearable(samples));
    }

    public void Apply(long block, Span<float> samples, ReadOnlySpan<float> next)
    {
        float from = gains[block % gains.Length];
        float to = Math.Min(from + (1 - from) * Recovery, Math.Min(Bearable(samples), Bearable(next)));
        if (to > .9999f) to = 1;
        known = block + 1;
        gains[known % gains.Length] = to;
        if (from == 1 && to == 1) return;
        float step = (to - from) / samples.Length;
        for (int i = 0; i < samples.Length; i++) samples[i] *= from + step * i;
    }

    static float Bearable(ReadOnlySpan<float> samples)
    {
        var peaks = Vector<float>.Zero;
        for (int i = 0; i < samples.Length; i += Vector<float>.Count) peaks = Vector.Max(peaks, Vector.Abs(new Vector<float>(samples[i..])));
        float peak = 0;
        for (int i = 0; i < Vector<float>.Count; i++) peak = Math.Max(peak, peaks[i]);
        return peak > Ceiling ? Ceiling / peak : 1;
    }
}
