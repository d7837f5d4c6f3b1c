namespace Tavit;

/// <summary>Colour and brightness of whatever on an object has them: the first one is read, all are written. Plain white without any.</summary>
public sealed class ColorSource(SceneObject rootObject) : IColorSource
{
    readonly IColorSource[] colorSources = [.. rootObject.Components.OfType<IColorSource>()];

    public Color GetColor() => colorSources.Length == 0 ? Color.White : colorSources[0].GetColor();

    public float GetIntensity() => colorSources.Length == 0 ? 1 : colorSources[0].GetIntensity();

    public void SetColor(Color newColor)
    {
        foreach (var source in colorSources) source.SetColor(newColor);
    }

    public void SetIntensity(float newIntensity)
    {
        foreach (var source in colorSources) source.SetIntensity(newIntensity);
    }

    public static Color GetColor(SceneObject rootObject) => new ColorSource(rootObject).GetColor();

    public static float GetIntensity(SceneObject rootObject) => new ColorSource(rootObject).GetIntensity();

    public static void SetColor(SceneObject rootObject, Color newColor) => new ColorSource(rootObject).SetColor(newColor);

    public static void SetIntensity(SceneObject rootObject, float newIntensity) => new ColorSource(rootObject).SetIntensity(newIntensity);
}

/// <summary>Tells all shaders a colour as seen on screen.</summary>
public sealed class ColorParameter : Component
{
    [Authored] public float intensity = 1;
    [Authored] public Color color = Color.White;
    [Authored] string shaderParameter = "";
    PropertyId colorPropertyId;

    protected override void OnStarted() => colorPropertyId = shaderParameter;

    protected override void OnUpdate() => Shader.Globals.Set(colorPropertyId, color.Times(intensity));
}

/// <summary>Tells all shaders the colour of its object under one more name, as seen on screen.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class ColorSourceParameter : Component
{
    [Authored] string shaderParameter = "";
    ColorSource colorSource = null!;
    PropertyId shaderPropertyId;

    protected override void OnStarted() => (colorSource, shaderPropertyId) = (new(Object), shaderParameter);

    protected override void OnLateUpdate() =>
        Shader.Globals.Set(shaderPropertyId, colorSource.GetColor().Times(colorSource.GetIntensity()));
}
