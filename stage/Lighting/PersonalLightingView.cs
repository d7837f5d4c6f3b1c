namespace DALU2.Live.Character;

/// <summary>
/// Lights one performer with his props, or one prop, otherwise than the stage. Each group of values has a switch, and key light, rim light
/// and eyes have a weight each. The list of <see cref="CharacterLightingView"/> says which ones count.
/// </summary>
public sealed class PersonalLightingView : LightingView
{
    public enum TargetTypeEnum { Character = 0, Prop = 1 }

    [Authored] public TargetTypeEnum TargetType { get; private set; }
    /// <summary>In the present branch of the show.</summary>
    [Authored] public int CharacterIndex { get; private set; }
    /// <summary>Among all props of the branch.</summary>
    [Authored] public int PropIndex { get; private set; }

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

    /// <summary>Everything as the stage has it; weights and values stay for the next time.</summary>
    public void ResetEnabled()
    {
        KeyLightSaturationEnabled = KeyLightColorEnabled = KeyLightRotationEnabled = KeyLightOtherPropertiesEnabled = false;
        RimLightColorEnabled = RimLightRotationEnabled = RimLightOtherPropertiesEnabled = false;
        HighlightColorEnabled = EyeGlowEnabled = EyeChangeColorEnabled = false;
    }

    /// <summary>Goes on from the light that the figure or the prop has already.</summary>
    public void ApplyLighting(ToonLighting lighting) => lighting.Light = lighting.Light.Towards(GetLight(), new(
        Share(KeyLightColorEnabled, KeyLightWeight), Share(KeyLightSaturationEnabled, KeyLightWeight),
        Share(KeyLightRotationEnabled, KeyLightWeight), Share(KeyLightOtherPropertiesEnabled, KeyLightWeight),
        Share(RimLightColorEnabled, RimLightWeight), Share(RimLightRotationEnabled, RimLightWeight), Share(RimLightOtherPropertiesEnabled, RimLightWeight),
        Share(HighlightColorEnabled, EyeColorWeight), Share(EyeGlowEnabled, EyeColorWeight), Share(EyeChangeColorEnabled, EyeColorWeight)));

    static float Share(bool isEnabled, float weight) => isEnabled ? Math.Clamp(weight, 0, 1) : 0;
}
