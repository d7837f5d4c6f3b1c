/*
 * Moves lamps and shapes their sub beams: one clip sets where lamps point, one fans a row out, and
 * the others set the angle, colours, number and rotation of the sub beams. A clip finds a place in
 * its authored list with At, takes or mixes the values there and stores the result in the view,
 * its rotation or its beam. Rotation and spread clips also raise a changed flag on the view, and
 * LightObjectManager calls Apply on its lamps in the late update. Sub beam clips leave a lamp
 * without a beam alone.
 */
namespace DALU2.Live.LightObject;

public sealed class LightObjectRotationTimelineTrack() : LightObjectTrack("Rotation");

/// <summary>Where lamps point.</summary>
public sealed class LightObjectRotationTimelineClip : LightObjectClip
{
    /// <summary>How the angles are meant: of a head that tilts and pans, of one in two rings, or about three axes.</summary>
    public enum RotationSystemType { MovingHead = 0, ManualMovingHead = 1, Gyro = 10, ManualGyro = 11, Legacy = 20 }

    /// <summary>Straight from one direction to the next, or angle by angle.</summary>
    public enum LerpTypeEnum { Spherical = 0, EachValue = 10 }

    [Authored] public LightObjectView.LookAtType LookAtType;
    [Authored] public int CharacterIndex;
    [Authored] public Vector3 CharacterPositionOffset = Vector3.UnitY;
    [Authored] public LivePositionAnimation CharacterPositionAnimation = new();
    [Authored] public bool IsCharacterPositionAnimationRecorded;
    [Authored] public Vector3 LookAtPosition;
    [Authored] public float LookAtBlendRate = 1;
    [Authored] public RotationSystemType RotationSystem;
    [Authored] public LerpTypeEnum LerpType;
    /// <summary>Degrees.</summary>
    [Authored] public List<Vector2> MovingHeadRotations = [default], GyroRotations = [default];
    /// <summary>
    /// X tilts and Y turns about the second axis, as in the lists above, but here all lamps share
    /// the one value, apart from mirroring.
    /// </summary>
    [Authored] public Vector2 ManualMovingHeadRotation, ManualGyroRotation;
    [Authored] public List<Vector3> LegacyRotations = [default];

    double time;

    /// <summary>
    /// The manual systems read no list and count as a single entry, so they do not look empty.
    /// </summary>
    protected override int DataCount => RotationSystem switch
    {
        RotationSystemType.MovingHead => MovingHeadRotations.Count,
        RotationSystemType.Gyro => GyroRotations.Count,
        RotationSystemType.Legacy => LegacyRotations.Count,
        _ => 1,
    };

    protected override void OnTell(in TimelineFrame frame) => time = frame.Time;

    public override void ApplyLightObject(LightObjectView view, int index, int count, bool flip)
    {
        var rotation = view.Rotation;
        // Null comes only from a RotationSystem without a case of its own. The lamp then keeps its
        // old turn, while the look-at values below are still written.
        if (RotationOf(At(index, count), flip) is { } turn) rotation.Rotation = turn;
        (rotation.LookAtType, rotation.CharacterIndex, rotation.CharacterPositionOffset) = (LookAtType, CharacterIndex, CharacterPositionOffset);
        (rotation.IsCharacterPositionAnimationRecorded, rotation.CharacterPositionAnimation) =
            (IsCharacterPositionAnimationRecorded, CharacterPositionAnimation);
        (rotation.Time, rotation.LookAtPosition, rotation.LookAtBlendRate) = ((float)time, LookAtPosition, LookAtBlendRate);
        // Raised on each call without checking for a real change, unlike in the spread clip.
        view.IsRotationChanged = true;
    }

    /// <summary>
    /// Moving heads and gyros share their code and differ only in the second axis, Z for a head and
    /// Y for a gyro. The manual kinds skip the mixing and use their one value directly.
    /// </summary>
    Quaternion? RotationOf(LightObjectAnimationOutput place, bool flip) => RotationSystem switch
    {
        RotationSystemType.MovingHead => Between(MovingHeadRotations, place, flip, Vector3.UnitZ),
        RotationSystemType.ManualMovingHead => Head(Mirrored(ManualMovingHeadRotation, flip), Vector3.UnitZ),
        RotationSystemType.Gyro => Between(GyroRotations, place, flip, Vector3.UnitY),
        RotationSystemType.ManualGyro => Head(Mirrored(ManualGyroRotation, flip), Vector3.UnitY),
        RotationSystemType.Legacy => Between(LegacyRotations, place, flip),
        _ => null,
    };

