namespace Tavit;

/// <summary>Leads a value from 0 to 1, over the frames that it takes.</summary>
public class Interpolator : Component
{
    /// <summary>Less is no time.</summary>
    const float ShortestTime = .001f;

    Action<float> onUpdate = static _ => { };
    Ease curve;
    float transitionTime = 1;

    public float NormalizedTime { get; private set; } = 1;

    public float CurrentValue { get; private set; }

    public float timeScale = 1;

    public bool IsInterpolating => NormalizedTime < 1;

    /// <summary>The first value comes with the next frame; without time the last one comes at once.</summary>
    public void Interpolate(float newTransitionTime, Ease newCurve, Action<float> onUpdateHandler)
    {
        (transitionTime, curve, onUpdate) = (newTransitionTime, newCurve, onUpdateHandler);
        NormalizedTime = transitionTime > ShortestTime ? 0 : 1;
        if (!IsInterpolating) Show();
    }

    public void StopInterpolating(bool jumpToTarget)
    {
        bool wasOnItsWay = IsInterpolating;
        NormalizedTime = 1;
        if (jumpToTarget && wasOnItsWay) Show();
    }

    protected override void OnLateUpdate()
    {
        if (!IsInterpolating) return;
        NormalizedTime = Math.Clamp(NormalizedTime + Time.Delta * timeScale / transitionTime, 0, 1);
        Show();
    }

    void Show() => onUpdate(CurrentValue = curve.At(NormalizedTime));
}

/// <summary>Moves its object through the world and leaves its turn alone.</summary>
public sealed class InterpolatePosition : Interpolator
{
    public void InterpolateTo(Vector3 end, float time, Ease curve = Ease.InOutQuad) => InterpolateTo(Transform.Position, end, time, curve);

    public void InterpolateTo(Vector3 start, Vector3 end, float time, Ease curve = Ease.InOutQuad) =>
        Interpolate(time, curve, share => Transform.Position = Vector3.Lerp(start, end, Math.Clamp(share, 0, 1)));
}

/// <summary>Moves and turns its object to another place in the world.</summary>
public sealed class InterpolateTransform : Interpolator
{
    /// <summary>May change on the way.</summary>
    public (Vector3 Position, Quaternion Rotation) Target { get; set; }

    public void InterpolateTo((Vector3 Position, Quaternion Rotation) target, float time, Ease curve = Ease.InOutQuad)
    {
        Target = target;
        var (position, rotation) = (Transform.Position, Transform.Rotation);
        Interpolate(time, curve, share => Transform.SetPlace(
            Vector3.Lerp(position, Target.Position, share), Quaternion.Slerp(rotation, Target.Rotation, share)));
    }
}
