namespace DALU2.Live;

/// <summary>
/// Goes round a performer: dragging sideways takes the camera to another side of him, dragging up and down lifts what it looks at, the wheel
/// brings it nearer.
/// </summary>
[Runs(Late = LateOrder.CameraManager)]
public sealed class FittingRoomCameraController : Component
{
    public enum CameraRotation { Landscape = 0, Portrait = 1 }

    const float LensPerNotch = 6, LowestTarget = .2f, HighestTarget = 1.7f;

    /// <summary>Degrees for each pixel.</summary>
    [Authored] float _cameraSpeed = .3f;
    [Authored] Vector3 _cameraTarget = new(0, .95f, 0);
    /// <summary>Degrees; the camera begins before him.</summary>
    [Authored] Vector3 _cameraAngle = new(0, 180, 0);
    [Authored] float _cameraDistance = 3.5f;
    /// <summary>Millimetres.</summary>
    [Authored] float _focalLengthDefault = 30, _focalLengthMin = 25, _focalLengthMax = 150;

    CameraRotation cameraRotation;
    Vector2 last;
    bool isDragging;

    static Camera Camera => LiveApplication.Instance.MainCamera;

    public bool IsLandscape => cameraRotation == CameraRotation.Landscape;

    public void RotateCameraLandscape() => (cameraRotation, _cameraAngle.Z) = (CameraRotation.Landscape, 0);

    /// <summary>For screens that stand upright: the picture lies on its side.</summary>
    public void RotateCameraPortrait() => (cameraRotation, _cameraAngle.Z) = (CameraRotation.Portrait, 90);

    protected override void OnStarted() => Camera.FocalLength = _focalLengthDefault;

    protected override void OnLateUpdate()
    {
        foreach (var input in Input.Events)
            if (input.Kind == InputKind.Wheel && IsPointerOnStage)
                Camera.FocalLength = Math.Clamp(Camera.FocalLength + input.Position.Y * LensPerNotch, _focalLengthMin, _focalLengthMax);
        // Nothing moves in the frame in which the button goes down.
        if (isDragging && Input.IsPointerDown && Input.Pointer != last) Drag(Input.Pointer - last);
        (isDragging, last) = (Input.IsPointerDown && (isDragging || Input.WasPressed && IsPointerOnStage), Input.Pointer);
        var turn = Turn.FromAngles(-_cameraAngle);
        Camera.Transform.SetPlace(_cameraTarget + Vector3.Transform(-Vector3.UnitZ, turn) * _cameraDistance, turn);
    }

    /// <summary>Lists and sliders before it have their own use for wheel and drag.</summary>
    static bool IsPointerOnStage => Pointer.Find(Input.Pointer) == null;

    void Drag(Vector2 way)
    {
        // Pixels count downwards.
        float across = IsLandscape ? way.X : -way.Y, along = IsLandscape ? way.Y : way.X;
        if (MathF.Abs(across) > MathF.Abs(along)) _cameraAngle.Y = (_cameraAngle.Y - across * _cameraSpeed) % 360;
        else _cameraTarget.Y = Math.Clamp(_cameraTarget.Y - (HeightAt(Input.Pointer) - HeightAt(last)), LowestTarget, HighestTarget);
    }

    /// <summary>Of what is under a pixel at his distance.</summary>
    float HeightAt(Vector2 pixel)
    {
        var area = Screen.Area;
        return Camera.ToWorld(new((pixel.X - area.Left) / area.Width, 1 - (pixel.Y - area.Top) / area.Height, _cameraDistance)).Y;
    }
}
