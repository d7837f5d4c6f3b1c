using DALU2.Live.ColorV2;
using Tavit;

namespace DALU2.Live.Character;

/// <summary>
/// Lights one performer with his props, or one prop, otherwise than the stage. Each group of values has a switch, and key light, rim light
/// and eyes have a weight each. The list of <see cref="CharacterLightingView"/> says who is served.
/// </summary>
public sealed class PersonalLightingView : LightingView
{
    public enum TargetTypeEnum { Character = 0, Prop = 1 }

    [Authored] public TargetTypeEnum TargetType { get; private set; }
    /// <summary>In the present branch of the show.</summary>
    [Authored] public int CharacterIndex { get; private set; }
    /// <summary>Among all props of the branch.</summary>
    [Authored] public int PropIndex { get; private set; }
    /// <summary>They shine along their +z.</summary>
    [Authored] public Transform? KeyLight { get; private set; }
    [Authored] public Transform? RimLight { get; private set; }
    [Authored] public ColorObject? KeyLightColorObject { get; private set; }
    [Authored] public ColorObject? RimLightColorObject { get; private set; }

    /// <summary>From the stage's light, at 0, to its own.</summary>
    [Authored] public float KeyLightWeight { get; set; }
    [Authored] public bool KeyLightColorEnabled { get; set; }
    [Authored] public bool KeyLightSaturationEnabled { get; set; }
    [Authored] public bool KeyLightRotationEnabled { get; set; }
    [Authored] public bool KeyLightOtherPropertiesEnabled { get; set; }

    [Authored] public float RimLightWeight { get; set; }
    [Authored] public bool RimLightColorEnabled { get; set; }
    [Authored] public bool RimLightRotationEnabled { get; set; }
    [Authored] public bool RimLightOtherPropertiesEnabled { get; set; }

    [Authored] public float EyeColorWeight { get; set; }
    [Authored] public bool HighlightColorEnabled { get; set; }
    [Authored] public bool EyeGlowEnabled { get; set; }
    [Authored] public bool EyeChangeColorEnabled { get; set; }

    public Color GetKeyLightColor() => KeyLightColor.Times(KeyLightColorObject);
    public Color GetRimLightColor() => RimLightColor.Times(RimLightColorObject);

    /// <summary>Everything as the stage has it; weights and values stay for the next time.</summary>
    public void ResetEnabled()
    {
        KeyLightSaturationEnabled = KeyLightColorEnabled = KeyLightRotationEnabled = KeyLightOtherPropertiesEnabled = false;
        RimLightColorEnabled = RimLightRotationEnabled = RimLightOtherPropertiesEnabled = false;
        HighlightColorEnabled = EyeGlowEnabled = EyeChangeColorEnabled = false;
    }

    /// <param name="bodySaturation">The stage's.</param>
    public void ApplyCharacterLighting(CharaLighting lighting, float bodySaturation, float hairSaturation)
    {
        ApplyPropLighting(lighting, bodySaturation);
        lighting.keyLightHairColor = Saturate(lighting.keyLightSkinColor, hairSaturation, KeyLightHairSaturationFactor);
        float weight = Share(EyeColorWeight);
        if (EyeGlowEnabled) lighting.eyeGlow = float.Lerp(lighting.eyeGlow, GetEyeGlow(), weight);
        if (HighlightColorEnabled)
        {
            lighting.highlightGlow = float.Lerp(lighting.highlightGlow, GetHighlightGlow(), weight);
            var highlight = GetHighlightColor();
            lighting.highlightColor = Color.Lerp(lighting.highlightColor, highlight with { A = HighlightVisibility }, Share(highlight.A * weight));
        }
        if (!EyeChangeColorEnabled) return;
        lighting.leftEyeChangeColor = BlendColor(lighting.leftEyeChangeColor, GetLeftEyeChangeColor(), weight);
        lighting.rightEyeChangeColor = BlendColor(lighting.rightEyeChangeColor, GetRightEyeChangeColor(), weight);
    }

    public void ApplyPropLighting(ToonLighting lighting, float bodySaturation)
    {
        float key = Share(KeyLightWeight), rim = Share(RimLightWeight);
        if (KeyLightColorEnabled) lighting.keyLightSkinColor = BlendColor(lighting.keyLightSkinColor, GetKeyLightColor(), key);
        lighting.keyLightCostumeColor = Saturate(lighting.keyLightSkinColor, bodySaturation, KeyLightBodySaturationFactor);
        if (KeyLightRotationEnabled) lighting.keyLightForward = TurnTo(KeyLight, lighting.keyLightForward, key);
        if (KeyLightOtherPropertiesEnabled)
        {
            lighting.heightGradation = float.Lerp(lighting.heightGradation, HeightGradationFactor, key);
            lighting.additiveColor = BlendColor(lighting.additiveColor, GetAdditiveColor(), key);
            lighting.heightThreshold = Vector4.Lerp(lighting.heightThreshold, AdditiveColorThreshold, key);
            lighting.shadowColor = BlendColor(lighting.shadowColor, GetShadowColor(), key);
        }
        if (RimLightRotationEnabled) lighting.rimLightForward = TurnTo(RimLight, lighting.rimLightForward, rim);
        if (RimLightColorEnabled) lighting.rimLightColor = BlendColor(lighting.rimLightColor, GetRimLightColor(), rim);
        if (!RimLightOtherPropertiesEnabled) return;
        lighting.rimLightOverflow = float.Lerp(lighting.rimLightOverflow, RimLightOverflow, rim);
        lighting.backRimLight = float.Lerp(lighting.backRimLight, BackRimLight, rim);
    }

    /// <summary>Lays a colour over another: its alpha says how thickly.</summary>
    public static Color BlendColor(Color ground, Color layer, float weight) => Color.Lerp(ground, layer with { A = 1 }, Share(layer.A * weight));

    Color Saturate(Color skin, float stage, float own) =>
        CharacterLightingView.ApplySaturationFactor(skin, KeyLightSaturationEnabled ? float.Lerp(stage, own, Share(KeyLightWeight)) : stage);

    static Vector3 TurnTo(Transform? light, Vector3 forward, float share) => light.Alive() == null ? forward
        : Vector3.Transform(forward, Quaternion.Slerp(Quaternion.Identity, Turn.Between(forward, light!.Forward), share));

    static float Share(float weight) => Math.Clamp(weight, 0, 1);
}
