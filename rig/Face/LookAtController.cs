namespace Tavit;

/// <summary>
/// Lets eyes and head look at something. The eyes go there at once; the head follows a point that sets out late, gains speed and comes
/// gently to rest.
/// </summary>
[Runs(Late = LateOrder.Eyes)]
public sealed class LookAtController : Component
{
    public enum LookState { Idle, Targeting }

    const float Step = 1f / 120, NearestLook = 1;
    const int MostSteps = 10;

    [Authored] public float targettingWeight = 1;
    [Authored] public Vector3 lookTargetPosition;
    [Authored] public Transform? lookTarget;
    /// <summary>Where the look comes from, and which way it goes at rest.</summary>
    [Authored] public Transform? lookPivot;
    /// <summary>Says whether the target is behind him; the look pivot unless set.</summary>
    [Authored] public Transform? neckPivot;
    /// <summary>Seconds before the head follows, and before it gives up.</summary>
    [Authored] public float startTargettingDelay = .5f, stopTargettingDelay = .5f;
    /// <summary>Metres to the side of the look that make the head move, and that are near enough.</summary>
    [Authored] public float startThreshold = .3f, stopThreshold = 1;
    [Authored] public float maxSpeed = 3, acceleration = 6, damping = -1;
    /// <summary>Cosine of the angle from which on something is behind him.</summary>
    [Authored] public float targetLostBehindThreshold = -.5f;

    IKHeadLook? headLookController;
    Vector3 currentVelocity, currentLookPosition, lastKnownTargetPosition;
    bool isAccelerating;
    float timeRemaining;
    readonly SteppedUpdater steps = new();
    Action<float>? step;

    public LookState State { get; private set; }

    public Vector3 CurrentVelocity => currentVelocity;

    /// <summary>What the head looks at.</summary>
    public Vector3 CurrentLookPosition => currentLookPosition;

    public EyeLookNew? EyeLookController { get; private set; }

    public AutoLookAtTargetToggle? AutoTargetToggle { get; set; }

    public Transform? NeckPivot { get => neckPivot; set => neckPivot = value; }

    Transform Pivot => lookPivot.Alive() ?? Transform;

    /// <summary>Looks at a place.</summary>
    public void LookAt(Vector3 targetPosition) => LookAt(targetPosition, targettingWeight);

    public void LookAt(Vector3 targetPosition, float weight) => (lookTarget, lookTargetPosition, targettingWeight) = (null, targetPosition, weight);

    /// <summary>Looks at something, wherever it goes.</summary>
    public void LookAt(Transform? targetTransform) => LookAt(targetTransform, targettingWeight);

    public void LookAt(Transform? targetTransform, float weight)
    {
        (lookTarget, targettingWeight) = (targetTransform, weight);
        if (targetTransform.Alive() is { } target) lookTargetPosition = target.Position;
    }

    public void ClearLookTarget() => (lookTarget, targettingWeight) = (null, 0);

    /// <summary>Puts a pivot between the eyes.</summary>
    /// <returns>False when he has no head.</returns>
    public bool CreateLookPivot()
    {
        if (Object.FindBoneBySubstring("head") is not { } head) return false;
        lookPivot = new SceneObject("Look Pivot", head).Transform;
        Vector3[] eyes = [.. Object.FindAll<Renderer>(inactive: true)
            .Where(r => r.Object.Name.Contains("eye", StringComparison.OrdinalIgnoreCase) || r.Object.Name.Contains("pup", StringComparison.OrdinalIgnoreCase))
            .Select(r => r.Bounds.Center)];
        if (eyes.Length > 0) lookPivot.Position = eyes.Aggregate(Vector3.Zero, static (sum, eye) => sum + eye) / eyes.Length;
        return true;
    }

