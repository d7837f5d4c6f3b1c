namespace Engine;

public enum PlaybackStatus { Preparing = 1, Playing = 2, Removed = 3 }

/// <summary>One sounding of a cue. It may be kept and asked after the sound is long over.</summary>
public readonly record struct Playback
{
    readonly CuePlayer player;
    readonly Cue cue;
    readonly Voice voice;
    readonly int id;

    internal Playback(CuePlayer player, Cue cue, Voice voice) => (this.player, this.cue, this.voice, id) = (player, cue, voice, voice.Id);

    /// <summary>A prepared playback counts as playing from the moment in which it could begin.</summary>
    public PlaybackStatus Status => !IsAlive || voice.HasEnded || voice.IsStopped ? PlaybackStatus.Removed
        : voice.IsReady ? PlaybackStatus.Playing : PlaybackStatus.Preparing;

    /// <summary>Seconds into the sound that are being heard now.</summary>
    public double Time
    {
        get
        {
            if (!IsAlive) return 0;
            double position = voice.PositionAt(Sound.Mixer.Clock.Now) / Sound.Rate;
            return voice.IsLoop ? position % cue.Length : position;
        }
    }

    /// <summary>The sound's own frames and rate.</summary>
    public (long Frames, int Rate) Format => cue == null ? default : (cue.File.Frames, cue.File.Rate);

    internal CueSettings Settings => cue.Settings;

    internal bool HasFailed => IsAlive && voice.HasFailed;

    bool IsAlive => voice != null && voice.Id == id;

    /// <summary>Starts a prepared playback; a running one is left alone.</summary>
    public void Resume()
    {
        if (IsAlive && !voice.MayStart) Sound.Mixer.Start(voice);
    }

    public void Stop()
    {
        End((int)((cue?.Settings.Release ?? 0) * Sound.Rate));
        player?.Forget(this);
    }

    internal void End(int release)
    {
        if (IsAlive) Sound.Mixer.Stop(voice, Math.Max(release, Voice.Smoothing));
    }

    internal void Change(SoundCategory category, Vector4 gain)
    {
        if (IsAlive) Sound.Mixer.Change(voice, category, gain);
    }

    /// <summary>The frames around the one that is heard now, as loud as the cue is meant to be: a listener who turns voices down still
    /// sees the lips move.</summary>
    /// <returns>False when nothing sounds.</returns>
    internal bool Listen(Span<float> mono)
    {
        if (!IsAlive || voice.HasEnded || voice.IsStopped || voice.Start == Voice.Never) return false;
        mono.Clear();
        long frame = (long)Sound.Mixer.Clock.Now - mono.Length / 2;
        Span<float> stereo = stackalloc float[512];
        for (int i = (int)Math.Max(0, voice.Start - frame); i < mono.Length;)
        {
            int count = voice.Read(frame + i, stereo[..Math.Min(stereo.Length, (mono.Length - i) * 2)]);
            if (count == 0) break;
            for (int k = 0; k < count; k++) mono[i++] = (stereo[k * 2] + stereo[k * 2 + 1]) * .5f * cue.Settings.Volume;
        }
        return true;
    }
}
