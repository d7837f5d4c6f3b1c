namespace Tavit;

/// <summary>
/// A colour that burns what is dark and dodges what is bright. Shaders multiply with the scale, add the offset, clamp, and multiply with the
/// scale after the clamp.
/// </summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class VividColorMultiplyParameter : Component, IColorSource
{
    public const float DefaultIntensity = .25f;
    /// <summary>Keeps black and white from dividing by zero.</summary>
    const float Darkest = .1f / 255, Brightest = 1 - Darkest;

    static readonly Color DefaultColor = new(.66667f, .66667f, .66667f, 0);

    /// <summary>Alpha is how much of it counts.</summary>
    [Authored] Color color = DefaultColor;
    [Authored] float vividLightIntensity = DefaultIntensity;
    [Authored] string scaleProperty = "_LightColorScale", offsetProperty = "_LightColorOffset", postClampScaleProperty = "_LightColorPostClampScale";

    public Color GetColor() => color;

    public float GetIntensity() => vividLightIntensity;

    public void SetColor(Color newColor)
    {
        color = newColor;
        UpdateColor();
    }

    public void SetIntensity(float newIntensity) => vividLightIntensity = newIntensity;

    public void ResetColor() => color = DefaultColor;

    public static Color GetDefaultColor() => DefaultColor;

    public void ResetVividLightIntensity() => vividLightIntensity = DefaultIntensity;

    protected override void OnLateUpdate() => UpdateColor();

    public void UpdateColor()
    {
        var (scale, offset) = ComputeMultiplyVividColorScaleAndOffset(color);
        Shader.Globals.Set(scaleProperty, new Vector4(scale, 0));
        Shader.Globals.Set(offsetProperty, new Vector4(offset, 0));
        Shader.Globals.Set(postClampScaleProperty, GetPostClampScale());
    }

    public static (Vector3 Scale, Vector3 Offset) ComputeVividColorScaleAndOffset(Color blendColor)
    {
        var (r, g, b) = (Compute(blendColor.R), Compute(blendColor.G), Compute(blendColor.B));
        return (new(r.Scale, g.Scale, b.Scale), new(r.Offset, g.Offset, b.Offset));

        static (float Scale, float Offset) Compute(float value)
        {
            value = Math.Clamp(value, Darkest, Brightest);
            return value < .5f ? (1 / (2 * value), 1 - 1 / (2 * value)) : (1 / (2 - 2 * value), 0);
        }
    }

    /// <summary>The same, seen through the colour itself.</summary>
    public static (Vector3 Scale, Vector3 Offset) ComputeMultiplyVividColorScaleAndOffset(Color blendColor)
    {
        var (scale, offset) = ComputeVividColorScaleAndOffset(blendColor);
        return (scale * new Vector3(blendColor.R, blendColor.G, blendColor.B), offset);
    }

    public Vector4 GetPostClampScale()
    {
        float rest = 1 - color.A, share = color.A * (1 - vividLightIntensity);
        return new(rest + color.R * share, rest + color.G * share, rest + color.B * share, color.A * vividLightIntensity);
    }
}
