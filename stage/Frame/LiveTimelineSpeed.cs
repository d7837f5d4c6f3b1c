namespace DALU2.Live;

/// <summary>
/// Slow motion: a branch's timeline runs at other speeds for a while, although the scene's clock goes on evenly. Then it jumps to where
/// the scene is.
/// </summary>
public sealed class LiveTimelineSpeed
{
    public sealed class SpeedChange
    {
        /// <summary>Of the timeline, counted as the scene's frames are.</summary>
        [Authored] public int Frame;
        /// <summary>At most 1.</summary>
        [Authored] public float Speed = 1;

        internal double Time => LiveTimelineManager.ConvertFrameToTime(Frame);
    }

    /// <summary>Here the usual speed begins again.</summary>
    [Authored] public int ResetFrame;
    /// <summary>In their order.</summary>
    [Authored] public List<SpeedChange> SpeedChanges = [];

    double Reset => LiveTimelineManager.ConvertFrameToTime(ResetFrame);

    bool IsWithin(double time) => SpeedChanges.Count > 0 && time > SpeedChanges[0].Time && time < Reset;

    /// <param name="time">What the timeline shows.</param>
    public double ToSceneTime(double time)
    {
        if (!IsWithin(time)) return time;
        double scene = SpeedChanges[0].Time;
        for (int i = 0; i < SpeedChanges.Count && SpeedChanges[i].Time < time; i++)
            scene += (Math.Min(time, EndOf(i)) - SpeedChanges[i].Time) / SpeedChanges[i].Speed;
        return scene;
    }

    /// <summary>What the timeline shows at a time of the scene.</summary>
    public double FromSceneTime(double sceneTime)
    {
        if (!IsWithin(sceneTime)) return sceneTime;
        double scene = SpeedChanges[0].Time;
        for (int i = 0; ; i++)
        {
            var change = SpeedChanges[i];
            double end = scene + (EndOf(i) - change.Time) / change.Speed;
            if (sceneTime < end || i == SpeedChanges.Count - 1) return change.Time + (sceneTime - scene) * change.Speed;
            scene = end;
        }
    }

    double EndOf(int change) => change + 1 < SpeedChanges.Count ? SpeedChanges[change + 1].Time : Reset;

    public double GetSpeed(double time)
    {
        if (SpeedChanges.Count == 0 || time >= Reset) return 1;
        double speed = 1;
        foreach (var change in SpeedChanges)
            if (time >= change.Time) speed = change.Speed;
        return speed;
    }

    /// <summary>The scene has left the stretch in which the timeline still is.</summary>
    public bool IsOver(double time) => IsWithin(time) && ToSceneTime(time) >= Reset;
}
