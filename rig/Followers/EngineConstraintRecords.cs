/*
 * Keeps rotation constraints as plain data and rebuilds them on objects found by name.
 * FromConstraint takes a record, and BuildConstraints looks up each name below this object and
 * lets the record create its constraint there.
 */
namespace Tavit;

/// <summary>Remembers which objects turned like others, by their names, and can make them do so again.</summary>
public sealed class EngineConstraintRecords : Component
{
    [Authored] public RotationConstraintInfo[] rotationConstraints = [];

    /// <summary>
    /// A name that isn't found is skipped silently. Rebuilding twice leaves one constraint per
    /// object, as CreateConstraint removes the one it finds.
    /// </summary>
    public void BuildConstraints()
    {
        foreach (var constraint in rotationConstraints)
            if (Object.FindChildByName(constraint.name) is { } place) constraint.CreateConstraint(place.Object);
    }
}

/// <summary>A <see cref="RotationConstraint"/> and the pose in which its object stood.</summary>
public sealed class RotationConstraintInfo
{
    [Authored] public string name = "";
    [Authored] public Quaternion localRotation = Quaternion.Identity;
    [Authored] public bool constraintActive = true;
    [Authored] public TavitOrientConstraint.Axis rotationAxis = TavitOrientConstraint.Axis.All;
    [Authored] public SourceConstraint.Source[] sources = [];

    /// <summary>
    /// The sources are copied into a new array, here and in CreateConstraint, so that later changes
    /// to one array don't reach the other.
    /// </summary>
    public static RotationConstraintInfo FromConstraint(RotationConstraint constraint) => new()
    {
        name = constraint.Object.Name, localRotation = constraint.Transform.LocalRotation, constraintActive = constraint.Enabled,
        rotationAxis = constraint.axis, sources = [.. constraint.sources],
    };

    public RotationConstraint CreateConstraint(SceneObject owner)
    {
        owner.Get<RotationConstraint>()?.DestroyNow();
        // The recorded pose is restored before the new constraint exists to turn the object.
        owner.Transform.LocalRotation = localRotation;
        var constraint = owner.Add<RotationConstraint>();
        (constraint.axis, constraint.sources, constraint.Enabled) = (rotationAxis, [.. sources], constraintActive);
        return constraint;
    }
}
