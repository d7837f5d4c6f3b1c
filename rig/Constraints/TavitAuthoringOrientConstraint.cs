namespace Tavit;

/// <summary>Turns a bone like one target or between two, on axes of the engine's angles or of the modelling tool's.</summary>
public sealed class TavitAuthoringOrientConstraint : TavitConstraint
{
    [Flags]
    public enum Axis { None = 0, X = 1, Y = 2, Z = 4, All = 7 }

    public enum Mode { Engine, Authoring }

    [Authored] public Axis axis = Axis.All;
    [Authored] public Mode mode;
    [Authored] public float[]? weights;

    bool hasConstrainedObject;

    public override void Initialize() => hasConstrainedObject = constrainedObject.Alive() != null;

    public void ResetWeights() => weights = RefreshWeights(null, GetTargets().Count);

    public override void Apply()
    {
        if (!isEnabled || !hasConstrainedObject || targets is not { Length: > 0 }) return;
        if (targets.Length > 2)
        {
            Log.Error($"{constrainedObject!.Name} : Too many targets, only 1 or 2 supported");
            return;
        }
        if (weights?.Length != targets.Length) ResetWeights();
        // Its place in the world stays, whatever the turn does to it.
        var place = constrainedObject!.Position;
        var turn = targets[0].Rotation;
        if (targets.Length == 2)
        {
            float share = GetNormalizedTwoTargetWeight(weights);
            turn = mode == Mode.Authoring ? Quaternion.Slerp(turn, targets[1].Rotation, Math.Clamp(share, 0, 1))
                : Turn.Blend(turn, targets[1].Rotation, share);
        }
        if (axis == Axis.All) constrainedObject.Rotation = turn;
        else
        {
            if (constrainedObject.Parent is { } parent) turn = Quaternion.Conjugate(parent.Rotation) * turn;
            constrainedObject.LocalRotation = mode == Mode.Authoring
                ? AuthoringEulerAngles.AuthoringEulerToQuaternion(TavitOrientConstraint.Limit(AuthoringEulerAngles.QuaternionToAuthoringEuler(turn), (int)axis))
                : Turn.FromAngles(TavitOrientConstraint.Limit(Turn.ToAngles(turn), (int)axis));
        }
        constrainedObject.Position = place;
    }

    public static TavitAuthoringOrientConstraint CreateFromEngineConstraint(RotationConstraint sourceConstraint)
    {
        ArgumentNullException.ThrowIfNull(sourceConstraint);
        return new()
        {
            isEnabled = sourceConstraint.Enabled, constrainedObject = sourceConstraint.Transform,
            targets = sourceConstraint.Targets, weights = sourceConstraint.Weights, axis = (Axis)sourceConstraint.axis,
        };
    }
}
