namespace Tavit;

public sealed class GenericAction(Action onActivate) : GameAction
{
    public override void Activate() => onActivate();
}

public sealed class TimeDelayAction(float duration) : GameAction
{
    float timeRemaining;

    public override void Activate() => timeRemaining = duration;

    public override bool Update() => (timeRemaining -= Time.Delta) > 0;
}

/// <summary>Lets a player say or play something; the next action may wait for its end. A loop goes on, but only its first round is waited for.</summary>
public sealed class PlaySoundAction(CuePlayer player, bool waitUntilComplete) : GameAction
{
    double heard;

    public override void Activate()
    {
        heard = 0;
        if (player.Cue != null) player.Start();
    }

    public override bool Update()
    {
        bool beginsAnew = player.Time < heard;
        heard = player.Time;
        return waitUntilComplete && !beginsAnew && player.Status is PlayerStatus.Preparing or PlayerStatus.Playing;
    }
}

/// <summary>Something is on its way until it has come far enough.</summary>
/// <param name="normalizedWaitTime">The share of the way after which the next action may begin.</param>
public class WaitForInterpolateAction(Interpolator interpolator, float normalizedWaitTime = 1) : GameAction
{
    public override bool Update() => interpolator.IsInterpolating && interpolator.NormalizedTime < normalizedWaitTime;
}

public sealed class InterpolateAction(Interpolator interpolator, float interpolationTime, Ease curve, Action<float> onUpdate, float normalizedWaitTime = 1)
    : WaitForInterpolateAction(interpolator, normalizedWaitTime)
{
    readonly Interpolator interpolator = interpolator;

    public override void Activate() => interpolator.Interpolate(interpolationTime, curve, onUpdate);

    public override void Kill() => interpolator.StopInterpolating(jumpToTarget: false);
}

/// <summary>Moves something to a place that may move, too; broken off, it is there at once.</summary>
public sealed class InterpolateTransformAction(InterpolateTransform interpolator, Func<(Vector3 Position, Quaternion Rotation)> getTargetOrientation,
    float interpolationTime, Ease curve) : GameAction
{
    public override void Activate() => interpolator.InterpolateTo(getTargetOrientation(), interpolationTime, curve);

    public override bool Update()
    {
        interpolator.Target = getTargetOrientation();
        return interpolator.IsInterpolating;
    }

    public override void Kill() => interpolator.StopInterpolating(jumpToTarget: true);
}
