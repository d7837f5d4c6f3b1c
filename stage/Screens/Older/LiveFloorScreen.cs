namespace DALU2.Live;

/// <summary>Lamps in the floor.</summary>
public sealed class LiveFloorScreen : LiveScreenViewBase
{
    /// <summary>Metres outside its edges within which it still counts.</summary>
    const float Border = .15f;

    static readonly PropertyId OffScreenColor = "_OffScreenColor", EffectShare = "_FloorEffectBlendRate";

    [Authored] Shader _shader = null!;
    /// <summary>A square of 1 × 1 in its x and y is what the floor covers.</summary>
    [Authored] Transform? _rangeTransform;
    [Authored] Renderer _renderer = null!;
    /// <summary>What it shows while no timeline gives it anything else.</summary>
    [Authored] Texture? _texture;
    [Authored] Texture? _gridTexture;
    /// <summary>Lamps in each direction.</summary>
    [Authored] int _gridSize = 64;
    [Authored] Vector2 _gridOffset;
    /// <summary>Of lamps that don't shine.</summary>
    [Authored] Color _offScreenColor = new(.2f, .2f, .2f);
    Material material = null!;
    UvAnimationSetting? own;

    protected override bool ShowsFilms => false;

    protected override bool ShowsPictures => true;

    /// <summary>1 for places on the floor, and less just beside it.</summary>
    public float InsideRate(Vector3 position)
    {
        if (_rangeTransform == null) return 0;
        var (place, size) = (_rangeTransform.ToLocalPoint(position), _rangeTransform.LocalScale);
        return Along(place.X, size.X) * Along(place.Y, size.Y);

        static float Along(float place, float size) => 1 - Math.Clamp((MathF.Abs(place) - .5f) * size / Border, 0, 1);
    }

    protected override void OnCreated()
    {
        _renderer.ShowMaterial(material = new(_shader));
        if (_texture != null) own = new() { Texture = _texture };
    }

    protected override void OnLateUpdate()
    {
        ShowGrid(material, _gridTexture, new(_gridSize, _gridSize, _gridOffset.X, _gridOffset.Y));
        material.Set(OffScreenColor, _offScreenColor);
        material.Set(EffectShare, FloorEffectBlendRate);
        Show(material, 1, GetPicture() ?? own?.GetPicture(Color.White), in Plain);
    }
}
