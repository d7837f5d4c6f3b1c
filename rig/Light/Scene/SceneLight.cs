namespace Tavit;

public enum SceneLightType { Directional, Point, Spot }

/// <summary>A lamp of the scene for figures and whatever else asks. By itself it draws nothing.</summary>
public sealed class SceneLight : Component, IColorSource
{
    [Authored] public SceneLightType Type;
    [Authored] public Color Color = Color.White;
    [Authored] public float Intensity = 1;
    /// <summary>Metres.</summary>
    [Authored] public float Range = 10;
    /// <summary>Degrees from edge to edge.</summary>
    [Authored] public float SpotAngle = 30;
    /// <summary>Which layers it shines on.</summary>
    [Authored] public uint CullingMask = Layers.All;

    public Color GetColor() => Color;

    public float GetIntensity() => Intensity;

    public void SetColor(Color newColor) => Color = newColor;

    public void SetIntensity(float newIntensity) => Intensity = newIntensity;
}
