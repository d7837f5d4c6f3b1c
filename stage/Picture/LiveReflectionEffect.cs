using Engine;
using Tavit;

namespace DALU2.Live;

/// <summary>The stage upside down, as a polished floor shows it. It smears reflections towards the viewer.</summary>
public sealed class LiveReflectionEffect : Component
{
    static readonly PropertyId Map = "_FloorReflection", Step = "_BlurStep", Back = "_FloorReflectionBack";
    static readonly Vector2[] Blurs = [new(.001f, .0025f), new(.0015f, .005f), new(.002f, .010f)];

    [Authored] Camera _camera = null!;
    /// <summary>Draws the mirror image; it sees what the floor shall show.</summary>
    [Authored] Camera _mirror = null!;

    /// <summary>Lines of its picture; the quality multiplies them.</summary>
    [Authored] int _resolutionHeight = 200;
    /// <summary>Where the floor is.</summary>
    [Authored] public Vector3 FloorPositionOffset;
    [Authored] Vector3 _floorNormal = Vector3.UnitY;
    /// <summary>Nothing below the floor is mirrored.</summary>
    [Authored] public bool EnableObliqueClipping;
    [Authored] public float ObliqueClipMarginPixels = 1;
    [Authored] public bool ForceDisableCharacterReflection;
    /// <summary>How soft it is everywhere, and how much softer where one looks along the floor.</summary>
    [Authored] public bool EnableBlur = true;
    [Authored] public float BlurSize = .5f, BlurSizeByViewAngle = 1, MaxBlurSize = 4;
    [Authored] public bool IsEnabled = true;

    float softness = -1;

    public uint CullingMask { set => _mirror.CullingMask = value; }

    readonly Material[] across = new Material[Blurs.Length], down = new Material[Blurs.Length];
    readonly CommandList commands = new("Floor reflection");

    protected override void OnEnabled()
    {
        Camera.Culling += OnCulling;
        Camera.Rendered += OnRendered;
    }

    protected override void OnDisabled()
    {
        Camera.Culling -= OnCulling;
        Camera.Rendered -= OnRendered;
        _mirror.Enabled = false;
    }

    protected override void OnDestroyed() => _mirror.Target?.Dispose();

    protected override void OnLateUpdate()
    {
        var switches = LiveShaderSettingManager.Instance;
        _mirror.Enabled = _camera is { Enabled: true, Target: not null } && switches.IsFloorReflectionEnabled && IsEnabled;
        if (!_mirror.Enabled) return;
        uint performers = Layers.Mask(Layers.Character);
        _mirror.CullingMask = switches.IsFloorCharacterReflectionEnabled && !ForceDisableCharacterReflection ? _mirror.CullingMask | performers : _mirror.CullingMask & ~performers;
        var picture = _camera.Target!;
        float lines = _resolutionHeight * LiveApplication.Instance.QualitySetting.FloorReflectionResolutionMultiplier;
        int height = RoundToFour(lines), width = RoundToFour(lines * picture.Width / picture.Height);
        if (_mirror.Target?.Width != width || _mirror.Target.Height != height) Resize(width, height);
        Soften();

        static int RoundToFour(float size) => Math.Max(4, 4 * (int)MathF.Round(size / 4));
    }

    void Soften()
    {
        float now = EnableBlur ? MathF.Min(BlurSize + BlurSizeByViewAngle, MaxBlurSize) / 1.5f : 0;
        if (now == softness) return;
        softness = now;
        for (int i = 0; i < Blurs.Length; i++)
        {
            across[i].Set(Step, Blurs[i] * now * Vector2.UnitX);
            down[i].Set(Step, Blurs[i] * now * Vector2.UnitY);
        }
    }

    void Resize(int width, int height)
    {
        _mirror.Target?.Dispose();
        var target = _mirror.Target = new(width, height, depth: true) { Name = "Floor reflection" };
        softness = -1;
        Shader.Globals.Set(Map, target);
        commands.Clear();
        commands.RentTexture(Back, width, height);
        for (int i = 0; i < Blurs.Length; i++)
        {
            (across[i], down[i]) = (new(Shader.Find("Stage/SoftStage")), new(Shader.Find("Stage/SoftStage")));
            commands.FullScreen(target, Back, across[i], 1);
            commands.FullScreen(Back, target, down[i], 1);
        }
        _mirror.DetachAll(HookPoint.AfterEverything);
        _mirror.Attach(HookPoint.AfterEverything, commands);
    }

    /// <summary>Only now is the camera where it will draw from.</summary>
    void OnCulling(Camera camera)
    {
        if (camera != _mirror) return;
        var floor = new Plane(_floorNormal.Normal(), -Vector3.Dot(_floorNormal.Normal(), FloorPositionOffset));
        _mirror.View = Matrix4x4.CreateReflection(floor) * _camera.View;
        _mirror.Projection = EnableObliqueClipping ? _camera.ObliqueProjection(Plane.Transform(floor with { D = floor.D + ObliqueClipMarginPixels / _resolutionHeight }, _mirror.View).AsVector4())
            : _camera.Projection;
        _mirror.Transform.SetPlace(_camera.Transform.Position, _camera.Transform.Rotation);
        // The map of the shadows on performers belongs to the other picture.
        Shader.Globals.Set(ShaderOverrides.DisableDropShadowProperty, 1);
    }

    void OnRendered(Camera camera)
    {
        if (camera == _mirror) Shader.Globals.Set(ShaderOverrides.DisableDropShadowProperty, 0);
    }
}
