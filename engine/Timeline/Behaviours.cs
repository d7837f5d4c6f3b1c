namespace Engine;

/// <summary>What one evaluation of a timeline tells its behaviours.</summary>
/// <param name="Time">The timeline's time; for a clip's behaviour the clip's own.</param>
/// <param name="Delta">Seconds since the last evaluation; 0 after a jump.</param>
/// <param name="Target">What the track is bound to, if it is still alive.</param>
/// <param name="IsPlaying">False while a time is only looked at.</param>
/// <param name="Rate">For a clip's behaviour how much of the clip is over, from 0 to 1.</param>
public readonly record struct TimelineFrame(Director Director, double Time, float Delta, object? Target, bool IsPlaying, float Rate = 0);

/// <summary>Runs while the time lies within its clip.</summary>
public class ClipBehaviour
{
    /// <summary>The first evaluated frame within the clip.</summary>
    protected internal virtual void OnEnter(in TimelineFrame frame) { }

    protected internal virtual void OnFrame(in TimelineFrame frame) { }

    /// <summary>The first evaluated frame outside the clip, or the timeline's end.</summary>
    protected internal virtual void OnLeave() { }

    public ClipBehaviour Copy() => (ClipBehaviour)MemberwiseClone();
}

/// <summary>Sees all clips of a track together, in every evaluated frame, also when none is active.</summary>
public class MixerBehaviour
{
    /// <summary>One for each clip, in the track's order.</summary>
    public MixerInput[] Inputs { get; internal set; } = [];

    /// <summary>The track's place among those of its timeline.</summary>
    public int Layer { get; internal set; }

    protected internal virtual void OnFrame(in TimelineFrame frame) { }

    /// <summary>The timeline is taken apart.</summary>
    protected internal virtual void OnDestroyed() { }

    /// <summary>A shallow copy, for tracks that keep their mixer as a template.</summary>
    public MixerBehaviour Copy() => (MixerBehaviour)MemberwiseClone();
}

public sealed class MixerInput(TimelineClip clip, ClipBehaviour? behaviour)
{
    public TimelineClip Clip { get; } = clip;

    public ClipBehaviour? Behaviour { get; } = behaviour;

    /// <summary>0 outside the clip.</summary>
    public float Weight { get; internal set; }

    internal bool HasEntered, HasFailed;
}
