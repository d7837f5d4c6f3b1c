namespace DALU2.Live;

/// <summary>Cells all round the stage.</summary>
public sealed class LiveOutsideScreenView : LiveScreenViewBase
{
    static readonly PropertyId ColorLimit = "_ColorLimit";

    [Authored] Shader _shader = null!;
    [Authored] Renderer _screenRenderer = null!;
    [Authored] DomeType _meshType = DomeType.Sphere;
    [Authored] int _meshDivision = 24;
    /// <summary>How much of the way to the poles stays open.</summary>
    [Authored] float _polarCutoff = .2f;
    [Authored] Texture? _gridTexture;
    /// <summary>Lamps across and up each cell.</summary>
    [Authored] Vector2 _gridSize;
    [Authored] float _colorLimit = 2;
    [Authored] List<FadeColorSetting> _fadeColorSettings = [];
    Material material = null!;

    public void SetFadeColorSetting(int index, FadeColorSetting setting) => setting.PutInto(_fadeColorSettings, index);

    protected override void OnCreated()
    {
        int rows = (int)MathF.Round(DomeShape.LatitudeToMercatorY((1 - _polarCutoff) * MathF.PI / 2) * _meshDivision / MathF.PI);
        _screenRenderer.Mesh = new DomeShape { MeshType = _meshType, MeshDivision = _meshDivision, RowMin = -rows / 2, RowMax = rows - rows / 2, ColumnMax = _meshDivision }.ToMesh();
        _screenRenderer.ShowMaterial(material = new(_shader));
        material.Set("_Division", (float)_meshDivision);
    }

    protected override void OnLateUpdate()
    {
        ShowGrid(material, _gridTexture, new(_gridSize, 0, 0));
        material.Set(ColorLimit, _colorLimit);
        Show(material, 1, GetPicture(), in Tiled);
        for (int i = 0; i < _fadeColorSettings.Count; i++) _fadeColorSettings[i].Show(material, i);
    }
}
