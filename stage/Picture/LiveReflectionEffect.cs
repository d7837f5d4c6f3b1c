namespace DALU2.Live;

/// <summary>The stage upside down, as a polished floor shows it: clear near the viewer, soft where one looks along the floor.</summary>
public sealed class LiveReflectionEffect : TimelineTarget
{
    const int MaxIterations = 8, Down = 0, Up = 1;

    static readonly PropertyId MipLevel = "_MipLevel", BlurAmount = "_BlurAmount", MaxBlur = "_MaxBlurSize",
        ReflectionPlane = "_ReflectionPlane", SceneCameraFOV = "_SceneCameraFOV";
    static readonly PropertyId[] Levels = [.. Enumerable.Range(0, MaxIterations).Select(static i => PropertyId.Of($"_ReflectionTemp{i}"))];

    [Authored] Camera _camera = null!;
    /// <summary>Draws the mirror image; it sees what the floor shall show.</summary>
    [Authored] Camera _mirror = null!;

    /// <summary>Lines of its picture; the quality multiplies them.</summary>
    [Authored] int _resolutionHeight = 200;
    /// <summary>What shaders call that picture. Each mirror of a stage has its own.</summary>
    [Authored] string _reflectionTextureName = "_FloorReflection";
    /// <summary>Where the floor is.</summary>
    [Authored] public Vector3 FloorPositionOffset;
    [Authored] Vector3 _floorNormal = Vector3.UnitY;
    /// <summary>Nothing below the floor is mirrored.</summary>
    [Authored] public bool EnableObliqueClipping;
    /// <summary>Except for so many lines of the picture, so that no gap is seen where things go into the floor.</summary>
    [Authored] public float ObliqueClipMarginPixels = 1;
    /// <summary>Otherwise nothing nearer than this, for one frame; 0 is as near as the stage's own camera sees.</summary>
    [Authored] public float NearClipPlane;
    [Authored] public bool ForceDisableCharacterReflection;
    /// <summary>How soft it is everywhere, and how much softer where one looks along the floor: 1 is half the pixels, 2 a quarter.</summary>
    [Authored] public bool EnableBlur;
    [Authored] public float BlurSize = .5f, BlurSizeByViewAngle = 1, MaxBlurSize = 4;
    [Authored] public bool IsEnabled = true;

    readonly Material blur = new(Shader.Find("Stage/ReflectionBlur"));
    readonly CommandList commands = new("ReflectionBlur");
    PropertyId map;
    int levels = -1;

    /// <summary>What the floor shows; performers join it where that is allowed. Unless it is said here, the mirror's camera says it.</summary>
    [Authored] public uint CullingMask { get; set; }

    protected override void OnCreated()
    {
        map = _reflectionTextureName;
        if (CullingMask == 0) CullingMask = _mirror.CullingMask;
    }

    protected override void OnEnabled()
    {
        Camera.Culling += OnCulling;
        Camera.Rendered += OnRendered;
        _mirror.Attach(HookPoint.AfterEverything, commands);
    }

    protected override void OnDisabled()
    {
        Camera.Culling -= OnCulling;
        Camera.Rendered -= OnRendered;
        _mirror.Enabled = false;
        // Otherwise the floor would keep the last picture, wherever the camera goes.
        AfterSubCamera();
        _mirror.Detach(HookPoint.AfterEverything, commands);
    }

    protected override void OnDestroyed() => _mirror.Target?.Dispose();

