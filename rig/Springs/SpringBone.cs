namespace Tavit;

/// <summary>
/// Lets a bone swing: one point, the tail, is drawn to where the animation would have it, held back by damping, gravity, forces and
/// colliders, and the bone turns towards it. The <see cref="SpringManager"/> above calls all steps.
/// </summary>
public sealed class SpringBone : Component
{
    public enum CollisionStatus { NoCollision, HeadIsEmbedded, TailCollision }

    const float Tiny = 1e-5f, TinySquared = 1e-8f;

    /// <summary>Pull towards the animated pose, per second squared.</summary>
    [Authored] public float strength = 100;
    /// <summary>1 lets the bone come to rest without swinging past.</summary>
    [Authored] public float damping = .5f;
    [Authored] public float gravity;
    /// <summary>Where the bone ends; without one, in the middle of its children.</summary>
    [Authored] public Transform? tailMarker;
    /// <summary>How much of its speed the tail keeps when it hits something.</summary>
    [Authored] public float bounce = .4f;
    /// <summary>How much more it lags behind when the character moves or turns.</summary>
    [Authored] public float rootPositionBoost, rootRotationBoost;
    /// <summary>The object whose axes the angle limits mean; the parent unless set.</summary>
    [Authored] public Transform? pivotNode;
    /// <summary>In the pivot's planes x–y and x–z.</summary>
    [Authored] public AngleLimits yAngleLimits = new(), zAngleLimits = new();
    /// <summary>Of the tail against colliders, in metres.</summary>
    [Authored] public float radius = .015f;
    [Authored] public SpringSphereCollider[] sphereColliders = [];
    [Authored] public SpringCapsuleCollider[] capsuleColliders = [];
    [Authored] public SpringPanelCollider[] panelColliders = [];
    [Authored] public float windInfluence = 1;

    /// <summary>How far an animation has it in its hand: 1 keeps it in the animated pose. When it is let go, it swings on from there.</summary>
    public float held;

    /// <summary>Where the tail is, and where it was a step ago: the difference is its speed.</summary>
    public Vector3 tailPos, prevTailPos;

    SpringManager? manager;
    Transform? cachedParent;
    Quaternion preUpdateLocalRotation = Quaternion.Identity, heldLocalRotation = Quaternion.Identity;
    bool hasColliders;

    /// <summary>A reset to the animation also moves this bone while it is switched off.</summary>
    public bool resetTarget { get; set; } = true;

    public bool IsInitialized { get; private set; }

    /// <summary>From the bone to its tail, in its own space.</summary>
    public Vector3 BoneAxis { get; private set; }

    public float BoneLength { get; private set; }

    public Quaternion InitialLocalRotation { get; private set; } = Quaternion.Identity;

    public float DampingCoefficient { get; private set; }

    /// <summary>Asks its parent, because the bone is going to be turned: its own place in the world would have to be worked out twice.</summary>
    public Vector3 GetHeadPosition() => cachedParent == null ? Transform.Position : cachedParent.ToWorldPoint(Transform.LocalPosition);

    /// <summary>Takes the present pose for the bone's rest; call it before anything animates.</summary>
    public void InitializeBone(SpringManager newManager, bool forceReset)
    {
        if (IsInitialized && !forceReset) return;
        manager = newManager;
        cachedParent = Transform.Parent;
        if (cachedParent == null)
        {
            Log.Error($"<b>{Object.Name}</b> : No Parent");
            return;
        }
        pivotNode = pivotNode.Alive() ?? cachedParent;
        var tail = ComputeTailPosition();
        InitialLocalRotation = Transform.LocalRotation;
        BoneAxis = Transform.ToLocalPoint(tail).Normal();
        tailPos = prevTailPos = tail;
        BoneLength = Vector3.Distance(Transform.Position, tail);
        yAngleLimits.UpdateProperties();
        zAngleLimits.UpdateProperties();
        RemoveNullColliders();
        hasColliders = sphereColliders.Length + capsuleColliders.Length + panelColliders.Length > 0;
        CacheDampingCoefficient();
        IsInitialized = true;
    }

    public Vector3 ComputeTailPosition()
    {
        Transform[] tailNodes = tailMarker.Alive() is { } marker ? [marker]
            : [.. Transform.Children.Where(child => child.Object.Get<SpringBonePivot>() == null)];
        // Where nothing says how long the bone is, it reaches a metre along its parent's −x.
        if (tailNodes.Length == 0) return Transform.Parent is { } parent ? parent.Position - parent.Right : Transform.Position;
        var sum = Vector3.Zero;
        foreach (var node in tailNodes) sum += node.Position;
        return sum / tailNodes.Length;
    }

