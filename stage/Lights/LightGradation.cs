namespace DALU2.Live.LightObject;

/// <summary>
/// Values that lie side by side on a lamp's face and may run along it. What a clip gave stays as it is; a merge may write what it makes of it,
/// in every frame, and that is what the face shows.
/// </summary>
public sealed class LightGradation<T>
{
    readonly List<T> given = [], shown = [];

    public bool IsOn { get; private set; }
    public bool IsLoop { get; private set; }
    public bool IsBlend { get; private set; }
    public bool IsResetLoopEnd { get; private set; }
    public float Rate { get; private set; }
    public float UVRateScale { get; private set; } = 1;

    /// <summary>What the face shows.</summary>
    public IReadOnlyList<T> Values => shown;

    /// <summary>Shows the list as a clip's animation says.</summary>
    /// <param name="encode">Gives each value the form of what is seen on screen.</param>
    public void Show(List<T> values, LightObjectAnimation animation, float rhythmTime, Func<T, T> encode)
    {
        (IsOn, IsLoop, IsBlend) = (true, animation.IsLoop, animation.BlendType != LightObjectAnimationBlendType.None);
        (IsResetLoopEnd, UVRateScale) = (animation.ResetLoopEnd, animation.LineGradationUVRateScale);
        Rate = LiveLightObjectAnimationUtil.ComputeGradationRate(rhythmTime, values.Count, IsLoop, animation.LineGradationFlowColor);
        given.Clear();
        for (int i = 0; i < values.Count; i++) given.Add(encode(values[i]));
        Merge(static value => value);
    }

    /// <summary>Shows something else in place of each value that the clip gave.</summary>
    public void Merge(Func<T, T> change)
    {
        shown.Clear();
        for (int i = 0; i < given.Count; i++) shown.Add(change(given[i]));
    }

    /// <summary>The face has one value again.</summary>
    public void End() => IsOn = false;
}
