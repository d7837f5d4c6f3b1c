using Engine;

namespace DALU2.Live;

/// <summary>
/// An older kind of screen: it shows one film or one picture, in the colours of a colour view. Not every kind shows both.
/// </summary>
[Runs(Late = LateOrder.Screens)]
public abstract class LiveScreenViewBase : LiveColorView
{
    bool hasComplained;

    [Authored] public float Alpha { get; set; } = 1;

    /// <summary>How much of the light that plays on the floor is seen on it.</summary>
    [Authored] public float FloorEffectBlendRate { get; set; } = 1;

    /// <summary>However brightly it shines, performers have shadows on it.</summary>
    [Authored] public bool ForceDisplayCharacterShadow { get; set; }

    protected virtual bool ShowsFilms => true;

    protected virtual bool ShowsPictures => false;

    protected LayerSetting? Shown { get; private set; }

    /// <summary>Takes the place of what was shown before. What this kind can't show is said once and changes nothing.</summary>
    public void Show(LayerSetting? content)
    {
        if (content is null || (content is TextureMovieSetting ? ShowsFilms : ShowsPictures)) Shown = content;
        else if (!hasComplained)
        {
            hasComplained = true;
            Log.Error($"{this} can't show a {content.GetType().Name}.");
        }
    }

    protected LayerPicture? GetPicture() => Shown is { HasContent: true } content ? content.GetPicture(Color.White) : null;

    protected static readonly SlotRules Plain = new(SlotCells.AsSet, SlotBlending.None, Premultiplied.Never),
        Tiled = new(SlotCells.Tiled, SlotBlending.None, Premultiplied.Never);

    /// <summary>One layer, or none, in the screen's colours.</summary>
    protected void Show(Material target, int number, in LayerPicture? picture, in SlotRules rules)
    {
        if (picture is { } shown) ScreenSlot.Number(number).Show(target, in shown, in rules);
        else ScreenSlot.Number(number).Clear(target, in rules);
        float light = Brightness * Intensity;
        target.Set("_Color", Color.ToLinear().Vector with { W = Alpha });
        target.Set("_AdditiveColor", AdditiveColor.ToLinear().Vector);
        target.Set("_ColorMultiplier", light);
    }
}

/// <summary>Holds only a brightness, for whatever wants to read it.</summary>
public sealed class LiveScreenColorView : Component
{
    [Authored] public Color Color { get; set; } = Color.White;
    [Authored] public Color AdditiveColor { get; set; } = Color.Black;
    [Authored] public float ColorIntensity { get; set; } = 1;
    [Authored] public float Brightness { get; set; } = 1;
    public float ColorIntensityMultiplier { get; set; } = 1;
    public float StageEffectBlendRate { get; set; } = 1;
}

/// <summary>Flat walls of lamps that share a film. It fills each of them; what is too wide or too high is cut off on the side away from the anchor.</summary>
public sealed class LiveScreenView : LiveScreenViewBase
{
    public enum AnchorType { Center = 0, Left = 1, Right = 2, Top = 3, Bottom = 4 }

    public sealed class ScreenInfo
    {
        [Authored] public Renderer Renderer = null!;
        [Authored] public AnchorType Anchor;
        /// <summary>Lamps across and down.</summary>
        [Authored] public Vector2 GridSize = new(48, 32);
        /// <summary>Width ÷ height.</summary>
        [Authored] public float AspectRatio = 1;
        internal Material? Material;
    }

    [Authored] Shader _shader = null!;
    [Authored] Texture? _gridTexture;
    [Authored] List<ScreenInfo> _screenInfos = [];

    protected override void OnLateUpdate()
    {
        foreach (var surface in _screenInfos)
        {
            if (surface.Material == null) surface.Renderer.ShowMaterial(surface.Material = new(_shader));
            Show(surface.Material, 1, GetPicture() is { } film ? film with { Place = Fit((TextureMovieSetting)Shown!, surface) } : null, in Plain);
            surface.Material.Keywords["ENABLE_GRID"] = _gridTexture != null;
            surface.Material.Set("_GridTex", _gridTexture);
            surface.Material.Set("_GridTex_ST", new Vector4(surface.GridSize, 0, 0));
        }
    }

    static Matrix4x4 Fit(TextureMovieSetting film, ScreenInfo surface)
    {
        float cell = LiveTextureMovieUtil.CalcAspectRatio(film.TextureMovieAsset!), scale = film.CellScale.X;
        float width = MathF.Min(surface.AspectRatio / cell, 1) / scale, height = MathF.Min(cell / surface.AspectRatio, 1) / scale;
        float x = surface.Anchor switch { AnchorType.Left => 0, AnchorType.Right => 1 - width, _ => (1 - width) / 2 };
        float y = surface.Anchor switch { AnchorType.Top => 1 - height, AnchorType.Bottom => 0, _ => (1 - height) / 2 };
        return LayerPlace.Scale(width, height) * LayerPlace.Move(new Vector2(x, y) + film.CellOffset / scale);
    }
}

