namespace DALU2.Live;

/// <summary>Draws light that plays on the floor, seen from above, while the stage's floor effects are switched on. Shaders of floors read it.</summary>
public sealed class LiveFloorEffect : Component
{
    static readonly PropertyId Map = "_FloorEffectTex", View = "_FloorEffectCameraVP";

    [Authored] Camera _camera = null!;
    /// <summary>Light is soft and needs few pixels.</summary>
    [Authored] int _resolutionHeight = 200;
    /// <summary>Width ÷ height.</summary>
    [Authored] float _aspect = 1.7777778f;
    /// <summary>Carries things that no other camera may see: they and the camera are taken out of the stage.</summary>
    [Authored] Transform? _floorEffectRoot;
    [Authored] Vector3 _positionOffset = new(0, -500, 0);

    protected override void OnEnabled()
    {
        if (_resolutionHeight > 0)
        {
            // Without a graphics card it is softer still.
            int height = PictureBudget.IsSmall ? _resolutionHeight * 5 / 8 : _resolutionHeight;
            _camera.Target?.Dispose();
            _camera.Target = new((int)(_aspect * height), height) { Name = "LiveFloorEffectTarget" };
        }
        Shader.Globals.Set(Map, _camera.Target);
        Follow();
    }

    protected override void OnLateUpdate() => Follow();

    void Follow()
    {
        _camera.Enabled = LiveShaderSettingManager.Instance.IsFloorEffectEnabled && LiveMainCameraEffect.IsDrawing;
        if (_floorEffectRoot.Alive() is { } root)
        {
            root.Position = root.Position with { Y = _positionOffset.Y };
            _camera.Transform.Position = _positionOffset;
        }
        Shader.Globals.Set(View, _camera.View * _camera.Projection);
    }

    protected override void OnDisabled()
    {
        _camera.Enabled = false;
        Shader.Globals.Set(Map, null);
    }

    protected override void OnDestroyed() => _camera.Target?.Dispose();
}
