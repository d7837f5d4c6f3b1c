namespace Tavit;

/// <summary>Turns a bone between two others, and then as it was turned at the start.</summary>
public sealed class RotationBlendController : ConstraintBase
{
    [Authored] public Transform? target1, target2;
    [Authored] public float weight = .5f;

    Vector3 initialPosition;
    Quaternion initialRotation;

    protected override void OnStarted() => (initialPosition, initialRotation) = (Transform.LocalPosition, Transform.LocalRotation);

    public override void UpdateConstraint()
    {
        if (target1.Alive() == null || target2.Alive() == null || initialRotation == default) return;
        Transform.Rotation = Turn.Blend(target1!.Rotation, target2!.Rotation, weight);
        Transform.LocalRotation *= initialRotation;
        (Transform.LocalScale, Transform.LocalPosition) = (Vector3.One, initialPosition);
    }
}
