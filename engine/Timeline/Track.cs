namespace Engine;

/// <summary>
/// A row of a timeline. A family of tracks is a track, a clip asset with a <c>Template</c>, a behaviour and a mixer; most need only
/// one of the last two.
/// </summary>
/// <param name="clipName">What a new clip is called.</param>
public abstract class Track(string clipName = "")
{
    [Authored] string name = "";
    [Authored] bool muted;
    [Authored] List<TimelineClip> clips = [];
    [Authored] List<Track> children = [];

    public string Name { get => name; set => name = value; }

    /// <summary>A muted track is left out when the timeline is built.</summary>
    public bool Muted { get => muted; set => muted = value; }

    public Track? Parent { get; private set; }

    public IReadOnlyList<TimelineClip> Clips => clips;

    /// <summary>In the order in which they were added.</summary>
    public IReadOnlyList<Track> Children
    {
        get
        {
            foreach (var child in children) child.Parent = this;
            return children;
        }
    }

    public virtual double End => clips.Select(c => c.End).Append(0).Max();

    /// <summary>Overlapping clips share their weight; otherwise each counts fully and the later one wins.</summary>
    public virtual bool BlendsClips => false;

    /// <summary>What a new clip is called.</summary>
    protected virtual string ClipName => clipName;

    public TimelineClip AddClip(ClipAsset asset, double start, double duration, string? displayName = null)
    {
        var clip = new TimelineClip(asset, start, duration, displayName ?? ClipName);
        clips.Add(clip);
        return clip;
    }

    /// <summary>Called when a timeline is built; hands the track's settings to its clips' templates where a family wants that.</summary>
    protected internal virtual MixerBehaviour CreateMixer() => new();

    /// <summary>What it works on when it is bound to an object.</summary>
    protected internal virtual object? TargetOn(SceneObject thing) => thing;

    /// <summary>The timeline ends here: takes back what the track has changed, so that nothing of it outlives the timeline.</summary>
    /// <param name="target">None for a track that isn't bound, or whose target is gone.</param>
    protected internal virtual void Release(object? target) { }

    internal void Add(Track child)
    {
        children.Add(child);
        child.Parent = this;
    }

    internal void Remove(Track child) => children.Remove(child);

    internal IEnumerable<Track> WithChildren() => Children.SelectMany(c => c.WithChildren()).Prepend(this);
}

/// <summary>A row that works on a component of one kind.</summary>
/// <param name="clipName">What a new clip is called.</param>
public abstract class Track<TTarget>(string clipName = "") : Track(clipName) where TTarget : class
{
    protected internal sealed override object? TargetOn(SceneObject thing) => thing.Get<TTarget>();

    protected internal sealed override void Release(object? target)
    {
        if (target is TTarget led) Release(led);
    }

    /// <summary>The timeline doesn't lead the target any more.</summary>
    protected virtual void Release(TTarget target) => (target as TimelineTarget)?.Rest();
}

/// <summary>Only holds other tracks.</summary>
public sealed class GroupTrack : Track;
