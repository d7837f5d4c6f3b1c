namespace DALU2.Live;

/// <summary>
/// A clip that runs through a list of values in time with the song. It hands itself to its target, which calls it back for each member; the
/// member then asks <see cref="At"/> where the list stands for it.
/// </summary>
public abstract class AnimatedClip<TTarget> : TellingClip<TTarget> where TTarget : class
{
    [Authored] public LightObjectAnimation Animation = new();
    /// <summary>The place in the list, for an animation that is moved by hand.</summary>
    [Authored] public float ManualTime;

    LightObjectAnimationInput moment;

    protected abstract int DataCount { get; }

    protected abstract void Animate(TTarget target);

    /// <summary>For clips that need more of the frame than where the list stands.</summary>
    protected virtual void OnTell(in TimelineFrame frame) { }

    protected sealed override void Tell(TTarget target, in TimelineFrame frame)
    {
        if (DataCount == 0) return;
        var scene = LiveTimelineManager.HasInstance ? LiveTimelineManager.Instance : null;
        float time = Animation.AdjustType == LightObjectAnimationAdjustType.Manual ? ManualTime : (float)(scene?.SceneTime ?? 0);
        moment = new(DataCount, 0, 1, frame.Rate, time, scene?.RhythmManager);
        OnTell(in frame);
        Animate(target);
    }

    protected LightObjectAnimationOutput At(int index, int count) =>
        LiveLightObjectAnimationUtil.ComputeAnimationTime(Animation, moment with { LightObjectIndex = index, LightObjectCount = count });

    /// <inheritdoc cref="AnimatedValues.Override"/>
    protected static float Override(float value, float by) => AnimatedValues.Override(value, by);
}

public static class AnimatedValues
{
    /// <summary>Pulls a value towards another by that other value itself: 0 leaves it alone, 1 forces 1.</summary>
    public static float Override(float value, float by) => float.Lerp(value, by, Math.Clamp(by, 0, 1));
}

/// <summary>In which form a clip's colours and brightnesses are written down.</summary>
public enum ColorSpaceType { Gamma = 0, Linear = 1 }

public static class ColorSpaces
{
    /// <summary>As on screen.</summary>
    public static float ToGamma(this ColorSpaceType space, float value) => space == ColorSpaceType.Linear ? Color.ToGamma(value) : value;

    public static Color ToGamma(this ColorSpaceType space, Color value) => space == ColorSpaceType.Linear ? value.ToGamma() : value;
}
