namespace DALU2.Live;

public enum LiveCameraScreenSourceType { None = 0, MainCamera = 1, SubCamera1 = 10 }

/// <summary>What a camera sees, and a film or picture over it.</summary>
public sealed class LiveCameraScreenView : LiveScreenViewBase
{
    static readonly SlotRules Over = new(SlotCells.AsSet, SlotBlending.Keywords, Premultiplied.ForPma);

    [Authored] Shader _shader = null!;
    [Authored] Renderer _renderer = null!;
    /// <summary>Width ÷ height.</summary>
    [Authored] float _aspect = 16f / 9;
    [Authored] Texture? _gridTexture;
    /// <summary>Lamps from its foot to its top.</summary>
    [Authored] float _gridDensity;
    [Authored] bool _isLightMapEnabled;
    [Authored] float _minLightMapBlendRate, _lightMapBlendRate = 1;
    Material material = null!;
    CameraScreenLayer camera = null!;

    protected override bool ShowsPictures => true;

    public Color TextureColor { get; set; } = Color.White;

    /// <param name="setting">Its camera's number counts only when the type says so.</param>
    public void SetCamera(LiveCameraScreenSourceType type, CameraScreenSetting setting)
    {
        setting.CameraIndex = type switch { LiveCameraScreenSourceType.None => -1, LiveCameraScreenSourceType.MainCamera => 0, _ => 1 };
        camera.Set(setting);
    }

    public void SetLightMap(bool isEnabled, float least, float most)
    {
        _isLightMapEnabled = isEnabled;
        if (isEnabled) (_minLightMapBlendRate, _lightMapBlendRate) = (least, most);
    }

    protected override void OnCreated()
    {
        camera = Object.GetOrAdd<CameraScreenLayer>();
        _renderer.ShowMaterial(material = new(_shader));
    }

    protected override void OnLateUpdate()
    {
        ShowGrid(material, _gridTexture, new(_gridDensity * _aspect, _gridDensity, 0, 0));
        ShowLightMap(material, _isLightMapEnabled ? _minLightMapBlendRate : 0, _isLightMapEnabled ? _lightMapBlendRate : 0);
        Show(material, 1, camera.HasValue ? camera.GetPicture() : null, in Plain);
        Show(material, 2, GetPicture() is { } picture ? picture with { Light = TextureColor.ToLinear() } : null, in Over);
    }
}