    protected override void OnLateUpdate()
    {
        var switches = LiveShaderSettingManager.Instance;
        _mirror.Enabled = _camera is { Enabled: true, Target: not null } && switches.IsFloorReflectionEnabled && IsEnabled;
        AfterSubCamera();
        if (!_mirror.Enabled) return;
        bool addsPerformers = switches.IsFloorCharacterReflectionEnabled && !ForceDisableCharacterReflection;
        _mirror.CullingMask = addsPerformers ? CullingMask | Layers.Mask(Layers.Character) : CullingMask;
        var picture = _camera.Target!;
        float sharpness = LiveApplication.Instance.QualitySetting.FloorReflectionResolutionMultiplier, lines = _resolutionHeight * sharpness;
        bool isNew = Resize(RoundToFour(lines * picture.Width / picture.Height), RoundToFour(lines));
        // More pixels need more levels to look as soft.
        float more = MathF.Log2(sharpness);
        int wanted = EnableBlur ? Math.Clamp((int)MathF.Ceiling(more + Math.Clamp(BlurSize + BlurSizeByViewAngle, 0, MaxBlurSize)), 0, MaxIterations) : 0;
        if (isNew || wanted != levels) BuildBlur(levels = wanted);
        blur.Set(BlurAmount, new Vector4(BlurSizeByViewAngle, 0, 0, more + BlurSize));
        blur.Set(MaxBlur, more + MaxBlurSize);

        static int RoundToFour(float size) => Math.Max(4, 4 * (int)MathF.Round(size / 4));
    }

    /// <summary>For cameras that stand elsewhere the floor mirrors nothing.</summary>
    public void BeforeSubCamera() => Shader.Globals.Set(map, Texture.Black);

    public void AfterSubCamera() => Shader.Globals.Set(map, _mirror.Enabled ? _mirror.Target : Texture.Black);

    /// <returns>True when it has changed.</returns>
    bool Resize(int width, int height)
    {
        if (_mirror.Target is { } target && target.Width == width && target.Height == height) return false;
        if (_mirror.Target == null) _mirror.Target = new(width, height, depth: true) { Name = "LiveReflectionEffectTarget" };
        else _mirror.Target.Resize(width, height);
        return true;
    }

    void BuildBlur(int count)
    {
        var target = _mirror.Target!;
        commands.Clear();
        for (int i = 0; i < count; i++)
        {
            commands.RentTexture(Levels[i], Math.Max(target.Width >> i + 1, 1), Math.Max(target.Height >> i + 1, 1));
            commands.FullScreen(i == 0 ? target : Levels[i - 1], Levels[i], blur, Down);
        }
        for (int i = count - 1; i >= 0; i--)
        {
            commands.SetGlobal(MipLevel, i);
            commands.FullScreen(Levels[i], i == 0 ? target : Levels[i - 1], blur, Up);
            commands.ReturnTexture(Levels[i]);
        }
    }

    /// <summary>Only now is the camera where it will draw from.</summary>
    void OnCulling(Camera camera)
    {
        if (camera != _mirror) return;
        var normal = _floorNormal.Normal();
        var floor = new Plane(normal, -Vector3.Dot(normal, FloorPositionOffset));
        camera.MatchLens(_camera);
        camera.Aspect = _camera.Aspect;
        camera.ResetProjection();
        camera.View = Matrix4x4.CreateReflection(floor) * _camera.View;
        // The farther a thing, the more of it is in a pixel.
        var margin = new Vector4(0, 0, ObliqueClipMarginPixels / _resolutionHeight, 0);
        if (EnableObliqueClipping) camera.Projection = camera.ObliqueProjection(Plane.Transform(floor, camera.View).AsVector4() - margin);
        else if (NearClipPlane > 0) camera.Near = NearClipPlane;
        NearClipPlane = 0;
        camera.Transform.SetPlace(_camera.Transform.Position, _camera.Transform.Rotation);
        blur.Set(ReflectionPlane, new Vector4(Vector3.TransformNormal(normal, _camera.View), 0));
        blur.Set(SceneCameraFOV, new Vector4(1 / camera.Projection.M11, 1 / camera.Projection.M22, 0, 0));
        // The map of the shadows on performers belongs to the other picture.
        Shader.Globals.Set(ShaderOverrides.DisableDropShadowProperty, 1);
    }

    void OnRendered(Camera camera)
    {
        if (camera == _mirror) Shader.Globals.Set(ShaderOverrides.DisableDropShadowProperty, 0);
    }
}
