/*
 * Surrounds the stage with a dome whose cells repeat one film. OnCreated makes the material and
 * then the mesh; OnLateUpdate writes lamps, colour limit, film and fades into that material. A new
 * shape or division is seen only after UpdateMesh.
 */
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
    /// <summary>Lamps across and up two cells.</summary>
    [Authored] Vector2 _gridSize;
    [Authored] float _colorLimit = 2;
    [Authored] List<FadeColorSetting> _fadeColorSettings = [];
    Material material = null!;

    public void SetFadeColorSetting(int index, FadeColorSetting setting) => setting.PutInto(_fadeColorSettings, index);

    /// <summary>For when its shape has changed.</summary>
    public void UpdateMesh()
    {
        // Mercator keeps cells square at every latitude. With a cutoff of .2 the dome ends at 72°,
        // about 1.84 high, and 24 divisions give 14 rows for both halves together. The cutoff has
        // to stay above 0, as the height grows without bound towards a pole.
        int rows = (int)MathF.Round(DomeShape.LatitudeToMercatorY((1 - _polarCutoff) * MathF.PI / 2) * _meshDivision / MathF.PI);
        // An odd number of rows can't be halved, so 15 run from -8 to 7 and are lifted by half a
        // row; 14 run from -7 to 7 without a lift.
        var shape = new DomeShape
        {
            MeshType = _meshType, MeshDivision = _meshDivision, ColumnMax = _meshDivision, RowMin = -(rows + 1) / 2, RowMax = rows / 2, Lift = rows % 2 / 2f,
        };
        _screenRenderer.Mesh = shape.ToMesh();
        material.Set("_Division", (float)_meshDivision);
    }

    protected override void OnCreated()
    {
        // UpdateMesh writes the division into the material, so that has to exist first.
        _screenRenderer.ShowMaterial(material = new(_shader));
        UpdateMesh();
    }

    protected override void OnLateUpdate()
    {
        ShowGrid(material, _gridTexture, new(_gridSize, 0, 0));
        material.Set(ColorLimit, _colorLimit);
        Show(material, 1, GetPicture(), in Tiled);
        FadeColorSetting.Show(_fadeColorSettings, material);
    }
}