    /// <summary>Call it after changing strength, damping or gravity.</summary>
    public void CacheDampingCoefficient() => DampingCoefficient = damping *
        ((strength > Tiny ? 2 * MathF.Sqrt(strength) : 0) + (BoneLength > Tiny ? 2 * MathF.Sqrt(MathF.Abs(gravity) / BoneLength) : 0));

    /// <summary>Puts the tail where the animation has it, without any speed.</summary>
    public void ResetTailPosition()
    {
        if (!IsInitialized) return;
        tailPos = prevTailPos = Transform.Position + RestDirection() * BoneLength;
    }

    /// <summary>Turns it back to where it was when it was made ready.</summary>
    public void LayToRest()
    {
        if (IsInitialized) Transform.LocalRotation = InitialLocalRotation;
    }

    Quaternion RestRotation() => cachedParent!.Rotation * InitialLocalRotation;

    Vector3 RestDirection() => Vector3.Transform(BoneAxis, RestRotation());

    /// <summary>Carries the tail along with the character, without a swing.</summary>
    internal void Shift(Vector3 movement)
    {
        tailPos += movement;
        prevTailPos += movement;
    }

    /// <summary>Moves the tail by its speed, spring and forces.</summary>
    /// <param name="velocityScale">This step's length against the last one's.</param>
    public void UpdateSpring(Vector3 headPosition, float deltaTime, float velocityScale, Vector3 gravityDirection, Vector3 externalForce)
    {
        // Each step has its share of what the character did in the frame.
        var turned = Vector3.Transform(prevTailPos, manager!.RootRotationMovement) - prevTailPos;
        var current = tailPos + (turned * rootRotationBoost - manager.RootPositionMovement * rootPositionBoost) / manager.ActualIterationCount;
        var velocity = current - prevTailPos;
        prevTailPos = current;

        var rest = headPosition + RestDirection() * BoneLength;
        float step = deltaTime * deltaTime;
        var next = current + (rest - current) * (step * strength * manager.ActiveStrengthMultiplier)
            + velocity * MathF.Max(velocityScale - DampingCoefficient * manager.ActiveDampingMultiplier * deltaTime, 0);

        // A long step may carry the tail further beyond its rest than all of its energy could.
        if (Vector3.Dot(rest - current, rest - next) < 0 && deltaTime > 0)
        {
            float reach = (rest - current).LengthSquared() + (velocity / deltaTime).LengthSquared() * (strength > Tiny ? 1 / strength : 1);
            if ((rest - next).LengthSquared() > reach) next = rest;
        }
        next += step * (externalForce + gravityDirection * (gravity * manager.ActiveGravityMultiplier));
        var reached = next - headPosition;
        if (reached.LengthSquared() > BoneLength * BoneLength) next = headPosition + reached * (BoneLength / reached.Length());
        tailPos = next;
    }

    /// <summary>Keeps the tail out of colliders, within its angles and at the bone's length.</summary>
    public void SatisfyConstraints(Vector3 headPosition)
    {
        if (hasColliders || SpringBoneSceneColliders.HasInstance) Collide(headPosition);
        if (yAngleLimits.active || zAngleLimits.active) LimitAngles(headPosition);
        var reached = tailPos - headPosition;
        var fixedTail = reached.LengthSquared() > TinySquared ? headPosition + reached * (BoneLength / reached.Length())
            : headPosition + RestDirection() * BoneLength;
        prevTailPos = fixedTail - (tailPos - prevTailPos);
        tailPos = fixedTail;
    }

    void Collide(Vector3 head)
    {
        var velocity = tailPos - prevTailPos;
        float tailRadius = MathF.Abs(radius);
        var normal = Vector3.UnitZ;
        bool isHit = false;
        foreach (var capsule in capsuleColliders)
            if (capsule.cachedIsEnabled && capsule.IsNear(tailPos, tailRadius)) Test(capsule);
        foreach (var sphere in sphereColliders)
            if (sphere.cachedIsEnabled) Test(sphere);
        foreach (var panel in panelColliders)
            if (panel.cachedIsEnabled) Test(panel);
        if (SpringBoneSceneColliders.TryGetInstance(out var shared))
            for (int i = 0; i < shared.Colliders.Count; i++)
            {
                var collider = shared.Colliders[i];
                if (collider.cachedIsEnabled && collider.collideWithOtherCharacters && collider.Manager != manager) Test(collider);
            }
        if (!isHit) return;
        var along = normal * Vector3.Dot(velocity, normal);
        prevTailPos = tailPos - (velocity - along) + along * bounce;

        void Test(SpringCollider collider) =>
            isHit |= collider.CheckForCollisionAndReact(head, BoneLength, ref tailPos, tailRadius, ref normal) != CollisionStatus.NoCollision;
    }

