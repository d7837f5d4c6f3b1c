namespace DALU2.Live.LightObject;

/// <summary>
/// A moving lamp: a head that turns, its glowing face, its beam and its flare. Timelines say where it points and how bright it is; beams
/// and flares of all lamps are drawn together by one mesh each.
/// </summary>
public sealed class LightObjectView : TimelineTarget
{
    public enum LookAtType { None = 0, Character = 10, WorldPosition = 20, Transform = 30 }

    public sealed class RotationData
    {
        /// <summary>Where it points by itself, before it looks at anything.</summary>
        [Authored] public Quaternion Rotation = Quaternion.Identity;
        [Authored] public LookAtType LookAtType;
        [Authored] public int CharacterIndex;
        [Authored] public Vector3 CharacterPositionOffset, LookAtPosition;
        /// <summary>The performer's place is the one that was noted for this time, not the present one.</summary>
        [Authored] public bool IsCharacterPositionAnimationRecorded;
        [Authored] public LivePositionAnimation CharacterPositionAnimation = new();
        [Authored] public float Time;
        /// <summary>1: straight at it.</summary>
        [Authored] public float LookAtBlendRate;
    }

    /// <summary>Either one part that turns freely, or two like a real head: one that pans and one that tilts. Without, the lamp itself turns.</summary>
    [Authored] Transform? _rotationTransform, _horizontalRotationTransform, _verticalRotationTransform;
    [Authored] public LightObjectSourceView? SourceView { get; set; }
    [Authored] public LightObjectLensFlareView? LensFlareView { get; set; }
    [Authored] public LightObjectBeamView? BeamView { get; set; }
    [Authored] public bool IsRotationEnabled { get; set; } = true;
    [Authored] Transform? _lookAtTarget;
    [Authored] public bool IsLensFlareEnabled { get; set; } = true;
    [Authored] public bool IsBeamEnabled { get; set; } = true;
    [Authored] public RotationData Rotation { get; set; } = new();
    /// <summary>Degrees aside, on top of its rotation: fans a row out.</summary>
    [Authored] public float SpreadAngle { get; set; }

    public bool IsRotationChanged { get; set; }
    public bool IsSpreadChanged { get; set; }

    public override void Rest()
    {
        base.Rest();
        IsRotationChanged = true;
        SourceView?.Rest();
        BeamView?.Rest();
        LensFlareView?.Rest();
    }

    protected override void OnEnabled()
    {
        LightObjectManager.Instance.AddLightObjectView(this);
        Initialize();
        Apply();
    }

    protected override void OnDisabled()
    {
        if (LightObjectManager.HasInstance) LightObjectManager.Instance.RemoveLightObjectView(this);
    }

    public void Initialize()
    {
        if (BeamView != null) BeamView.SourceTransform = SourceView?.Transform;
        IsRotationChanged = IsSpreadChanged = true;
    }

    /// <summary>Turns the head if it has to, and lights its face.</summary>
    public void Apply()
    {
        if (IsRotationChanged || IsSpreadChanged || Rotation.LookAtType != LookAtType.None) ApplyRotation();
        IsRotationChanged = IsSpreadChanged = false;
        SourceView?.UpdateView();
    }

    void ApplyRotation()
    {
        if (!IsRotationEnabled) return;
        var turning = _rotationTransform ?? _verticalRotationTransform ?? Transform;
        var fixedPart = (_rotationTransform ?? _verticalRotationTransform ?? _horizontalRotationTransform) == null ? Transform.Parent : Transform;
        var rotation = ApplyLookAt(turning, fixedPart, Rotation.Rotation * Turn.About(-Vector3.UnitY, SpreadAngle));
        if (_rotationTransform != null) _rotationTransform.LocalRotation = rotation;
        else if (_horizontalRotationTransform == null && _verticalRotationTransform == null) Transform.LocalRotation = rotation;
        else
        {
            var (tilt, pan) = SeparateMovingHeadRotationAngle(rotation);
            if (_verticalRotationTransform != null) _verticalRotationTransform.LocalRotation = Turn.About(Vector3.UnitX, tilt);
            if (_horizontalRotationTransform != null) _horizontalRotationTransform.LocalRotation = Turn.About(Vector3.UnitY, pan);
        }
    }

    Quaternion ApplyLookAt(Transform turning, Transform? fixedPart, Quaternion rotation)
    {
        if (Rotation.LookAtType == LookAtType.None) return rotation;
        var way = (ComputeLookAtTargetPosition() - turning.Position).Normal();
        if (fixedPart != null) way = fixedPart.ToLocalDirection(way);
        return Quaternion.Slerp(rotation, Turn.Between(Vector3.UnitZ, way), Math.Clamp(Rotation.LookAtBlendRate, 0, 1));
    }

    public Vector3 ComputeLookAtTargetPosition() => Rotation.LookAtType switch
    {
        LookAtType.Character => PlaceOfCharacter(),
        LookAtType.WorldPosition => Rotation.LookAtPosition,
        LookAtType.Transform => _lookAtTarget?.Position ?? default,
        _ => default,
    };

    /// <summary>Above the performer's feet, in proportion to his size.</summary>
    Vector3 PlaceOfCharacter()
    {
        int index = Rotation.CharacterIndex;
        if (LiveTimelineManager.Instance.CurrentTimelineBranch?.CharacterManager.GetCharacterView(index) is not { } view) return default;
        var place = Rotation.IsCharacterPositionAnimationRecorded ? Rotation.CharacterPositionAnimation.GetPosition(Rotation.Time)
            : view.CharacterPositionRoot.Position with { Y = 0 };
        var offset = Rotation.CharacterPositionOffset;
        float height = LiveStageObjectManager.Instance.GetFloorHeight(index) + (place.Y + offset.Y) * view.CurrentBodyScale;
        return new(place.X + offset.X, height, place.Z + offset.Z);
    }

    /// <summary>The angles of a head with two axes that points the same way, in degrees.</summary>
    public static (float Tilt, float Pan) SeparateMovingHeadRotationAngle(Quaternion rotation)
    {
        var way = Vector3.Transform(Vector3.UnitZ, rotation);
        var axis = Vector3.Cross(Vector3.UnitZ, way);
        float tilt = Degrees(MathF.Acos(Math.Clamp(way.Z, -1, 1)));
        // Straight ahead or back only its roll is left to pan.
        if (axis.Length() < .0001f) return (tilt, Positive(Turn.ToAngles(rotation * Turn.About(Vector3.UnitX, -tilt)).Z));
        float pan = Degrees(MathF.Atan2(axis.Y, axis.X));
        return way.Y > 0 ? (-tilt, pan + 180) : (tilt, pan);
    }

    /// <summary>The same for a head that hangs in two rings.</summary>
    public static (float Tilt, float Pan) SeparateGyroRotationAngle(Quaternion rotation)
    {
        var angles = Turn.ToAngles(rotation);
        float tilt = Positive(angles.X);
        return (tilt > 180 ? tilt - 360 : tilt, Positive(angles.Y));
    }

    static float Degrees(float radians) => radians * 180 / MathF.PI;

    static float Positive(float degrees) => (degrees % 360 + 360) % 360;
}
