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
        own.MatchLens(parent);
        own.Enabled = parent.Enabled;
    }
}
