namespace Engine;

/// <summary>One sound of a loaded bank.</summary>
public sealed class Cue
{
    internal Cue(CueSettings settings, SoundFile file, bool isStreamed)
    {
        (Settings, File, Samples) = (settings, file, new(file, settings.IsLoop));
        if (!isStreamed) Samples.DecodeNow(settings);
    }

    public CueSettings Settings { get; }

    public SoundCategory Category => Sound.Category(Settings.Category);

    /// <summary>Seconds.</summary>
    public double Length => File.Frames / (double)File.Rate;

    internal SoundFile File { get; }

    internal Samples Samples { get; }
}
