namespace DALU2.Live;

/// <summary>
/// A further camera of the stage, with a texture of its own for whatever shows it. It only draws in frames in which something does.
/// </summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class LiveSubCameraEffect : TimelineTarget
{
    /// <summary>A picture behind everything that the camera sees.</summary>
    public readonly record struct BackgroundEffectSetting()
    {
        [Authored] public Vector2 Position { get; init; } = new(.5f);
        [Authored] public Vector2 Distortion { get; init; }
        [Authored] public float Scale { get; init; } = 1;
        [Authored] public float BlendRate { get; init; } = 1;
        [Authored] public Color Color { get; init; } = Color.White;
    }

    const int ReferenceHeight = 720;
    static readonly PropertyId Distortion = "_Distortion", Tint = "_Color", Depth = "_CameraDepthTexture";
    static readonly Mesh Background = NewBackground();

    [Authored] Camera? _camera;
    [Authored] Shader? _backgroundEffectShader;
    /// <summary>Height in pixels where the stage's picture has 720; otherwise always.</summary>
    [Authored] int _defaultResolutionHeight = 360;
    [Authored] bool _scaleResolutionByQuality = true;
    /// <summary>Width ÷ height.</summary>
    [Authored] float _aspect = 1.7777778f;
    /// <summary>Samples per pixel, unless it has as many as the stage's picture.</summary>
    [Authored] int _msaa = 1;
    [Authored] bool _useMainCameraMsaa;
    /// <summary>Light may be brighter than white.</summary>
    [Authored] bool _hdr = true;
    [Authored] bool _useMipMap;
    /// <summary>It stands where the stage's own camera stands, and sees as much.</summary>
    [Authored] bool _matchToMainCamera;
    /// <summary>What these floors mirror is made for the stage's own picture alone.</summary>
    [Authored] List<LiveReflectionEffect> _reflectionEffects = [];
    /// <summary>Shadows beside their throwers are made for the stage's own picture, too.</summary>
    [Authored] bool _disableOffsetShadowCamera;

    readonly CommandList after = new("LiveSubCameraEffect_After");
    Material? background;
    int shownIn = -1;
    float shadowSwitch;

    /// <summary>Switched off, the camera leaves its last picture.</summary>
    [Authored] public bool IsEnabled { get; set; } = true;

    [Authored] public uint CullingMask { get; set; } = Layers.Mask(Layers.Character);

    [Authored] public Color BackgroundColor { get; set; } = Color.Clear;

    [Authored] public bool IsBackgroundEffectEnabled { get; set; }

    [Authored] public BackgroundEffectSetting BackgroundEffect { get; set; } = new();

    public Camera? Camera => _camera;

    /// <summary>None before the stage has its picture.</summary>
    public RenderTexture? RenderTexture { get; private set; }

    /// <summary>What shows the picture asks for it in each frame.</summary>
    public RenderTexture? Show()
    {
        shownIn = Time.Frame;
        return RenderTexture;
    }

    void UpdateCameraTarget((int Width, int Height) main)
    {
        float scale = _scaleResolutionByQuality ? (float)main.Height / ReferenceHeight : 1;
        float aspect = _matchToMainCamera ? (float)main.Width / main.Height : _aspect;
        int height = (int)(scale * _defaultResolutionHeight), width = (int)(scale * (aspect * _defaultResolutionHeight));
        int samples = _useMainCameraMsaa ? LiveMainCameraEffect.Instance!.QualitySetting.OpaqueMsaa : _msaa;
        if (RenderTexture == null)
            RenderTexture = new(width, height, _hdr ? TextureFormat.Rgba16F : TextureFormat.Rgba8, depth: true, samples, _useMipMap) { Name = Object.Name };
        else RenderTexture.Resize(width, height, samples);
        if (_camera != null) _camera.Target = RenderTexture;
    }

    protected override void OnEnabled()
    {
        background = _backgroundEffectShader == null ? null : new(_backgroundEffectShader);
        _camera?.Attach(HookPoint.AfterTransparent, after);
        Camera.Culling += OnCulling;
        Camera.Rendered += OnRendered;
        if (LiveMainCameraEffect.Instance is not { } main) return;
        main.ResolutionUpdateEvent += UpdateCameraTarget;
        if (main.Initialized) UpdateCameraTarget(main.Resolution);
    }

    protected override void OnLateUpdate()
    {
        if (_camera.Alive() is not { } camera) return;
        camera.Enabled = IsEnabled && shownIn >= Time.Frame - 1 && LiveMainCameraEffect.IsDrawing;
        if (!camera.Enabled) return;
        (camera.CullingMask, camera.ClearColor) = (CullingMask, BackgroundColor);
        if (_matchToMainCamera) Match(camera, LiveSceneViewManager.Viewer);
        after.Clear();
        if (IsBackgroundEffectEnabled && background != null) DrawBackground(background);
    }

    static void Match(Camera own, Camera main)
    {
        own.Transform.SetPlace(main.Transform.Position, main.Transform.Rotation);
        (own.IsOrthographic, own.OrthographicSize, own.IsPhysical) = (main.IsOrthographic, main.OrthographicSize, main.IsPhysical);
        (own.FieldOfView, own.SensorSize, own.LensShift) = (main.FieldOfView, main.SensorSize, main.LensShift);
    }

    void DrawBackground(Material material)
    {
        var effect = BackgroundEffect;
        float scale = MathF.Max(effect.Scale, .01f), alpha = effect.Color.A * effect.BlendRate;
        var light = effect.Color.ToLinear();
        material.Set(Distortion, new Vector4((1 - effect.Distortion.X) / scale, (1 - effect.Distortion.Y) / scale, effect.Position.X, effect.Position.Y));
        material.Set(Tint, new Vector4(light.R * alpha, light.G * alpha, light.B * alpha, alpha));
        after.DrawMesh(Background, Matrix4x4.Identity, material, pass: 0);
    }

    /// <summary>Its corners are those of the picture, just before the farthest depth.</summary>
    static Mesh NewBackground()
    {
        var mesh = new Mesh
        {
            Name = "_backgroundEffectMesh", Positions = [new(-1, -1, .999f), new(1, -1, .999f), new(1, 1, .999f), new(-1, 1, .999f)],
            Uv0 = [new(0, 0, 0, 0), new(1, 0, 0, 0), new(1, 1, 0, 0), new(0, 1, 0, 0)], Indices = [0, 1, 2, 2, 3, 0],
        };
        mesh.Changed();
        return mesh;
    }

    void OnCulling(Camera camera)
    {
        if (camera != _camera) return;
        // Whatever reads how far away things are finds nothing near.
        if (!camera.SharesDepth) Shader.Globals.Set(Depth, Texture.White);
        foreach (var reflection in _reflectionEffects) reflection.BeforeSubCamera();
        if (!_disableOffsetShadowCamera) return;
        shadowSwitch = Shader.Globals.GetFloat(ShaderOverrides.DisableDropShadowProperty);
        Shader.Globals.Set(ShaderOverrides.DisableDropShadowProperty, 1);
    }

    void OnRendered(Camera camera)
    {
        if (camera != _camera) return;
        foreach (var reflection in _reflectionEffects) reflection.AfterSubCamera();
        if (_disableOffsetShadowCamera) Shader.Globals.Set(ShaderOverrides.DisableDropShadowProperty, shadowSwitch);
    }

    protected override void OnDisabled()
    {
        Camera.Culling -= OnCulling;
        Camera.Rendered -= OnRendered;
        if (LiveMainCameraEffect.HasInstance) LiveMainCameraEffect.Instance!.ResolutionUpdateEvent -= UpdateCameraTarget;
        if (_camera.Alive() is { } camera)
        {
            (camera.Enabled, camera.Target) = (false, null);
            camera.Detach(HookPoint.AfterTransparent, after);
        }
        RenderTexture?.Dispose();
        RenderTexture = null;
    }
}

/// <summary>Bound to a <see cref="LiveSubCameraEffect"/>.</summary>
public sealed class LiveSubCameraEffectTimelineTrack() : Track<LiveSubCameraEffect>("SubCamera");

public sealed class LiveSubCameraEffectTimelineClip : TellingClip<LiveSubCameraEffect>
{
    [Authored] public bool IsEnabled = true, OverrideCullingMask, OverrideBackgroundColor, IsBackgroundEffectEnabled;
    [Authored] public uint CullingMask;
    [Authored] public Color BackgroundColor = Color.Clear;
    [Authored] public LiveSubCameraEffect.BackgroundEffectSetting BackgroundEffectSetting = new();

    protected override void Tell(LiveSubCameraEffect target, in TimelineFrame frame)
    {
        (target.IsEnabled, target.IsBackgroundEffectEnabled) = (IsEnabled, IsBackgroundEffectEnabled);
        if (OverrideCullingMask) target.CullingMask = CullingMask;
        if (OverrideBackgroundColor) target.BackgroundColor = BackgroundColor;
        if (IsBackgroundEffectEnabled) target.BackgroundEffect = BackgroundEffectSetting;
    }
}
