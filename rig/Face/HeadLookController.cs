namespace Tavit;

/// <summary>Turns a few bones about their own up axis, by how far a target lies to the side.</summary>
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
