namespace Tavit;

/// <summary>Bound to a lamp of the scene.</summary>
public sealed class LightControlTrack : Track<SceneLight>;

public sealed class LightControlAsset : TellingClip<SceneLight>
{
    [Authored] public Color color = Color.White;
    [Authored] public float intensity = 1;

    protected override void Tell(SceneLight target, in TimelineFrame frame) => (target.Color, target.Intensity) = (color, intensity);
}

/// <summary>Bound to the colour of all figures' edges of light.</summary>
public sealed class RimLightControlTrack : Track<ColorMultiplyParameter>;

public sealed class RimLightControlAsset : TellingClip<ColorMultiplyParameter>
{
    [Authored] public Color color = Color.White;
    [Authored] public float intensity = 1;

    protected override void Tell(ColorMultiplyParameter target, in TimelineFrame frame) => (target.color, target.intensity) = (color, intensity);
}

public sealed class MaterialFloatPropertyTrack : Track<MaterialFloatPropertyController>;

public sealed class MaterialFloatPropertyAsset : TellingClip<MaterialFloatPropertyController>
{
    [Authored] public float value;

    protected override void Tell(MaterialFloatPropertyController target, in TimelineFrame frame) => target.propertyValue = value;
}

/// <summary>Gives one number to all materials below its object that know it.</summary>
[Runs(Late = LateOrder.MaterialLighting)]
public sealed class MaterialFloatPropertyController : Component
{
    [Authored] string propertyName = "";
    [Authored] public float propertyValue;
    List<RendererWithMaterialIndex> renderers = [];
    PropertyId propertyId;

    public string PropertyName => propertyName;

    /// <summary>Looks again which materials know it.</summary>
    public void SetPropertyName(string newPropertyName)
    {
        (propertyName, propertyId) = (newPropertyName, newPropertyName);
        renderers = RendererWithMaterialIndex.FindWhere(Object.FindAll<Renderer>(inactive: true), material => material.Shader.Declares(propertyId));
    }

    protected override void OnStarted() => SetPropertyName(propertyName);

    protected override void OnLateUpdate()
    {
        foreach (var slot in renderers) slot.Values?.Set(propertyId, propertyValue);
    }
}
