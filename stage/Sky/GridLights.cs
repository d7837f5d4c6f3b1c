/*
 * Colours walls of lights cell by cell, in two ways. In the first, a manager collects the colours
 * of its cell views in an array, and the wall's view sends that array to its material: enabling
 * the wall hands the manager the grid's size and a callback, which the manager calls after each
 * gathering. In the second, GridLightView reads colour objects itself and writes them to its
 * renderer's values, together with one picture.
 */
using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>The colour of one cell in a wall of lights.</summary>
public sealed class LiveGridColorView : LiveColorView
{
    /// <summary>
    /// Column and row, counted from 0. They must lie inside the size given to Initialize, since the
    /// manager doesn't check them.
    /// </summary>
    [Authored] public int x, y;
}

/// <summary>Gathers the colours of all cells for the wall that shows them.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class LiveGridColorManager : Component
{
    [Authored] List<LiveGridColorView> _gridColorViews = [];
    Action? applyColors;
    int width;

    /// <summary>Row by row.</summary>
    public Vector4[] Colors { get; private set; } = [];

    /// <summary>All cells begin white.</summary>
    public void Initialize(int width, int height, Action applyColors)
    {
        (this.width, this.applyColors, Colors) = (width, applyColors, new Vector4[width * height]);
        // This whitens the views, not the new array, which holds zeros until the next late update
        // fills it.
        ClearAllColors();
    }

    public void ClearAllColors()
    {
        foreach (var view in _gridColorViews) (view.Color, view.Brightness) = (Color.White, 1);
    }

    protected override void OnLateUpdate()
    {
        // Colors is empty until a wall calls Initialize, so there is nothing to fill yet.
        if (Colors.Length == 0) return;
        // In a grid 17 wide, the cell x = 3, y = 2 goes to 3 + 17 * 2 = 37. An x of 17 would land
        // in the next row, and an index past the end throws. Cells without a view stay zero.
        foreach (var view in _gridColorViews) Colors[view.x + width * view.y] = view.ShownColor.Vector;
        applyColors?.Invoke();
    }
}

/// <summary>A wall of lights, each with a colour of its own.</summary>
[Runs(Late = LateOrder.Screens)]
public class LiveGridLightView : Component
{
    static readonly PropertyId ColorId = "_Color", MainTex = "_MainTex", EmissionMap = "_EmissionMap", ColorsId = "_Colors", GridSize = "_GridSize";

    [Authored] Shader _shader = Shader.Find("Stage/GridLight");
    [Authored] MeshRenderer _meshRenderer = null!;
    [Authored] LiveColorView? _colorView;
    [Authored] LiveGridColorManager gridColorManager = null!;
    [Authored] Texture? _texture, _emissionMap;
    [Authored] Vector2 _gridSize = Vector2.One;
    Material material = null!;

    /// <summary>
    /// The casts drop fractions: 4.9 becomes 4.
    /// </summary>
    protected virtual (int Width, int Height) Size => ((int)_gridSize.X, (int)_gridSize.Y);

    /// <summary>
    /// ApplyColors and the late update both write to this material, so it has to exist before
    /// either runs.
    /// </summary>
    protected override void OnCreated() => _meshRenderer.Materials = [material = new(_shader)];

    /// <summary>
    /// Each enabling makes a new array and turns the cells white again.
    /// </summary>
    protected override void OnEnabled() => gridColorManager.Initialize(Size.Width, Size.Height, ApplyColors);

    public void ApplyColors() => material.SetArray(ColorsId, gridColorManager.Colors);

    protected override void OnLateUpdate()
    {
        material.Set(ColorId, _colorView?.ShownColor ?? Color.White);
        material.Set(MainTex, _texture);
        material.Set(EmissionMap, _emissionMap);
        material.Set(GridSize, new Vector4(Size.Width, Size.Height, 0, 0));
    }
}

/// <summary>The one beside an outdoor stage.</summary>
public sealed class LiveOutdoorStageWallLightView : LiveGridLightView
{
    const int Width = 17, Height = 7;

    /// <summary>
    /// The authored _gridSize has no effect here; the array always has 17 * 7 = 119 cells.
    /// </summary>
    protected override (int Width, int Height) Size => (Width, Height);
}

/// <summary>Cells that take their colours from colour objects, under one film, picture or camera's view.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class GridLightView : Component
{
    static readonly PropertyId Tex = "_AnimationTex1", TexColor = "_AnimationTex1Color", TexTransform = "_AnimationTex1Transform",
        TexCell = "_AnimationTex1CellUV",
        EmissionColor = "_EmissionColor", Colors = "_EmissionGridColors", Size = "_EmissionGridSize";
    static readonly Vector4 Whole = new(0, 0, 1, 1), Dark = new(0, 0, 0, 1);

    [Authored] MeshRenderer? _meshRenderer;
    [Authored] ColorObject? _emissionColor;
    [Authored] List<ColorObject> _gridColors = [];
    [Authored] Vector2 _gridSize = Vector2.One;
    [Authored] TextureMovieLayer? _textureMovieLayer1;
    [Authored] UvAnimationLayer? _uvAnimationLayer1;
    [Authored] CameraScreenLayer? _cameraScreenLayer1;
    Vector4[] gridColors = [];

    /// <summary>
    /// The number of cells is taken at enabling. Colours added to the list later are left out until
    /// the next enabling, and a list that has become shorter would make the loop below throw.
    /// </summary>
    protected override void OnEnabled() => Array.Resize(ref gridColors, _gridColors.Count);

    protected override void OnLateUpdate()
    {
        if (_meshRenderer == null) return;
        var values = _meshRenderer.Values;
        // The first layer with a value wins, and the layers after it aren't asked for a picture.
        var picture = FirstOf(_textureMovieLayer1) ?? FirstOf(_uvAnimationLayer1) ?? FirstOf(_cameraScreenLayer1);
        values.Set(TexColor, picture?.Light.Vector ?? Vector4.One);
        // Every value has a stand-by for the case without a picture, so nothing of the last one
        // remains on the renderer.
        values.Set(Tex, picture?.Texture ?? Texture.Black);
        values.Set(TexCell, picture?.Cell ?? Whole);
        values.Set(TexTransform, picture?.Place ?? Matrix4x4.Identity);
        values.Set(EmissionColor, _emissionColor?.GetLinearColor().Vector ?? Dark);
        values.Set(Size, new Vector4(_gridSize, 0, 0));
        // Without cells no array is sent.
        if (gridColors.Length == 0) return;
        // An empty entry in the list makes a dark cell instead of shifting the ones after it.
        for (int i = 0; i < gridColors.Length; i++) gridColors[i] = _gridColors[i]?.GetLinearColor().Vector ?? Dark;
        values.SetArray(Colors, gridColors);
    }

    static LayerPicture? FirstOf(IScreenLayer? layer) => layer is { HasValue: true } ? layer.GetPicture() : null;
}
