namespace Engine;

public enum DirectorState { Paused = 0, Playing = 1 }

/// <summary>What happens at the end: stand still there, begin again, or stop and go back to the start.</summary>
public enum DirectorWrap { Hold = 0, Loop = 1, None = 2 }

/// <summary>Plays a timeline.</summary>
[Runs(Animation = AnimationOrder.Timelines)]
public sealed class Director : Component
{
    /// <summary>
    /// Setting the time further than this is a jump. Less forwards is time that has passed; less back is a correction of the clock, for which no
    /// signal fires twice.
    /// </summary>
    const double LongestStep = .5;

    [Authored] TimelineAsset? asset;
    [Authored] DirectorWrap wrap;
    [Authored] bool playsOnLoad = true;

    readonly Dictionary<Track, object> bindings = [];
    readonly List<Director> followers = [];
    Director? leader;
    TimelineGraph? graph;
    double time, shown = double.NegativeInfinity, firedUpTo = double.NegativeInfinity;

    /// <summary>Replacing it while playing begins the new one at the same time.</summary>
    public TimelineAsset? Asset
    {
        get => asset;
        set
        {
            asset = value;
            Rebuild();
        }
    }

    public DirectorWrap Wrap { get => wrap; set => wrap = value; }

    public bool PlaysOnLoad { get => playsOnLoad; set => playsOnLoad = value; }

    public DirectorState State { get; private set; }

    /// <summary>A director that begins to play takes over what another timeline has moved meanwhile.</summary>
    internal int Beginnings { get; private set; }

    public double Speed { get; set; } = 1;

    /// <summary>Overrides the asset's length; infinite for a director that only leads others.</summary>
    public double? FixedDuration { get; set; }

    public double Duration => FixedDuration ?? graph?.Duration ?? asset?.Duration ?? 0;

    /// <summary>It stands at its end, by itself or with its leader.</summary>
    bool IsHeld => time >= Duration && (wrap == DirectorWrap.Hold || leader.Alive() is { IsHeld: true });

    /// <summary>Setting it jumps: nothing in between happens, and the picture changes with the next evaluation.</summary>
    public double Time
    {
        get => time;
        set
        {
            bool isCorrection = value <= time && time - value <= LongestStep;
            if (!isCorrection) firedUpTo = value > 0 ? Math.BitDecrement(value) : double.NegativeInfinity;
            time = value;
            foreach (var follower in followers) follower.Time = value;
        }
    }

    /// <summary>Raised when the end was reached or <see cref="Stop"/> called.</summary>
    public event Action? Stopped;

    /// <summary>It plays, pauses, jumps and stops with this one, at its speed, and begins anew when it does. Leading it again changes nothing.</summary>
    public void Lead(Director follower)
    {
        if (follower.leader == this) return;
        follower.leader?.followers.Remove(follower);
        follower.leader = this;
        followers.Add(follower);
    }

    /// <param name="target">What the track works on, or the object that has it; null unbinds the track.</param>
    public void Bind(Track track, object? target)
    {
        if (target is SceneObject thing) target = track.TargetOn(thing);
        object? before = GetBinding(track);
        if (target == null) bindings.Remove(track); else bindings[track] = target;
        if (before is Animator figure && !bindings.ContainsValue(figure)) figure.GiveBack(this);
    }

    public object? GetBinding(Track track) => bindings.TryGetValue(track, out object? target) && target is not IMortal { IsAlive: false } ? target : null;

    public void Play()
    {
        if (State == DirectorState.Paused) Beginnings++;
        State = DirectorState.Playing;
        foreach (var follower in followers) follower.Play();
    }

    public void Pause()
    {
        State = DirectorState.Paused;
        foreach (var follower in followers) follower.Pause();
    }

    public void Resume() => Play();

    public void Stop()
    {
        State = DirectorState.Paused;
        graph?.Destroy();
        graph = null;
        Time = 0;
        firedUpTo = double.NegativeInfinity;
        foreach (var follower in followers) follower.Stop();
        Stopped?.Invoke();
    }

    /// <summary>
    /// For callers that keep the time themselves: goes on to a time, with everything that happens on the way. After a small step back nothing
    /// happens twice.
    /// </summary>
    public void PlayTo(double wanted) => Advance(wanted - time);

    /// <summary>Shows the present time once. Signals stay silent.</summary>
    public void Evaluate()
    {
        double passed = time - shown;
        Evaluate(Math.Abs(passed) <= LongestStep ? (float)passed : 0, isPlaying: false);
        foreach (var follower in followers) follower.Evaluate();
    }

    /// <summary>Makes all behaviours anew: call it after changing tracks or clips of a timeline in use.</summary>
    public void Rebuild()
    {
        graph?.Destroy();
        graph = null;
    }

    protected internal override void OnStarted()
    {
        if (playsOnLoad && asset != null && State == DirectorState.Paused) Play();
    }

    protected internal override void OnAnimate()
    {
        if (State == DirectorState.Playing && leader.Alive() == null) Advance(Engine.Time.Delta * Speed);
    }

    protected internal override void OnDestroyed() => Rebuild();

    void Advance(double seconds)
    {
        double duration = Duration;
        time += seconds;
        if (time >= duration && wrap == DirectorWrap.Loop && duration > 0)
        {
            // What lies before the end still happens in this round.
            double rest = time % duration;
            time = duration;
            Evaluate((float)seconds, isPlaying: true);
            (time, firedUpTo) = (rest, double.NegativeInfinity);
            foreach (var follower in followers)
            {
                follower.Time = 0;
                follower.Play();
            }
        }
        else if (time >= duration)
        {
            time = duration;
            if (wrap == DirectorWrap.None && !IsHeld)
            {
                Evaluate((float)seconds, isPlaying: true);
                Stop();
                return;
            }
        }
        Evaluate((float)seconds, isPlaying: true);
        foreach (var follower in followers)
            if (follower.State == DirectorState.Playing) follower.PlayTo(time);
    }

    void Evaluate(float delta, bool isPlaying)
    {
        if (asset == null) return;
        graph ??= new(this, asset);
        shown = time;
        // Clips end just before their end, but a director that holds its last moment still shows them.
        graph.Evaluate(IsHeld ? Math.BitDecrement(Duration) : time, delta, isPlaying);
        if (!isPlaying)
        {
            graph.Apply();
            return;
        }
        double from = firedUpTo;
        firedUpTo = Math.Max(firedUpTo, time);
        graph.Fire(from, time);
    }
}
