namespace Tavit;

/// <summary>A forearm's helper bone takes over a share of the hand's turn about the arm, as the two bones in a real forearm do.</summary>
public sealed class WristTwistController : ConstraintBase
{
    [Authored] public Transform? handBone;
    [Authored] public float weight = 1;

    Vector3 initialPosition;
    Quaternion initialRotation, inverseInitialHandRotation;

    protected override void OnStarted()
    {
        (initialPosition, initialRotation) = (Transform.LocalPosition, Transform.LocalRotation);
        if (handBone.Alive() != null) inverseInitialHandRotation = Quaternion.Conjugate(handBone!.LocalRotation);
    }

    public override void UpdateConstraint()
    {
        if (handBone.Alive() == null || initialRotation == default) return;
        var change = inverseInitialHandRotation * handBone!.LocalRotation;
        float degrees = float.RadiansToDegrees(MathF.Acos(Math.Clamp(Vector3.Transform(Vector3.UnitZ, change).Normal().Z, -1, 1)));
        if (Vector3.Transform(Vector3.UnitY, change).Z < 0) degrees = -degrees;
        Transform.LocalRotation = Turn.Blend(Transform.LocalRotation, initialRotation * Turn.About(Vector3.UnitX, degrees), weight);
        (Transform.LocalScale, Transform.LocalPosition) = (Vector3.One, initialPosition);
    }
}
