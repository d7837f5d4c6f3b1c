namespace Tavit;

/// <summary>Sees exactly what another camera sees, wherever it hangs itself: the one that it is given, or the first one above it.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class MatchCameraToParent : Component
{
    [Authored] public Camera? ParentCamera { get; set; }
    Camera? camera;

    protected override void OnStarted()
    {
        camera = Object.Get<Camera>();
        ParentCamera ??= Transform.Parent?.Object.FindAbove<Camera>();
        (Transform.LocalPosition, Transform.LocalRotation, Transform.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
    }

    protected override void OnLateUpdate()
    {
        if (camera.Alive() is not { } own || ParentCamera.Alive() is not { } parent) return;
        own.MatchLens(parent);
        // Also in a picture of another shape.
        own.Projection = parent.Projection;
        own.Transform.SetPlace(parent.Transform.Position, parent.Transform.Rotation);
    }
}
