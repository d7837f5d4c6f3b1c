namespace Tavit;

/// <summary>
/// Turns a few bones about their own up axis, by the angle between this object's right side and a target. Bones that point down and look to the
/// right at rest follow the target.
/// </summary>
[Runs(Late = LateOrder.Eyes)]
public sealed class HeadLookController : Component
{
    public sealed class HeadLookBone
    {
        [Authored] public Transform? transform;
        /// <summary>Degrees.</summary>
        [Authored] public float rotationLimit;
        [Authored] public float weight;
    }

    [Authored] public HeadLookBone[] lookBones = [];
    [Authored] public Transform? lookTarget;

    public Transform? LookTarget { get => lookTarget; set => lookTarget = value; }

    protected override void OnLateUpdate()
    {
        var target = lookTarget.Alive()?.Position ?? Transform.Position + Transform.Forward;
        float cosine = Vector3.Dot((target - Transform.Position).Normal(), Transform.Right);
        float angle = float.RadiansToDegrees(MathF.Acos(Math.Clamp(cosine, -1, 1)));
        foreach (var bone in lookBones)
            if (bone.transform.Alive() is { } transform)
                transform.LocalAngles = new(0, Math.Clamp(angle * bone.weight, -bone.rotationLimit, bone.rotationLimit), 0);
    }
}
