namespace DALU2.Live;

/// <summary>A picture of light that plays on the floor, drawn by a camera above it while the stage's floor effects are switched on.</summary>
public sealed class FloorEffectSource : TextureSource
{
    static readonly PropertyId Map = "_FloorEffect", View = "_FloorEffectView";

    [Authored] Camera _camera = null!;
    /// <summary>Light is soft and needs few pixels.</summary>
    [Authored] int _resolutionWidth = 200, _resolutionHeight = 200;
    [Authored] ScreenBlendMode _blendMode = ScreenBlendMode.Add;

    /// <summary>Black while it is switched off.</summary>
    public override Texture? Texture => IsActive ? _camera.Target : Engine.Texture.Black;

    public override ScreenBlendMode BlendMode => _blendMode;

    protected override void OnEnabled()
    {
        // Without a graphics card it is softer still.
        int part = PictureBudget.IsSmall ? 5 : 8;
        if (_camera.Target == null && _resolutionWidth > 0 && _resolutionHeight > 0)
            _camera.Target = new(_resolutionWidth * part / 8, _resolutionHeight * part / 8) { Name = "LiveFloorEffectTarget" };
        Shader.Globals.Set(Map, _camera.Target);
    }

    protected override void OnDisabled()
    {
        _camera.Enabled = false;
        Shader.Globals.Set(Map, null);
    }

    protected override void OnDestroyed() => _camera.Target?.Dispose();

    protected override void OnLateUpdate()
    {
        _camera.Enabled = LiveShaderSettingManager.Instance.IsFloorEffectEnabled && LiveMainCameraEffect.IsDrawing;
        Shader.Globals.Set(View, _camera.View * _camera.Projection);
    }
}
