namespace DALU2.Live;

/// <summary>Lets screens show what a camera of the stage sees, as light that they add.</summary>
public sealed class FloorEffectSource : TextureSource
{
    [Authored] Camera _camera = null!;
    [Authored] int _resolutionWidth = 200, _resolutionHeight = 200;
    [Authored] ScreenBlendMode _blendMode = ScreenBlendMode.Add;

    /// <summary>Black while it is switched off.</summary>
    public override Texture? Texture => IsActive ? _camera.Target : Engine.Texture.Black;

    public override ScreenBlendMode BlendMode => _blendMode;

    protected override void OnCreated()
    {
        if (_resolutionWidth > 0 && _resolutionHeight > 0) _camera.Target = new(_resolutionWidth, _resolutionHeight) { Name = "LiveFloorEffectTarget" };
    }

    protected override void OnEnabled() => _camera.Enabled = true;

    protected override void OnDisabled() => _camera.Enabled = false;

    protected override void OnDestroyed() => _camera.Target?.Dispose();
}