    /// <summary>
    /// A mirror image tilts the same way but turns the other way, so only Y changes sign: (30, 20)
    /// becomes (30, -20).
    /// </summary>
    static Vector2 Mirrored(Vector2 angles, bool flip) => flip ? angles with { Y = -angles.Y } : angles;

    /// <summary>Tilts, then turns about its second axis.</summary>
    static Quaternion Head(Vector2 angles, Vector3 second) => Turn.About(second, angles.Y) * Turn.About(Vector3.UnitX, angles.X);

    /// <summary>
    /// Both neighbours are mirrored before they are mixed. EachValue mixes the angles themselves,
    /// so with a Share of .5 between (0, 0) and (40, 90) the head stands at (20, 45); the other
    /// type mixes directions through Straight.
    /// </summary>
    Quaternion Between(List<Vector2> angles, LightObjectAnimationOutput place, bool flip, Vector3 second)
    {
        var (a, b) = place.Around(angles);
        (a, b) = (Mirrored(a, flip), Mirrored(b, flip));
        return LerpType == LerpTypeEnum.EachValue ? Head(Vector2.Lerp(a, b, place.Share), second)
            : Straight(Head(a, second), Head(b, second), place.DataRate);
    }

    Quaternion Between(List<Vector3> angles, LightObjectAnimationOutput place, bool flip)
    {
        var (a, b) = place.Around(angles);
        // Only the angle about Y is mirrored here, and it has to happen before the angles become
        // quaternions.
        if (flip) (a.Y, b.Y) = (-a.Y, -b.Y);
        var turn = LerpType == LerpTypeEnum.EachValue ? Turn.FromAngles(Vector3.Lerp(a, b, place.Share))
            : Quaternion.Slerp(Turn.FromAngles(a), Turn.FromAngles(b), place.Share);
        // Wrapping the turn in upright and its conjugate keeps its size but moves its axis from Y
        // to Z. A turn of 30 degrees about Y comes out as 30 degrees about Z, the axis about which
        // a moving head turns.
        var upright = Turn.Between(Vector3.UnitY, Vector3.UnitZ);
        return upright * turn * Quaternion.Conjugate(upright);
    }

    /// <summary>Takes the direct way from one direction to another; how the head is rolled stays as it was.</summary>
    static Quaternion Straight(Quaternion from, Quaternion to, float share)
    {
        // A lamp looks along its own Z, so a and b are the two directions, and their cross product
        // is the axis of the shortest way between them.
        Vector3 a = Vector3.Transform(Vector3.UnitZ, from), b = Vector3.Transform(Vector3.UnitZ, to), axis = Vector3.Cross(a, b);
        // Equal or opposite directions have no usable cross product; the limit means a sine below
        // .01. A different axis at right angles to a is taken, from Z, or from Y when a itself
        // lies along Z. From (0, 0, 1) to (0, 0, -1) this gives (-1, 0, 0), and the half turn goes
        // about X.
        if (axis.LengthSquared() < .0001f) axis = Vector3.Cross(a, MathF.Abs(a.X) > .0001f || MathF.Abs(a.Y) > .0001f ? Vector3.UnitZ : Vector3.UnitY);
        // Rounding can push the dot product just past 1, where Acos would give NaN, hence the
        // clamp. The result is in degrees, as Turn.About is given elsewhere here.
        float angle = MathF.Acos(Math.Clamp(Vector3.Dot(a, b), -1, 1)) * 180 / MathF.PI;
        // The extra turn is applied after from, so a share of 0 gives back from unchanged.
        return Turn.About(axis, angle * share) * from;
    }
}

public sealed class LightObjectSpreadTimelineTrack() : LightObjectTrack("Spread");

/// <summary>Fans a row out: the first lamp leans by half of the angle to one side, the last one to the other.</summary>
public sealed class LightObjectSpreadTimelineClip : LightObjectClip
{
    [Authored] public List<float> Angles = [0];

    protected override int DataCount => Angles.Count;

    /// <summary>
    /// In a symmetric row count is the number of pairs, so two such lamps arrive with a count of 1
    /// and keep the angle they had.
    /// </summary>
    public override void ApplyLightObject(LightObjectView view, int index, int count, bool flip)
    {
        // One lamp alone has nothing to spread from.
        if (count < 2) return;
        // Five lamps with an angle of 40 get 20, 10, 0, -10 and -20; a mirrored lamp gets the
        // opposite sign. The float in count - 1f matters, as whole numbers would round the
        // fraction down to 0 before the last lamp.
        float angle = (.5f - index / (count - 1f)) * At(index, count).Of(Angles) * (flip ? -1 : 1);
        // The flag goes up only when the angle differs from the one the lamp already has.
        if (angle == view.SpreadAngle) return;
        (view.SpreadAngle, view.IsSpreadChanged) = (angle, true);
    }
}

