using Engine;

namespace DALU2.Live;

/// <summary>Sees exactly what the camera above it sees, and rests with it.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class LiveMatchCameraToParent : Component
{
    [Authored] Camera? _parentCamera;
    Camera? camera;

    protected override void OnStarted()
    {
        camera = Object.Get<Camera>();
        _parentCamera ??= Transform.Parent?.Object.FindAbove<Camera>();
        (Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
    }

    protected override void OnLateUpdate()
    {
        if (camera.Alive() is not { } own || _parentCamera.Alive() is not { } parent) return;
        (own.IsOrthographic, own.OrthographicSize, own.IsPhysical) = (parent.IsOrthographic, parent.OrthographicSize, parent.IsPhysical);
        (own.FieldOfView, own.SensorSize, own.LensShift) = (parent.FieldOfView, parent.SensorSize, parent.LensShift);
        (own.Near, own.Far, own.Enabled) = (parent.Near, parent.Far, parent.Enabled);
    }
}
