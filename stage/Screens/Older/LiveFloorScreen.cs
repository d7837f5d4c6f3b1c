using Engine;

namespace DALU2.Live;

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

    protected override bool ShowsFilms => false;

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
