using Engine;

namespace Tavit;

/// <summary>Has the characters' shadows drawn before its camera draws.</summary>
public sealed class RenderEffectCameras : Component
{
    /// <summary>The first one of the scene unless given.</summary>
    [Authored] public OffsetShadowCamera? offsetShadowCamera;
    /// <summary>Otherwise somebody else calls <see cref="RenderCameras"/>.</summary>
    [Authored] public bool renderAutomatically = true;

    Camera? ownCamera;

    public void RenderCameras() => offsetShadowCamera.Alive()?.CastShadows();

    protected override void OnCreated() => ownCamera = Object.Get<Camera>();

    protected override void OnStarted() => offsetShadowCamera ??= Scene.FindAnywhere<OffsetShadowCamera>();

    protected override void OnEnabled() => Camera.Culling += OnCulling;

    protected override void OnDisabled() => Camera.Culling -= OnCulling;

    void OnCulling(Camera camera)
    {
        if (renderAutomatically && camera == ownCamera) RenderCameras();
    }
}
