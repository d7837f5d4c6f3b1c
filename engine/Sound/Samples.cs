namespace Engine;

/// <summary>
/// A sound as it is mixed, at <see cref="Sound.Rate"/>; all voices share it. A long one is decoded from its beginning while it plays
/// already, which takes a hundredth of the time that it lasts. So every place in it is reached at once and exactly.
/// </summary>
sealed class Samples(SoundFile file, bool isLoop)
{
    /// <summary>What has to be there before a voice begins.</summary>
    const int Lead = Sound.Rate / 4;

    const float Scale = 1f / short.MaxValue;
    readonly int channels = file.Channels;
    short[]? samples;
    long decoded;

    public long Length { get; } = Resampler.LengthOf(file);

    public bool HasFailed { get; private set; }

    /// <summary>Decodes beside the game what isn't decoded yet.</summary>
    public void Prepare()
    {
        if (samples != null) return;
        samples = new short[Length * channels];
        Task.Run(() =>
        {
            try
            {
                Decode();
            }
            catch (Exception e)
            {
                Log.Error("A sound can't be decoded.", e);
                HasFailed = true;
            }
        });
    }

    /// <exception cref="InvalidDataException">The file is damaged.</exception>
    public void DecodeNow(CueSettings settings)
    {
        samples = new short[Length * channels];
        Decode();
        if (settings.Throat > 0) SpeechTone.Apply(samples, settings.Clarity);
    }

    /// <summary>A voice may begin with this frame.</summary>
    public bool IsReadyAt(long frame) => Volatile.Read(ref decoded) >= Math.Min(frame + Lead, Length);

    /// <returns>How many frames were written; fewer than there is room for at an end, none where they aren't there (yet).</returns>
    public int Read(long frame, Span<float> stereo)
    {
        int count = (int)Math.Min(stereo.Length / 2, Volatile.Read(ref decoded) - frame);
        if (frame < 0 || count <= 0) return 0;
        var from = samples.AsSpan((int)frame * channels);
        if (channels == 1)
            for (int i = 0; i < count; i++) stereo[i * 2] = stereo[i * 2 + 1] = from[i] * Scale;
        else
            for (int i = 0; i < count * 2; i++) stereo[i] = from[i] * Scale;
        return count;
    }

    void Decode()
    {
        var reader = new Resampler(file, isLoop);
        float[] part = new float[8192];
        for (int done = 0, count; (count = reader.Read(part) * 2) > 0;)
        {
            // The first frames of a loop come once more at its end, when it is known what sounds before them.
            for (int i = 0; i < count; i += 3 - channels) samples![done++ % samples.Length] = (short)MathF.Round(Math.Clamp(part[i], -1, 1) * short.MaxValue);
            Volatile.Write(ref decoded, Math.Min(done / channels, Length));
        }
    }
}
