using Engine;
using Tavit;

namespace DALU2.Live.Character;

/// <summary>
/// The light on performers and their props, which no lamp of the stage reaches. Whoever changes the scene's mood sets the values; they
/// reach everybody in the same frame.
/// </summary>
[Runs(Late = LateOrder.StageLighting)]
public sealed class CharacterLightingView : StageSingleton<CharacterLightingView>
{
    /// <summary>They shine along their +z.</summary>
    [Authored] Transform _keyLight = null!;
    [Authored] Transform _rimLight = null!;
    /// <summary>Gives the rim light to everything that nobody lights by itself.</summary>
    [Authored] ColorMultiplyParameter? _rimLightColor;
    /// <summary>Who is lit otherwise. Later ones go on from what earlier ones left.</summary>
    [Authored] List<PersonalLightingView> _personalLightingViews = [];

    [Authored] public Color KeyLightColor { get; set; } = Color.White;
    /// <summary>How colourful the key light is on clothes, and on hair; skin always takes it as it is.</summary>
    [Authored] public float KeyLightBodySaturationFactor { get; set; } = 1;
    [Authored] public float KeyLightHairSaturationFactor { get; set; } = 1;
    /// <summary>How far the feet are darker than the head.</summary>
    [Authored] public float HeightGradationFactor { get; set; } = 1;
    [Authored] public Color ShadowColor { get; set; } = Color.White;
    [Authored] public Color AdditiveColor { get; set; } = Color.Black;
    /// <summary>Heights between which the added colour fades out.</summary>
    [Authored] public Vector4 AdditiveColorThreshold { get; set; }

    [Authored] public Color RimLightColor { get; set; } = Color.White;
    [Authored] public float RimLightOverflow { get; set; }
    [Authored] public float BackRimLight { get; set; }

    [Authored] public Color HighlightColor { get; set; } = Color.White;
    [Authored] public float HighlightGlow { get; set; } = 1;
    [Authored] public float HighlightVisibility { get; set; } = 1;
    [Authored] public float EyeGlow { get; set; }
    /// <summary>Painted over the irises, as thickly as its alpha says.</summary>
    [Authored] public Color LeftEyeChangeColor { get; set; } = Color.Clear;
    [Authored] public Color RightEyeChangeColor { get; set; } = Color.Clear;

    /// <summary>Nobody is lit otherwise until somebody asks for it again.</summary>
    public void ResetPersonalLighting()
    {
        foreach (var personal in _personalLightingViews) personal.ResetEnabled();
    }

    protected override void OnLateUpdate()
    {
        _rimLightColor?.SetColor(RimLightColor);
        if (!LiveApplication.Initialized || LiveTimelineManager.Instance.CurrentTimelineBranch is not { } branch) return;
        for (int i = 0; i < branch.CharacterManager.CharactersCount; i++)
            if (branch.CharacterManager.GetCharacterView(i) is { } view) Light(view.CharaLighting, i);
        for (int i = 0; i < branch.PropManager.AllPropsCount; i++)
            if (branch.PropManager.GetPropViewFromAll(i) is { } prop) LightAnything(prop.PropLighting, prop.Model.CharacterIndex);
        foreach (var personal in _personalLightingViews)
            if (personal.IsAlive) Light(personal, branch);
    }

    void Light(PersonalLightingView personal, TimelineBranch branch)
    {
        bool isPerformer = personal.TargetType == PersonalLightingView.TargetTypeEnum.Character;
        if (isPerformer && branch.CharacterManager.GetCharacterView(personal.CharacterIndex) is { } view)
            personal.ApplyCharacterLighting(view.CharaLighting, KeyLightBodySaturationFactor, KeyLightHairSaturationFactor);
        for (int i = 0; i < branch.PropManager.AllPropsCount; i++)
            if (branch.PropManager.GetPropViewFromAll(i) is { } prop
                && (isPerformer ? prop.Model.CharacterIndex == personal.CharacterIndex : i == personal.PropIndex))
                personal.ApplyPropLighting(prop.PropLighting, KeyLightBodySaturationFactor);
    }

    void Light(CharaLighting lighting, int index)
    {
        LightAnything(lighting, index);
        lighting.keyLightHairColor = ApplySaturationFactor(KeyLightColor, KeyLightHairSaturationFactor);
        (lighting.eyeGlow, lighting.highlightGlow) = (EyeGlow, HighlightGlow);
        lighting.highlightColor = HighlightColor with { A = HighlightVisibility };
        (lighting.leftEyeChangeColor, lighting.rightEyeChangeColor) = (LeftEyeChangeColor, RightEyeChangeColor);
    }

    void LightAnything(ToonLighting lighting, int index)
    {
        lighting.keyLightForward = _keyLight.Forward;
        lighting.keyLightSkinColor = KeyLightColor;
        lighting.keyLightCostumeColor = ApplySaturationFactor(KeyLightColor, KeyLightBodySaturationFactor);
        lighting.heightGradationBaseHeight = LiveStageObjectManager.Instance.GetFloorHeight(index);
        lighting.heightGradation = HeightGradationFactor;
        (lighting.additiveColor, lighting.heightThreshold) = (AdditiveColor, AdditiveColorThreshold);
        lighting.shadowColor = ShadowColor;
        (lighting.rimLightForward, lighting.rimLightColor) = (_rimLight.Forward, RimLightColor);
        (lighting.rimLightOverflow, lighting.backRimLight) = (RimLightOverflow, BackRimLight);
    }

    /// <summary>Moves a colour away from, or towards, the grey of its brightest part, which stays as bright as it is.</summary>
    public static Color ApplySaturationFactor(Color color, float factor)
    {
        float value = MathF.Max(color.R, MathF.Max(color.G, color.B));
        return new(value + (color.R - value) * factor, value + (color.G - value) * factor, value + (color.B - value) * factor);
    }
}
