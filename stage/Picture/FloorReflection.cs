using Engine;
using Tavit;

namespace DALU2.Live;

/// <summary>The stage upside down, as a polished floor shows it. It smears reflections towards the viewer.</summary>
public sealed class FloorReflection : Component
{
    static readonly PropertyId Map = "_FloorReflection", Step = "_BlurStep", Back = "_FloorReflectionBack";
    static readonly Vector2[] Blurs = [new(.001f, .0025f), new(.0015f, .005f), new(.002f, .010f)];

    [Authored] Camera _camera = null!;
    /// <summary>Draws the mirror image; it sees what the floor shall show.</summary>
    [Authored] Camera _mirror = null!;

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
        _mirror.Enabled = _camera is { Enabled: true, Target: not null } && switches.IsFloorReflectionEnabled;
        if (!_mirror.Enabled) return;
        uint performers = Layers.Mask(Layers.Character);
        _mirror.CullingMask = switches.IsFloorCharacterReflectionEnabled ? _mirror.CullingMask | performers : _mirror.CullingMask & ~performers;
        var picture = _camera.Target!;
        if (_mirror.Target?.Width != picture.Width / 2 || _mirror.Target.Height != picture.Height / 2) Resize(picture.Width / 2, picture.Height / 2);
    }

    void Resize(int width, int height)
    {
        _mirror.Target?.Dispose();
        var target = _mirror.Target = new(width, height, depth: true) { Name = "Floor reflection" };
        Shader.Globals.Set(Map, target);
        commands.Clear();
        commands.RentTexture(Back, width, height);
        for (int i = 0; i < Blurs.Length; i++)
        {
            (across[i], down[i]) = (NewBlur(Blurs[i] * Vector2.UnitX), NewBlur(Blurs[i] * Vector2.UnitY));
            commands.FullScreen(target, Back, across[i], 1);
            commands.FullScreen(Back, target, down[i], 1);
        }
        _mirror.DetachAll(HookPoint.AfterEverything);
        _mirror.Attach(HookPoint.AfterEverything, commands);
    }

    static Material NewBlur(Vector2 step)
    {
        var material = new Material(Shader.Find("Stage/SoftStage"));
        material.Set(Step, step);
        return material;
    }

    /// <summary>Only now is the camera where it will draw from.</summary>
    void OnCulling(Camera camera)
    {
        if (camera != _mirror) return;
        (_mirror.View, _mirror.Projection) = (Matrix4x4.CreateScale(1, -1, 1) * _camera.View, _camera.Projection);
        _mirror.Transform.SetPlace(_camera.Transform.Position, _camera.Transform.Rotation);
        // The map of the shadows on performers belongs to the other picture.
        Shader.Globals.Set(ShaderOverrides.DisableDropShadowProperty, 1);
    }

    void OnRendered(Camera camera)
    {
        if (camera == _mirror) Shader.Globals.Set(ShaderOverrides.DisableDropShadowProperty, 0);
    }
}
