using Engine;

namespace DALU2.Live;

/// <summary>A further camera of the stage, with a texture of its own for whatever shows it.</summary>
public sealed class LiveSubCameraEffect : Component
{
    const int ReferenceHeight = 720;

    [Authored] Camera? _camera;
    /// <summary>Height in pixels where the stage's picture has 720; otherwise always.</summary>
    [Authored] int _defaultResolutionHeight = 360;
    [Authored] bool _scaleResolutionByQuality = true;
    /// <summary>Width ÷ height.</summary>
    [Authored] float _aspect = 1.7777778f;
    /// <summary>Samples per pixel.</summary>
    [Authored] int _msaa = 1;

    /// <summary>Switched off, the camera leaves its last picture.</summary>
    [Authored] public bool IsEnabled { get; set; } = true;

    public Camera? Camera => _camera;

    /// <summary>None before the stage has its picture.</summary>
    public RenderTexture? RenderTexture { get; private set; }

    void UpdateCameraTarget((int Width, int Height) main)
    {
        float height = _defaultResolutionHeight * (_scaleResolutionByQuality ? (float)main.Height / ReferenceHeight : 1);
        RenderTexture ??= new(1, 1, depth: true) { Name = Object.Name };
        RenderTexture.Resize((int)(height * _aspect), (int)height, _msaa);
        if (_camera != null) _camera.Target = RenderTexture;
    }

    protected override void OnEnabled()
    {
        if (LiveMainCameraEffect.Instance is not { } main) return;
        main.ResolutionUpdateEvent += UpdateCameraTarget;
        if (main.Initialized) UpdateCameraTarget(main.Resolution);
    }

    protected override void OnLateUpdate()
    {
        if (_camera != null) _camera.Enabled = IsEnabled;
    }

    protected override void OnDisabled()
    {
        if (LiveMainCameraEffect.HasInstance) LiveMainCameraEffect.Instance!.ResolutionUpdateEvent -= UpdateCameraTarget;
        if (_camera.Alive() is { } camera) (camera.Enabled, camera.Target) = (false, null);
        RenderTexture?.Dispose();
        RenderTexture = null;
    }
}