    protected override void OnStarted()
    {
        State = LookState.Idle;
        lookPivot = Pivot;
        headLookController = Object.Get<IKHeadLook>();
        if (headLookController != null) headLookController.ikActive = true;
        EyeLookController = Object.Get<EyeLookNew>();
        if (EyeLookController != null) (EyeLookController.selfEyePivot, EyeLookController.updateAutomatically) = (lookPivot, false);
        currentVelocity = default;
        currentLookPosition = lastKnownTargetPosition = lookPivot.Position + lookPivot.Forward * 2.5f;
        isAccelerating = false;
        timeRemaining = startTargettingDelay;
        if (lookTarget.Alive() == null) LookAt(AutoLookAtTargetToggle.FindMainCamera(), 0);
    }

    /// <summary>The eyes go on without it.</summary>
    protected override void OnDisabled()
    {
        if (EyeLookController.Alive() is { } eyes) eyes.updateAutomatically = true;
    }

    protected override void OnLateUpdate()
    {
        if (AutoTargetToggle.Alive() is { } toggle && toggle.ComputeCurrentTarget(lookTarget) is var wanted && wanted != lookTarget) LookAt(wanted);
        FindTarget();
        if (headLookController != null) headLookController.lookAtWeight = targettingWeight;
        if (Time.Delta > 0) steps.Update(step ??= Follow, MathF.Min(Time.Delta, MostSteps * Step), Step);
        if (EyeLookController.Alive() is not { } eyes) return;
        eyes.updateAutomatically = false;
        eyes.Apply();
    }

    void Follow(float seconds)
    {
        if (State == LookState.Targeting) FollowTarget(seconds); else WaitForTarget(seconds);
        Move(seconds);
    }

    void FindTarget()
    {
        if (lookTarget.Alive() is { } target) lookTargetPosition = target.Position;
        var neck = neckPivot.Alive() ?? Pivot;
        bool isTargetLost = Vector3.Dot((lookTargetPosition - neck.Position).Normal(), neck.Forward) < targetLostBehindThreshold;
        if (isTargetLost) lastKnownTargetPosition.Y = Pivot.Position.Y; else lastKnownTargetPosition = lookTargetPosition;
    }

    /// <summary>How far the target lies to the side of the present look.</summary>
    float DistanceAside()
    {
        Vector3 way = lastKnownTargetPosition - currentLookPosition, forward = Pivot.Forward;
        return (way - forward * Vector3.Dot(way, forward)).Length();
    }

    void WaitForTarget(float seconds)
    {
        if (DistanceAside() <= startThreshold) timeRemaining = startTargettingDelay;
        else if ((timeRemaining -= seconds) <= 0) (isAccelerating, State, timeRemaining) = (true, LookState.Targeting, stopTargettingDelay);
    }

    void FollowTarget(float seconds)
    {
        isAccelerating &= targettingWeight > .001f && currentVelocity.Length() < maxSpeed && DistanceAside() > stopThreshold;
        if (isAccelerating) timeRemaining = stopTargettingDelay;
        else if ((timeRemaining -= seconds) <= 0) (State, timeRemaining) = (LookState.Idle, startTargettingDelay);
    }

    void Move(float seconds)
    {
        if (isAccelerating)
        {
            currentVelocity += (lastKnownTargetPosition - currentLookPosition).Normal() * (acceleration * seconds);
            float speed = currentVelocity.Length();
            if (speed > maxSpeed) currentVelocity *= maxSpeed / speed;
        }
        currentVelocity -= currentVelocity * ((1 - damping) * seconds);
        if (!isAccelerating && currentVelocity.Length() <= .01f) currentVelocity = default;
        if (isAccelerating && currentVelocity.Length() <= 1e-4f) return;
        currentLookPosition += currentVelocity * seconds;
        var pivot = Pivot.Position;
        var way = currentLookPosition - pivot;
        if (way.LengthSquared() < NearestLook * NearestLook) currentLookPosition = pivot + way.Normal() * NearestLook;
        if (headLookController != null) headLookController.lookTargetPosition = currentLookPosition;
        if (EyeLookController != null) EyeLookController.lookAtTargetPosition = lastKnownTargetPosition;
    }
}
