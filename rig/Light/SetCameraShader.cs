namespace Tavit;

/// <summary>The camera of its object draws everything with one shader.</summary>
public sealed class SetCameraShader : Component
{
    [Authored] public Shader? cameraShader;
    Camera? cameraComponent;

    protected override void OnStarted() => cameraComponent = Object.Get<Camera>();

    protected override void OnLateUpdate()
    {
        if (cameraComponent.Alive() is { } camera) (camera.ReplacementShader, camera.ReplacementTag) = (cameraShader, "");
    }
}