    void LimitAngles(Vector3 head)
    {
        var pivot = pivotNode.Alive() ?? cachedParent!;
        if (yAngleLimits.active && zAngleLimits.active && yAngleLimits.bothLimitsAreZero && zAngleLimits.bothLimitsAreZero)
        {
            tailPos = prevTailPos = head - pivot.Right * BoneLength;
            return;
        }
        var direction = pivot.ToLocalVector(tailPos - head);
        if (direction.LengthSquared() > TinySquared) direction = Vector3.Normalize(direction);
        bool isChanged = yAngleLimits.active && yAngleLimits.ConstrainVector(ref direction.X, ref direction.Y, ref direction.Z);
        isChanged |= zAngleLimits.active && zAngleLimits.ConstrainVector(ref direction.X, ref direction.Z, ref direction.Y);
        if (!isChanged) return;
        var allowed = head + pivot.ToWorldVector(direction).Normal() * Vector3.Distance(tailPos, head);
        prevTailPos = Vector3.Lerp(allowed, tailPos, bounce);
        tailPos = allowed;
    }

    internal void RecordHand() => heldLocalRotation = Transform.LocalRotation;

    /// <summary>Brings the tail to where the animation has it, as far as that holds it.</summary>
    public void FollowHand(Vector3 headPosition)
    {
        var direction = Vector3.Transform(BoneAxis, cachedParent!.Rotation * heldLocalRotation);
        tailPos = headPosition + Vector3.Lerp((tailPos - headPosition).Normal(), direction, held).Normal() * BoneLength;
    }

    /// <summary>Takes the tail along while the bone doesn't swing. When it does again, it begins where it is then.</summary>
    internal void FollowAnimation()
    {
        if (IsInitialized) tailPos = prevTailPos = Transform.Position + Vector3.Transform(BoneAxis, Transform.Rotation) * BoneLength;
    }

    /// <summary>Turns the bone towards its tail.</summary>
    public void ApplyRotation(Vector3 headPosition)
    {
        var local = Vector3.Transform(tailPos - headPosition, Quaternion.Conjugate(RestRotation()));
        Transform.LocalRotation = local.LengthSquared() > TinySquared ? InitialLocalRotation * Turn.Between(BoneAxis, local) : InitialLocalRotation;
    }

    public void RecordPreUpdateOrientation() => preUpdateLocalRotation = Transform.LocalRotation;

    /// <param name="blendRatio">0 for the animated pose, 1 for the simulated one.</param>
    public void BlendPreUpdateOrientation(float blendRatio) =>
        Transform.LocalRotation = Turn.Blend(preUpdateLocalRotation, Transform.LocalRotation, blendRatio);

    /// <summary>It swings unless it is named. Letter case doesn't count.</summary>
    /// <param name="handMade">The motion moves these itself: they don't swing, and a reset leaves them alone. None leaves that as it was.</param>
    public void Switch(bool allOff, string[] off, string[]? handMade = null)
    {
        bool isHandMade = handMade?.Contains(Object.Name, StringComparer.OrdinalIgnoreCase) == true;
        if (handMade != null) resetTarget = !isHandMade;
        Enabled = !allOff && !isHandMade && !off.Contains(Object.Name, StringComparer.OrdinalIgnoreCase);
    }

    public void AddCollider(SpringSphereCollider? collider) => Add(ref sphereColliders, collider);

    public void AddCollider(SpringCapsuleCollider? collider) => Add(ref capsuleColliders, collider);

    public void AddCollider(SpringPanelCollider? collider) => Add(ref panelColliders, collider);

    void Add<T>(ref T[] colliders, T? collider) where T : SpringCollider
    {
        if (collider == null || colliders.Contains(collider)) return;
        colliders = [.. colliders, collider];
        hasColliders = true;
    }

    public void RemoveAllColliders() => (sphereColliders, capsuleColliders, panelColliders, hasColliders) = ([], [], [], false);

    public void RemoveNullColliders()
    {
        sphereColliders = Present(sphereColliders);
        capsuleColliders = Present(capsuleColliders);
        panelColliders = Present(panelColliders);

        static T[] Present<T>(T[]? colliders) where T : SpringCollider =>
            colliders == null ? [] : colliders.All(c => c.Alive() != null) ? colliders : [.. colliders.Where(c => c.Alive() != null)];
    }
}
