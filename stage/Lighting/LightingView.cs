using DALU2.Live.ColorV2;

namespace DALU2.Live.Character;

/// <summary>What the light on a performer consists of, whether it is the whole stage's or one performer's own.</summary>
public abstract class LightingView : Component
{
    /// <summary>Lights that shine along their +z.</summary>
    [Authored] public Transform? KeyLight { get; private set; }
    [Authored] public Transform? RimLight { get; private set; }
    /// <summary>Colours that a show changes; each counts together with the value of its name.</summary>
    [Authored] public ColorObject? KeyLightColorObject { get; private set; }
    [Authored] public ColorObject? RimLightColorObject { get; private set; }
    [Authored] ColorObject? _additiveColor, _shadowColor, _highlightColor, _highlightGlow, _eyeGlow, _leftEyeChangeColor, _rightEyeChangeColor;

    /// <summary>What scenes and timelines choose.</summary>
    [Authored] public FigureLight Light = FigureLight.Usual;

    public Color GetKeyLightColor() => Light.KeyLightColor.Times(KeyLightColorObject);
    public Color GetRimLightColor() => Light.RimLightColor.Times(RimLightColorObject);
    public Color GetAdditiveColor() => Light.AdditiveColor.Plus(_additiveColor);
    public Color GetShadowColor() => Light.ShadowColor.Times(_shadowColor);
    public Color GetHighlightColor() => Light.HighlightColor.Times(_highlightColor);
    public float GetHighlightGlow() => Light.HighlightGlow.Times(_highlightGlow);
    public float GetEyeGlow() => Light.EyeGlow.Times(_eyeGlow);
    public Color GetLeftEyeChangeColor() => Light.LeftEyeChangeColor.Times(_leftEyeChangeColor);
    public Color GetRightEyeChangeColor() => Light.RightEyeChangeColor.Times(_rightEyeChangeColor);

    /// <summary>What is seen now: the light together with the show's colours.</summary>
    public FigureLight GetLight() => Light with
    {
        KeyLightForward = KeyLight.Alive()?.Forward ?? Light.KeyLightForward,
        KeyLightColor = GetKeyLightColor(),
        ShadowColor = GetShadowColor(),
        AdditiveColor = GetAdditiveColor(),
        RimLightForward = RimLight.Alive()?.Forward ?? Light.RimLightForward,
        RimLightColor = GetRimLightColor(),
        HighlightColor = GetHighlightColor(),
        HighlightGlow = GetHighlightGlow(),
        EyeGlow = GetEyeGlow(),
        LeftEyeChangeColor = GetLeftEyeChangeColor(),
        RightEyeChangeColor = GetRightEyeChangeColor(),
    };
}
