namespace Engine;

/// <summary>One sound of a loaded bank.</summary>
public sealed class Cue
{
    readonly Samples? samples;

    internal Cue(CueSettings settings, SoundFile file, bool isStreamed)
    {
        (Settings, File) = (settings, file);
        if (!isStreamed) samples = new(file);
    }

    public CueSettings Settings { get; }

    public SoundCategory Category => Sound.Category(Settings.Category);

    /// <summary>Seconds.</summary>
    public double Length => File.Frames / (double)File.Rate;

    internal SoundFile File { get; }

    internal Source Open(long from, bool isLoop) => samples == null ? new SoundStream(File, from, isLoop) : isLoop ? samples.Looped : samples;
}
