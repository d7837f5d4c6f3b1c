namespace Tavit;

/// <summary>The whole light on a figure, which no lamp of the stage reaches. A new one is plain and white.</summary>
public record struct FigureLight
{
    public FigureLight() { }

    public static readonly FigureLight Usual = new();

    /// <summary>Where the lights shine, in the world.</summary>
    [Authored] public Vector3 KeyLightForward = Vector3.UnitZ, RimLightForward = Vector3.UnitZ;

    [Authored] public Color KeyLightColor = Color.White;
    /// <summary>How colourful the key light is on clothes, and on hair; skin always takes it as it is.</summary>
    [Authored] public float KeyLightBodySaturationFactor = 1, KeyLightHairSaturationFactor = 1;
    /// <summary>How far the feet are darker than the head.</summary>
    [Authored] public float HeightGradationFactor = 1;
    [Authored] public Color ShadowColor = Color.White, AdditiveColor = Color.Black;
    /// <summary>From which height on the added colour comes (x), and how far up or down until all of it is there (y).</summary>
    [Authored] public Vector4 AdditiveColorThreshold;

    [Authored] public Color RimLightColor = Color.White;
    [Authored] public float RimLightOverflow, BackRimLight;

    /// <summary>The lights in the eyes.</summary>
    [Authored] public Color HighlightColor = Color.White;
    [Authored] public float HighlightGlow = 1, HighlightVisibility = 1;
    [Authored] public float EyeGlow;
    /// <summary>Painted over the irises, as thickly as the alpha says.</summary>
    [Authored] public Color LeftEyeChangeColor = Color.Clear, RightEyeChangeColor = Color.Clear;

    public readonly Color KeyLightCostumeColor => ApplySaturationFactor(KeyLightColor, KeyLightBodySaturationFactor);
    public readonly Color KeyLightHairColor => ApplySaturationFactor(KeyLightColor, KeyLightHairSaturationFactor);

    /// <summary>On the way to another light, each group of values as far as its share says.</summary>
    public readonly FigureLight Towards(in FigureLight other, in FigureLightShares shares) => this with
    {
        KeyLightForward = TurnTo(KeyLightForward, other.KeyLightForward, shares.KeyRotation),
        KeyLightColor = BlendColor(KeyLightColor, other.KeyLightColor, shares.KeyColor),
        KeyLightBodySaturationFactor = float.Lerp(KeyLightBodySaturationFactor, other.KeyLightBodySaturationFactor, shares.KeySaturation),
        KeyLightHairSaturationFactor = float.Lerp(KeyLightHairSaturationFactor, other.KeyLightHairSaturationFactor, shares.KeySaturation),
        HeightGradationFactor = float.Lerp(HeightGradationFactor, other.HeightGradationFactor, shares.KeyOthers),
        ShadowColor = BlendColor(ShadowColor, other.ShadowColor, shares.KeyOthers),
        AdditiveColor = BlendColor(AdditiveColor, other.AdditiveColor, shares.KeyOthers),
        AdditiveColorThreshold = Vector4.Lerp(AdditiveColorThreshold, other.AdditiveColorThreshold, shares.KeyOthers),
        RimLightForward = TurnTo(RimLightForward, other.RimLightForward, shares.RimRotation),
        RimLightColor = BlendColor(RimLightColor, other.RimLightColor, shares.RimColor),
        RimLightOverflow = float.Lerp(RimLightOverflow, other.RimLightOverflow, shares.RimOthers),
        BackRimLight = float.Lerp(BackRimLight, other.BackRimLight, shares.RimOthers),
        HighlightColor = BlendColor(HighlightColor, other.HighlightColor, shares.Highlight),
        HighlightVisibility = float.Lerp(HighlightVisibility, other.HighlightVisibility, Share(other.HighlightColor.A * shares.Highlight)),
        HighlightGlow = float.Lerp(HighlightGlow, other.HighlightGlow, shares.Highlight),
        EyeGlow = float.Lerp(EyeGlow, other.EyeGlow, shares.EyeGlow),
        LeftEyeChangeColor = BlendColor(LeftEyeChangeColor, other.LeftEyeChangeColor, shares.EyeColor),
        RightEyeChangeColor = BlendColor(RightEyeChangeColor, other.RightEyeChangeColor, shares.EyeColor),
    };

    /// <summary>Moves a colour away from, or towards, the grey of its brightest part, which stays as bright as it is.</summary>
    public static Color ApplySaturationFactor(Color color, float factor)
    {
        float value = MathF.Max(color.R, MathF.Max(color.G, color.B));
        return new(value + (color.R - value) * factor, value + (color.G - value) * factor, value + (color.B - value) * factor);
    }

    /// <summary>Lays a colour over another: its alpha says how thickly.</summary>
    public static Color BlendColor(Color ground, Color layer, float weight) => Color.Lerp(ground, layer with { A = 1 }, Share(layer.A * weight));

    static Vector3 TurnTo(Vector3 forward, Vector3 other, float share) =>
        share == 0 ? forward : Vector3.Transform(forward, Quaternion.Slerp(Quaternion.Identity, Turn.Between(forward, other), share));

    static float Share(float weight) => Math.Clamp(weight, 0, 1);
}

/// <summary>How much of another light counts, from 0 to 1, for each group of values.</summary>
public readonly record struct FigureLightShares(
    float KeyColor, float KeySaturation, float KeyRotation, float KeyOthers,
    float RimColor, float RimRotation, float RimOthers,
    float Highlight, float EyeGlow, float EyeColor);
