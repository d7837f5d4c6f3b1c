namespace Tavit;

/// <summary>Something whose colour and brightness can be read and written.</summary>
public interface IColorSource
{
    Color GetColor();

    float GetIntensity();

    void SetColor(Color newColor);

    void SetIntensity(float newIntensity);
}

/// <summary>Tells all shaders a colour times a brightness.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class ColorMultiplyParameter : Component, IColorSource
{
    [Authored] public float intensity = 1;
    [Authored] public Color color = Color.White;
    [Authored] string colorProperty = "_LightColor";
    PropertyId colorPropertyId;

    public Color GetColor() => color;

    public float GetIntensity() => intensity;

    public void SetColor(Color newColor) => color = newColor;

    public void SetIntensity(float newIntensity) => intensity = newIntensity;

    public void ResetColorToDefault() => color = Color.White;

    protected override void OnStarted() => colorPropertyId = colorProperty;

    /// <summary>Brightness counts in light, not as seen on screen.</summary>
    protected override void OnLateUpdate() => Shader.Globals.Set(colorPropertyId, color.ToLinear().Vector * intensity);
}
