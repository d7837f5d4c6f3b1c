using DALU2.Live.Character;
using Engine;

namespace DALU2.Live;

/// <summary>
/// Goes round somebody: dragging sideways shows him from another side, dragging up and down lifts the camera, the wheel brings it nearer. The stage has
/// only one side, so he turns and the camera stays before it.
/// </summary>
[Runs(Late = LateOrder.CameraManager)]
public sealed class FittingRoomCameraController : Component
{
    /// <summary>Millimetres.</summary>
    const float NearestLens = 150, WidestLens = 25, LensPerNotch = 6;
    const float Front = 180;
    const float LowestTarget = .2f, HighestTarget = 1.7f;

    /// <summary>Degrees for each pixel.</summary>
    [Authored] float _cameraSpeed = .3f;
    [Authored] float _cameraDistance = 3.5f, _focalLengthDefault = 30;
    Vector3 target = new(0, .95f, 0);
    Vector2 last;
    float turn = Front;
    bool isDragging;

    static Camera Camera => LiveApplication.Instance.MainCamera;

    public float Turn => turn;

    public float Height => target.Y;

    protected override void OnStarted() => Camera.FocalLength = _focalLengthDefault;

    protected override void OnLateUpdate()
    {
        foreach (var input in Input.Events)
            if (input.Kind == InputKind.Wheel && IsPointerOnStage)
                Camera.FocalLength = Math.Clamp(Camera.FocalLength + input.Position.Y * LensPerNotch, WidestLens, NearestLens);
        Drag(Input.Pointer);
        if (LiveCharacterManager.Instance.GetCharacterView(0) is { } shown) shown.Transform.LocalRotation = Engine.Turn.FromAngles(0, turn - Front, 0);
        Camera.Transform.SetPlace(target + Vector3.UnitZ * _cameraDistance, Engine.Turn.FromAngles(0, Front, 0));
    }

    void Drag(Vector2 pointer)
    {
        var way = pointer - last;
        last = pointer;
        // Nothing moves in the frame in which the button goes down.
        if (isDragging && Input.IsPointerDown && way != default)
        {
            if (MathF.Abs(way.X) > MathF.Abs(way.Y)) turn = (turn - way.X * _cameraSpeed) % 360;
            else target.Y = Math.Clamp(target.Y + way.Y * MetresInPixel, LowestTarget, HighestTarget);
        }
        isDragging = Input.IsPointerDown && (isDragging || Input.WasPressed && IsPointerOnStage);
    }

    /// <summary>Lists and sliders before it have their own use for wheel and drag.</summary>
    static bool IsPointerOnStage => Pointer.Find(Input.Pointer) == null;

    /// <summary>At his distance.</summary>
    float MetresInPixel => 2 * _cameraDistance * MathF.Tan(Camera.FieldOfView * MathF.PI / 360) / Math.Max(Screen.Area.Height, 1);
}
