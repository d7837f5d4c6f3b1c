using static Content.Motions.Geometry;

namespace Content.Motions;

/// <summary>The skeleton's measures as the solver needs them. Offsets lead from the parent's joint to the bone's own.</summary>
static class Figure
{
    public const float BallHeight = .025f;
    /// <summary>Share of a leg's length that is ever used: a fully straight knee would jerk as soon as it bends.</summary>
    public const float StraightestLeg = .998f;
    public static readonly string[] Sides = ["Left", "Right"];

    public static readonly Vector3[] Spine = [.. new[] { "Spine", "Spine1", "Spine2", "Spine3" }.Select(Offset)];
    public static readonly Vector3 Neck = Offset("Neck"), Head = Offset("Head");
    public static readonly Vector3[] Collar = Both("Shoulder"), Shoulder = Both("Arm"), Hip = Both("UpLeg"), Ball = Both("ToeBase");
    public static readonly float UpperArm = Offset("LeftForeArm").Length(), Forearm = Offset("LeftHand").Length();
    public static readonly float Thigh = Offset("LeftLeg").Length(), Shin = Offset("LeftFoot").Length();
    public static readonly float StraightLeg = (Thigh + Shin) * StraightestLeg;

    /// <summary>Along the arm, at rest.</summary>
    public static readonly Vector3[] Arm = [.. Both("ForeArm").Select(Unit)];
    /// <summary>Out of the palm, at rest: the palms look at the thighs.</summary>
    public static readonly Vector3[] Palm = [.. Arm.Select((arm, side) => Vector3.Cross(arm, Vector3.UnitZ) * Words.Sign(side))];

    public static Vector3 Offset(string name)
    {
        var bone = Skeleton.Get(name);
        return bone.Position - Skeleton.Bones[bone.Parent].Position;
    }

    static Vector3[] Both(string name) => [.. Sides.Select(side => Offset(side + name))];
}
