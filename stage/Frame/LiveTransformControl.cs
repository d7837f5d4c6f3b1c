/*
 * Places an object by three independent authored modes, one each for position, rotation and scale.
 * While enabled, it has one late update function registered with the stage's object manager, and
 * each call finds the three values anew. A finder that returns null leaves that part of the
 * transform as it was, which is what None or a missing target comes to. Position is written first,
 * because the modes that look at something measure from the place just taken. Performers and props
 * are looked up through the current branch, so what is followed changes with the branch.
 */
using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>Keeps its object at something that moves: a place in the picture, a performer's hand, a prop; turned and sized as wanted.</summary>
public sealed class LiveTransformControl : Component
{
    public enum PositionType { None = 0, Viewport = 10, Direction = 20, CameraTarget = 30, AdjustToProp = 35, AdjustToTransform = 40, AdjustToCharacter = 50 }

    public enum RotationType
    {
        None = 0, LookAtCamera = 10, LookAtCameraHorizontal = 11, LookAtCameraBillboard = 12, LookAtTarget = 20, AdjustToProp = 30, AdjustToTransform = 40,
        AdjustToCharacter = 50,
    }

    public enum ScaleType { None = 0, AdjustToCharacter = 1, AdjustToFullScreen = 2 }

    /// <summary>
    /// Keeps the depth above zero, which full-screen scaling needs to have any size: an authored z
    /// of 0 or -2 counts as .1.
    /// </summary>
    const float NearestDepth = .1f;

    [Authored] PositionType _positionType;
    [Authored] RotationType _rotationType;
    [Authored] ScaleType _scaleType;
    /// <summary>Its local turn and z say in which direction, and how far from the world's middle.</summary>
    [Authored] Transform? _directionControl;
    /// <summary>Its local position is a place in the picture, from (0, 0) at the lower left to (1, 1), and metres from the camera.</summary>
    [Authored] Transform? _viewportControl;
    [Authored] Transform? _lookAtTarget, _normalCameraTarget, _adjustTarget;
    /// <summary>
    /// The character index serves position, rotation and scale alike, and also picks whose prop is
    /// meant.
    /// </summary>
    [Authored] int _characterIndex, _propIndex;
    [Authored] CharacterBodyType _characterBodyType = CharacterBodyType.LeftHand;

    static Camera Camera => LiveApplication.Instance.MainCamera;

    static TimelineBranch? Branch => LiveTimelineManager.Instance.CurrentTimelineBranch;

    Transform? Prop => Branch?.PropManager.GetPropView(_characterIndex, _propIndex)?.GetPositionRoot();

    Transform? Body => Branch?.CharacterManager.GetCharacterView(_characterIndex)?.GetBodyTransform(_characterBodyType);

    /// <summary>
    /// Only for callers that have checked _viewportControl for null, as both cases using it do.
    /// </summary>
    float Depth => MathF.Max(_viewportControl!.LocalPosition.Z, NearestDepth);

    protected override void OnEnabled() => LiveStageObjectManager.Instance.AddLateUpdateFunction(Follow);

    protected override void OnDisabled()
    {
        // With no manager left there is nothing to unregister from.
        if (LiveStageObjectManager.HasInstance) LiveStageObjectManager.Instance.RemoveLateUpdateFunction(Follow);
    }

    void Follow()
    {
        if (FindPosition() is { } position) Transform.Position = position;
        if (FindRotation() is { } rotation) Transform.Rotation = rotation;
        if (FindScale() is { } scale) Transform.LocalScale = scale;
    }

    Vector3? FindPosition()
    {
        switch (_positionType)
        {
            case PositionType.Viewport when _viewportControl != null: return Camera.ToWorld(_viewportControl.LocalPosition with { Z = Depth });
            // Only z and the local turn count: no turn and z = 5 give (0, 0, 5), whatever x and y
            // say.
            case PositionType.Direction when _directionControl != null:
                return Vector3.Transform(Vector3.UnitZ, _directionControl.LocalRotation) * _directionControl.LocalPosition.Z;
            case PositionType.CameraTarget when _normalCameraTarget != null:
                // Shifts the target by as much as the camera's base differs between actual and
                // normal size: a target at height 1.4 with bases at 1.5 and 1.6 ends at 1.3.
                var shot = LiveCameraManager.Instance.GetCameraShotState(0);
                return _normalCameraTarget.Position + shot.ActualSizeCameraBasePosition - shot.NormalSizeCameraBasePosition;
            case PositionType.AdjustToProp: return Prop?.Position;
            case PositionType.AdjustToTransform: return _adjustTarget?.Position;
            case PositionType.AdjustToCharacter: return Body?.Position;
            default: return null;
        }
    }

    Quaternion? FindRotation()
    {
        var camera = Camera.Transform;
        // LookAtCamera turns along the line to the camera, so it depends on where the object is.
        // The horizontal and billboard modes take the reverse of the camera's view instead, the
        // same for objects anywhere; without its y, the object stays upright.
        return _rotationType switch
        {
            RotationType.LookAtCamera => Turn.Look(camera.Position - Transform.Position),
            RotationType.LookAtCameraHorizontal => Turn.Look(-camera.Forward with { Y = 0 }),
            RotationType.LookAtCameraBillboard => Turn.Look(-camera.Forward, camera.Up),
            RotationType.LookAtTarget when _lookAtTarget != null => Turn.Look(_lookAtTarget.Position - Transform.Position, _lookAtTarget.Up),
            RotationType.AdjustToProp => Prop?.Rotation,
            RotationType.AdjustToTransform => _adjustTarget?.Rotation,
            RotationType.AdjustToCharacter => Body?.Rotation,
            _ => null,
        };
    }

    Vector3? FindScale()
    {
        switch (_scaleType)
        {
            case ScaleType.AdjustToCharacter:
                return Branch?.CharacterManager.GetCharacterView(_characterIndex) is { } view ? new(view.CurrentBodyScale) : null;
            case ScaleType.AdjustToFullScreen when _viewportControl != null:
                // Whatever the shape of the picture, no edge is seen.
                var size = Camera.SensorSize * (Depth / Camera.FocalLength);
                // What the camera sees grows evenly with depth: a sensor of 36 by 24, a focal
                // length of 50 and a depth of 5 give 3.6 by 2.4, before the two ratios are
                // multiplied in.
                return new(size.X * AspectRangeUI.HorizontalRatio, size.Y * AspectRangeUI.VerticalRatio, 1);
            default: return null;
        }
    }
}