public sealed class LightObjectSubBeamAngleTimelineTrack() : LightObjectTrack("Sub Beam Angle");

public sealed class LightObjectSubBeamAngleTimelineClip : LightObjectClip
{
    [Authored] public List<float> SubBeamAngles = [10];
    [Authored] public LightObjectBeamView.SubBeamPivotType SubBeamPivot = LightObjectBeamView.SubBeamPivotType.Center;
    [Authored] public float SubBeamBottomDistance = .05f, SubBeamRotationAngle = 180, SubBeamConeSpreadAngle = 45;
    [Authored] public bool IsSubBeamConeSpread;

    protected override int DataCount => SubBeamAngles.Count;

    /// <summary>
    /// Only the angle runs through a list; the other values are the same for all lamps.
    /// </summary>
    public override void ApplyLightObject(LightObjectView view, int index, int count, bool flip)
    {
        if (view.BeamView is not { } beam) return;
        (beam.SubBeamAngle, beam.SubBeamPivot) = (At(index, count).Of(SubBeamAngles), SubBeamPivot);
        (beam.SubBeamBottomDistance, beam.SubBeamRotationAngle) = (SubBeamBottomDistance, SubBeamRotationAngle);
        (beam.IsSubBeamConeSpread, beam.SubBeamConeSpreadAngle) = (IsSubBeamConeSpread, SubBeamConeSpreadAngle);
    }
}

public sealed class LightObjectSubBeamColorTimelineTrack() : LightObjectTrack("Sub Beam Color");

/// <summary>The list runs across the thin beams of each lamp.</summary>
public sealed class LightObjectSubBeamColorTimelineClip : LightObjectClip
{
    [Authored] public List<Color> SubBeamColors = [Color.White];

    protected override int DataCount => SubBeamColors.Count;

    public override void ApplyLightObject(LightObjectView view, int index, int count, bool flip)
    {
        if (view.BeamView is not { } beam) return;
        // The list is refilled for as many sub beams as the lamp has now. If a count clip changes
        // the number afterwards, the list keeps the old length until the next call.
        beam.SubBeamColors.Clear();
        // The place comes from the sub beam's number, not the lamp's, so lamps with equal counts
        // get equal colours. They go in as authored, since this track has no colour spaces to
        // convert from.
        for (int i = 0; i < beam.SubBeamCount; i++) beam.SubBeamColors.Add(At(i, beam.SubBeamCount).Of(SubBeamColors));
        // Stays on until something clears it, as the colour clip does when it gives the beam one
        // colour.
        beam.IsSubBeamColorEnabled = true;
    }
}

public sealed class LightObjectSubBeamCountTimelineTrack() : LightObjectTrack("Sub Beam Count");

public sealed class LightObjectSubBeamCountTimelineClip : LightObjectClip
{
    [Authored] public List<int> SubBeamCounts = [1];
    /// <summary>A single one stands where one of several would.</summary>
    [Authored] public bool ForceUseSubBeamSettings;

    protected override int DataCount => SubBeamCounts.Count;

    public override void ApplyLightObject(LightObjectView view, int index, int count, bool flip)
    {
        if (view.BeamView is not { } beam) return;
        var place = At(index, count);
        // The floor makes a higher count appear only once it is fully reached: from 2 to 5 with a
        // Share of .5 gives 3.5, so 3 beams. Going down, the count drops as soon as the Share
        // leaves 0, since 4.9 is already 4.
        var (a, b) = place.Around(SubBeamCounts);
        // Between two equal counts this is exact, where a Lerp may fall just short of them.
        (beam.SubBeamCount, beam.ForceUseSubBeamSettings) = ((int)MathF.Floor(a + place.Share * (b - a)), ForceUseSubBeamSettings);
    }
}

public sealed class LightObjectSubBeamRotationAngleTimelineTrack() : LightObjectTrack("Sub Beam Rotation Angle");

public sealed class LightObjectSubBeamRotationAngleTimelineClip : LightObjectClip
{
    [Authored] public List<float> SubBeamRotationAngles = [0];

    protected override int DataCount => SubBeamRotationAngles.Count;

    public override void ApplyLightObject(LightObjectView view, int index, int count, bool flip)
    {
        // The sub beam angle clip writes the same field with its single value, so whichever is
        // applied later wins.
        if (view.BeamView is { } beam) beam.SubBeamRotationAngle = At(index, count).Of(SubBeamRotationAngles);
    }
}
