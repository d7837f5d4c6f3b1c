namespace DALU2.Live;

/// <summary>How fast something moves that an animation carries, in the scene's time. After a jump it begins at rest.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class PhysicsBodyVelocityUpdater : Component
{
    /// <summary>Seconds. After more the way between is unknown.</summary>
    const double LongestStep = .1;

    double lastTime = -1;
    Vector3 lastPosition;

    /// <summary>Metres a second.</summary>
    public Vector3 Velocity { get; private set; }

    public void Reset() => (lastTime, lastPosition, Velocity) = (-1, default, default);

    protected override void OnEnabled() => Reset();

    protected override void OnLateUpdate()
    {
        if (!LiveApplication.Initialized) return;
        double time = LiveTimelineManager.Instance.SceneTime, passed = time - lastTime;
        var position = Transform.Position;
        Velocity = lastTime > 0 && passed is > 0 and < LongestStep ? (position - lastPosition) / (float)passed : default;
        (lastTime, lastPosition) = (time, position);
    }
}
