namespace Tavit;

/// <summary>Turns a bone like a target, between two, or like several together; wholly or about some axes only.</summary>
public sealed class TavitOrientConstraint : TavitConstraint
{
    [Flags]
    public enum Axis { None = 0, X = 1, Y = 2, Z = 4, All = 7 }

    /// <summary>Smaller changes aren't written, so that what hangs below needn't be placed anew.</summary>
    public const float ToleranceForUpdate = 1e-5f;

    [Authored] public Axis axis = Axis.All;
    [Authored] public float[]? weights;

    int targetCount;
    float secondShare;
    Transform? cachedParent;

    public override void Initialize()
    {
        targets ??= [];
        weights = RefreshWeights(weights, targets.Length);
        secondShare = GetNormalizedTwoTargetWeight(weights);
        cachedParent = constrainedObject?.Parent;
        targetCount = isEnabled && constrainedObject != null ? targets.Length : 0;
    }

    public override void Apply()
    {
        if (targetCount == 0) return;
        var turn = targetCount switch
        {
            1 => targets![0].Rotation,
            2 => Turn.Blend(targets![0].Rotation, targets[1].Rotation, secondShare),
            _ => Sum(),
        };
        if (axis == Axis.All)
        {
            var change = turn - constrainedObject!.Rotation;
            if (MathF.Max(MathF.Max(MathF.Abs(change.X), MathF.Abs(change.Y)), MathF.Max(MathF.Abs(change.Z), MathF.Abs(change.W))) > ToleranceForUpdate)
                constrainedObject.Rotation = turn;
            return;
        }
        if (cachedParent != null) turn = Quaternion.Conjugate(cachedParent.Rotation) * turn;
        constrainedObject!.LocalAngles = Limit(Turn.ToAngles(turn), (int)axis);
    }

    /// <summary>Angles about other axes become 0.</summary>
    internal static Vector3 Limit(Vector3 angles, int axes) =>
        new((axes & 1) != 0 ? angles.X : 0, (axes & 2) != 0 ? angles.Y : 0, (axes & 4) != 0 ? angles.Z : 0);

    Quaternion Sum()
    {
        var sum = default(Quaternion);
        for (int i = 0; i < targetCount; i++) sum += targets![i].Rotation * weights![i];
        return sum.LengthSquared() > 1e-10f ? Quaternion.Normalize(sum) : constrainedObject!.Rotation;
    }

    public static TavitOrientConstraint CreateFromEngineConstraint(RotationConstraint sourceConstraint)
    {
        ArgumentNullException.ThrowIfNull(sourceConstraint);
        return new()
        {
            isEnabled = sourceConstraint.Enabled, constrainedObject = sourceConstraint.Transform,
            targets = sourceConstraint.Targets, weights = sourceConstraint.Weights, axis = sourceConstraint.axis,
        };
    }
}
