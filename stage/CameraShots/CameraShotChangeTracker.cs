namespace Tavit;

/// <summary>Tells when a timeline's camera has cut to another shot. Its owner asks it once a frame.</summary>
public sealed class CameraShotChangeTracker
{
    public interface IListener
    {
        void OnCameraShotChange(double newTime, double oldTime);
    }

    const string CameraTrack = "Camera";

    readonly List<IListener> listeners = [];
    (double Start, double End)[] clipRanges = [];
    /// <summary>The shot that was seen last; -1 between shots.</summary>
    int clipIndex = -1;
    double lastTime;

    public void RegisterCameraShots(TimelineAsset timeline) => RegisterClips(TimelineUtil.GetRootTrackByName(timeline, CameraTrack)?.Clips ?? []);

    public void RegisterClips(IEnumerable<TimelineClip> clips)
    {
        clipRanges = [.. clips.Select(clip => (clip.Start, clip.End)).OrderBy(range => range.Start)];
        ResetTracking();
    }

    public void ResetTracking() => (clipIndex, lastTime) = (-1, 0);

    public void AddListener(IListener listener)
    {
        if (listeners.Contains(listener)) Log.Warning($"Listener already exists: {listener}");
        else listeners.Add(listener);
    }

    public void RemoveListener(IListener listener) => listeners.Remove(listener);

    public void PerformTracking(Director director)
    {
        double time = director.Time, before = lastTime;
        lastTime = time;
        if (clipIndex >= 0 && Contains(clipIndex, time)) return;
        clipIndex = time > before ? FindAfter(clipIndex, time) : FindBefore(clipIndex < 0 ? clipRanges.Length : clipIndex, time);
        if (clipIndex < 0) return;
        // Some may leave when they are told.
        foreach (var listener in listeners.ToArray()) listener.OnCameraShotChange(time, before);
    }

    bool Contains(int index, double time) => time >= clipRanges[index].Start && time < clipRanges[index].End;

    int FindAfter(int index, double time)
    {
        while (++index < clipRanges.Length)
            if (Contains(index, time)) return index;
        return -1;
    }

    int FindBefore(int index, double time)
    {
        while (--index >= 0)
            if (Contains(index, time)) return index;
        return -1;
    }
}

/// <summary>Hair and clothes rest in the new pose when the camera cuts, instead of swinging in from the shot before.</summary>
public sealed class CameraShotSpringManagerUpdater : CameraShotChangeTracker.IListener
{
    SpringManager[] springManagers = [];

    public bool IsEnabled { get; set; } = true;

    public int ResetIterationCount { get; set; } = 5;

    public float ResetDeltaTime { get; set; } = TimeStepper.DefaultStep;

    public void SetSpringManagers(IEnumerable<SpringManager> newManagers) => springManagers = [.. newManagers];

    public void ClearSpringManagers() => springManagers = [];

    public void OnCameraShotChange(double newTime, double oldTime)
    {
        if (!IsEnabled) return;
        foreach (var manager in springManagers) manager.ResetToAnimationThisFrame(ResetIterationCount, ResetDeltaTime);
    }
}
