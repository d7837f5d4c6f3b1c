namespace DALU2.Live.ColorV2;

/// <summary>A colour that timelines can change part by part. Everything that glows on the stage reads one.</summary>
public sealed class ColorObject : ColorObjectTarget
{
    public const int MaxArraySize = 32;

    /// <summary>Multiplied into every answer.</summary>
    [Authored] ColorBehaviour? _multiplyColor;
    [Authored] Color _gammaColor = Color.White;
    [Authored] float _alpha = 1;
    [Authored] float _lightness = 1;
    [Authored] float _lightnessMultiplier = 1;
    [Authored] Color[] _gammaColorArray = new Color[MaxArraySize];

    /// <summary>The gradation: how many colours count, and how they lie on the thing that shows them.</summary>
    [Authored] public int ColorArrayCount { get; set; }
    [Authored] public float ColorArrayRate { get; set; }
    [Authored] public float ColorArrayUVScale { get; set; }
    [Authored] public bool ColorArrayIsLoop { get; set; }
    [Authored] public bool ColorArrayIsBlend { get; set; }

    protected override void OnCreated() => Array.Resize(ref _gammaColorArray, MaxArraySize);

    /// <summary>How much brighter than the plain colour it is.</summary>
    public float GetGammaColorMultiplier() => _lightness * _lightnessMultiplier;

    public float GetLinearColorMultiplier() => Color.ToLinear(GetGammaColorMultiplier());

    public override Color GetGammaColor() => Brighten(GetGammaColorWithoutMultiplier());

    public Color GetGammaColorWithoutMultiplier() => Filter(_gammaColor);

    public Color GetLinearColorWithoutMultiplier() => GetGammaColorWithoutMultiplier().ToLinear();

    public Color GetGammaColorArrayElement(int index) => Brighten(Filter(_gammaColorArray[index]));

    public Color GetLinearColorArrayElement(int index) => GetGammaColorArrayElement(index).ToLinear();

    /// <summary>What another colour would be in place of its own, without brightness.</summary>
    public Color Filter(Color color)
    {
        var filtered = _multiplyColor == null ? color : color.Times(_multiplyColor.GetGammaColor());
        return filtered with { A = filtered.A * _alpha };
    }

    Color Brighten(Color color)
    {
        float light = GetGammaColorMultiplier();
        return new(color.R * light, color.G * light, color.B * light, color.A);
    }

    public void SetGammaColor(Color color) => _gammaColor = color;

    public void SetLinearColor(Color color) => _gammaColor = color.ToGamma();

    public void SetGammaColorArrayElement(int index, Color color) => _gammaColorArray[index] = color;

    public void SetLinearColorArrayElement(int index, Color color) => _gammaColorArray[index] = color.ToGamma();

    public void SetAlpha(float alpha) => _alpha = alpha;

    public void SetLightness(float lightness) => _lightness = lightness;

    public void SetLightnessMultiplier(float multiplier) => _lightnessMultiplier = multiplier;

    public override void Apply(IColorObjectApplier applier) => applier.Apply(this);

    public override void ApplyWithIndex(IColorObjectApplier applier) => applier.ApplyWithIndex(this, 0, 1);
}

/// <summary>Values that have a colour object beside them, or none.</summary>
public static class ColorObjectValues
{
    public static Color Times(this Color own, ColorObject? other) => other == null ? own : own.Times(other.GetGammaColor());

    /// <summary>Adds the light; alphas are multiplied.</summary>
    public static Color Plus(this Color own, ColorObject? other)
    {
        if (other == null) return own;
        var color = other.GetGammaColor();
        return new(own.R + color.R, own.G + color.G, own.B + color.B, own.A * color.A);
    }

    /// <summary>As bright as the colour object says, in light.</summary>
    public static float Times(this float own, ColorObject? other) => other == null ? own : own * other.GetLinearColorMultiplier();
}