/// <summary>Cells all round the stage.</summary>
public sealed class LiveOutsideScreenView : LiveScreenViewBase
{
    [Authored] Shader _shader = null!;
    [Authored] Renderer _screenRenderer = null!;
    [Authored] DomeType _meshType = DomeType.Sphere;
    [Authored] int _meshDivision = 24;
    /// <summary>How much of the way to the poles stays open.</summary>
    [Authored] float _polarCutoff = .2f;
    [Authored] List<FadeColorSetting> _fadeColorSettings = [];
    Material material = null!;

    public void SetFadeColorSetting(int index, FadeColorSetting setting)
    {
        while (_fadeColorSettings.Count <= index) _fadeColorSettings.Add(FadeColorSetting.None);
        _fadeColorSettings[index] = setting;
    }

    protected override void OnCreated()
    {
        int rows = (int)MathF.Round(DomeShape.LatitudeToMercatorY((1 - _polarCutoff) * MathF.PI / 2) * _meshDivision / MathF.PI);
        _screenRenderer.Mesh = new DomeShape { MeshType = _meshType, MeshDivision = _meshDivision, RowMin = -rows / 2, RowMax = rows - rows / 2, ColumnMax = _meshDivision }.ToMesh();
        _screenRenderer.ShowMaterial(material = new(_shader));
        material.Set("_Division", (float)_meshDivision);
    }

    protected override void OnLateUpdate()
    {
        Show(material, 1, GetPicture(), in Tiled);
        for (int i = 0; i < _fadeColorSettings.Count; i++) _fadeColorSettings[i].Show(material, i);
    }
}

public enum LiveCameraScreenSourceType { None = 0, MainCamera = 1, SubCamera1 = 10 }

/// <summary>What a camera sees, and a film or picture over it.</summary>
public sealed class LiveCameraScreenView : LiveScreenViewBase
{
    static readonly SlotRules Over = new(SlotCells.AsSet, SlotBlending.Keywords, Premultiplied.ForPma);

    [Authored] Shader _shader = null!;
    [Authored] Renderer _renderer = null!;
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

    protected override void OnCreated()
    {
        camera = Object.GetOrAdd<CameraScreenLayer>();
        _renderer.ShowMaterial(material = new(_shader));
    }

    protected override void OnLateUpdate()
    {
        Show(material, 1, camera.HasValue ? camera.GetPicture() : null, in Plain);
        Show(material, 2, GetPicture() is { } picture ? picture with { Light = TextureColor.ToLinear() } : null, in Over);
    }
}

/// <summary>Lamps in the floor.</summary>
public sealed class LiveFloorScreen : LiveScreenViewBase
{
    /// <summary>Metres outside its edges within which it still counts.</summary>
    const float Border = .15f;

    [Authored] Shader _shader = null!;
    /// <summary>A square of 1 × 1 in its x and y is what the floor covers.</summary>
    [Authored] Transform? _rangeTransform;
    [Authored] Renderer _renderer = null!;
    Material material = null!;

    protected override bool ShowsPictures => true;

    /// <summary>1 for places on the floor, and less just beside it.</summary>
    public float InsideRate(Vector3 position)
    {
        if (_rangeTransform == null) return 0;
        Matrix4x4.Invert(_rangeTransform.World, out var toRange);
        var (place, size) = (Vector3.Transform(position, toRange), _rangeTransform.LocalScale);
        return Along(place.X, size.X) * Along(place.Y, size.Y);

        static float Along(float place, float size) => 1 - Math.Clamp((MathF.Abs(place) - .5f) * size / Border, 0, 1);
    }

    protected override void OnCreated() => _renderer.ShowMaterial(material = new(_shader));

    protected override void OnLateUpdate() => Show(material, 1, GetPicture(), in Plain);
}

[Runs(Late = LateOrder.Screens)]
public sealed class LiveStudioStagePanelView : LiveColorView, IPanelWall
{
    [Authored] PanelWall _wall = new();

    public PanelWall Wall => _wall;

    protected override void OnLateUpdate()
    {
        var (color, light) = (Color.ToLinear(), Intensity * Brightness);
        _wall.Show(new(color.R * light, color.G * light, color.B * light));
    }
}

public sealed class LiveStudioStagePanelColorView : PanelColorView
{
    [Authored] LiveStudioStagePanelView? _panelView;

    protected override PanelWall? Wall => _panelView?.Wall;
}

public sealed class LiveStudioStagePanelScreenView : LiveScreenViewBase
{
    [Authored] LiveStudioStagePanelView _panelView = null!;

    protected override bool ShowsPictures => true;

    protected override void OnLateUpdate() => Show(_panelView.Wall.InsideMaterial, 1, GetPicture(), in Tiled);
}
