namespace Engine;

public enum PlayerStatus { Stop = 0, Preparing = 1, Playing = 2, PlayEnd = 3, Error = 4 }

/// <summary>Plays one cue, as often at once as it is told to. Its settings count for what it starts afterwards.</summary>
public sealed class CuePlayer : IDisposable
{
    readonly List<Playback> playbacks = new(4);
    Cue? cue;
    SoundCategory? category;
    // How loud each channel of the sound is on the left and on the right speaker.
    Vector2 first = new(1, 0), second = new(0, 1);

    public Cue? Cue
    {
        get => cue;
        set
        {
            cue = value;
            (first, second) = value is { File.Channels: 1 } ? (Vector2.One, Vector2.Zero) : (new(1, 0), new(0, 1));
        }
    }

    /// <summary>Milliseconds into the sound at which it begins.</summary>
    public int StartTime { get; set; }

    /// <summary>Repeats also a cue that ends by itself.</summary>
    public bool Loop { get; set; }

    public float Volume { get; set; } = 1;

    /// <summary>In place of the cue's own category.</summary>
    public string? Category { set => category = value == null ? null : Sound.Category(value); }

    public PlayerStatus Status
    {
        get
        {
            if (playbacks.Count == 0) return PlayerStatus.Stop;
            var status = PlayerStatus.PlayEnd;
            foreach (var playback in playbacks)
            {
                if (playback.HasFailed) return PlayerStatus.Error;
                if (playback.Status == PlaybackStatus.Playing) return PlayerStatus.Playing;
                if (playback.Status == PlaybackStatus.Preparing) status = PlayerStatus.Preparing;
            }
            return status;
        }
    }

    /// <summary>Seconds into the sound of the latest playback.</summary>
    public double Time => playbacks.Count == 0 ? 0 : playbacks[^1].Time;

    /// <summary>What is heard around this moment, as loud as the sound is meant to be, whatever the volume.</summary>
    /// <returns>False when nothing sounds.</returns>
    public bool Listen(Span<float> mono) => Latest is { } playback && playback.Listen(mono);

    public Playback Start()
    {
        var playback = Prepare();
        playback.Resume();
        return playback;
    }

    /// <summary>A silent playback that begins at once when it is resumed.</summary>
    /// <exception cref="InvalidOperationException">The player has no cue.</exception>
    public Playback Prepare()
    {
        if (cue == null) throw new InvalidOperationException("The player has no cue.");
        playbacks.RemoveAll(static p => p.Status == PlaybackStatus.Removed);
        bool isLoop = Loop || cue.Settings.IsLoop;
        cue.Samples.Prepare();
        var playback = new Playback(this, cue, Sound.Mixer.Add(cue.Samples, StartTime * (Sound.Rate / 1000L), isLoop, Group, Gain));
        playbacks.Add(playback);
        return playback;
    }

    /// <summary>Ends all playbacks, as softly as the cue wants it.</summary>
    public void Stop() => End((int)((cue?.Settings.Release ?? 0) * Sound.Rate));

    public void StopWithoutRelease() => End(0);

    /// <summary>How loud one channel of the sound is on each speaker.</summary>
    public void SetSendLevel(int channel, float left, float right)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan((uint)channel, 1u);
        if (channel == 0) first = new(left, right); else second = new(left, right);
    }

    /// <summary>Lets volume, category and send levels count for what is playing already.</summary>
    public void UpdateAll()
    {
        foreach (var playback in playbacks) playback.Change(Group, Gain);
    }

    public void Dispose() => StopWithoutRelease();

    internal Playback? Latest => playbacks.Count == 0 ? null : playbacks[^1];

    internal void Forget(Playback playback) => playbacks.Remove(playback);

    SoundCategory Group => category ?? cue!.Category;

    // Both stored channels of a mono sound are the same.
    Vector4 Gain => Volume * cue!.Settings.Volume * (cue.File.Channels == 1 ? new Vector4(first, 0, 0) : new(first.X, second.Y, second.X, first.Y));

    void End(int release)
    {
        foreach (var playback in playbacks) playback.End(release);
        playbacks.Clear();
    }
}
