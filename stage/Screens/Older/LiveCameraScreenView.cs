/*
 * Draws what a camera sees, with a film or picture over it. SetCamera, SetLightMap and the
 * inherited Show say what is wanted, and OnLateUpdate writes it into one material: the camera in
 * slot 1, the content in slot 2, placed by Fill. OnCreated has to run first, since it makes the
 * material and gets the camera layer that the others use.
 */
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
    (LiveCameraScreenSourceType Type, CameraScreenSetting? Setting) source;

    protected override bool ShowsPictures => true;

    protected override ScreenColors Colors
    {
        get
        {
            // The light is multiplied into both colours before they become linear, where the base
            // class hands it on as a factor of its own. Alpha is put in last, so the light doesn't
            // change it.
            float light = Intensity * Brightness;
            return new(Color.Times(light).ToLinear() with { A = Alpha }, AdditiveColor.Times(light).ToLinear());
        }
    }

    [Authored] public Color TextureColor { get; set; } = Color.White;

    public override void Rest()
    {
        base.Rest();
        camera.Rest();
        // Forgetting the pair lets SetCamera accept the same type and setting again after a rest;
        // otherwise it would return early and the camera layer would stay at rest.
        source = default;
    }

    /// <param name="setting">The type says which camera is seen and the screen knows its own shape, whatever stands there.</param>
    public void SetCamera(LiveCameraScreenSourceType type, CameraScreenSetting setting)
    {
        if (source == (type, setting)) return;
        source = (type, setting);
        // Whatever is neither None nor MainCamera becomes 1, so SubCamera1 gives 1 and not its own
        // value of 10.
        int number = type switch { LiveCameraScreenSourceType.None => -1, LiveCameraScreenSourceType.MainCamera => 0, _ => 1 };
        camera.Set(setting.With(number, _aspect));
    }

    public void SetLightMap(bool isEnabled, float least, float most)
    {
        _isLightMapEnabled = isEnabled;
        // When it is switched off the rates stay stored, and OnLateUpdate sends zeros, which turn
        // the keyword off too.
        if (isEnabled) (_minLightMapBlendRate, _lightMapBlendRate) = (least, most);
    }

    protected override void OnCreated()
    {
        camera = Object.GetOrAdd<CameraScreenLayer>();
        _renderer.ShowMaterial(material = new(_shader));
    }

    protected override void OnLateUpdate()
    {
        // The density counts upwards and the shape gives the rest: 90 at 16 ÷ 9 makes 160 × 90
        // lamps.
        ShowGrid(material, _gridTexture, new(_gridDensity * _aspect, _gridDensity, 0, 0));
        ShowLightMap(material, _isLightMapEnabled ? _minLightMapBlendRate : 0, _isLightMapEnabled ? _lightMapBlendRate : 0);
        Show(material, 1, camera.HasValue ? camera.GetPicture() : null, in Plain);
        Show(material, 2, GetPicture() is { } picture ? picture with { Light = TextureColor.ToLinear(), Place = Fill() } : null, in Over);
    }

    /// <summary>What is shown fills the screen in its own shape; what is too wide or too high is cut. A film is sized and turned about the middle.</summary>
    Matrix4x4 Fill()
    {
        // The steps apply from left to right and lead from a place on the screen to one in the
        // picture, so they are inverted: dividing by a scale of 2 makes the picture look twice as
        // large.
        if (Shown is UvAnimationSetting picture)
            return LayerPlace.Move(-picture.Pivot - picture.CurrentPosition) * LayerPlace.Scale(1 / picture.Scale.X, 1 / picture.Scale.Y)
                * Matrix4x4.CreateRotationZ(-picture.CurrentRotation * MathF.PI / 180)
                * Cut((float)picture.Texture!.Width / picture.Texture.Height) * LayerPlace.Move(picture.Pivot);
        var film = (TextureMovieSetting)Shown!;
        float size = MathF.Max(film.CellScale.X, .1f);
        // Widening x by the aspect before the turn and narrowing it afterwards keeps the film from
        // being skewed on a screen that isn't square.
        return LayerPlace.Move(new(-.5f)) * LayerPlace.Scale(_aspect, 1) * Matrix4x4.CreateRotationZ(-film.CellRotation * MathF.PI / 180)
            * LayerPlace.Scale(1 / _aspect / size, 1 / size) * Cut(LiveTextureMovieUtil.CalcAspectRatio(film.TextureMovieAsset!))
            * LayerPlace.Move(film.CellOffset / film.CellScale.X + new Vector2(.5f));
    }

    Matrix4x4 Cut(float aspect)
    {
        // The shares of the content that are seen: a square picture on a 16 ÷ 9 screen keeps its
        // whole width and .5625 of its height.
        var seen = LayerPlace.Cut(_aspect, aspect);
        return LayerPlace.Scale(seen.X, seen.Y);
    }
}
