using DALU2.Live.ColorV2;
using Tavit;

namespace DALU2.Live.Character;

/// <summary>
/// The light on performers and their props, which no lamp of the stage reaches. Whoever changes the scene's mood sets the values; they
/// reach everybody in the same frame.
/// </summary>
[Runs(Late = LateOrder.StageLighting)]
public sealed class CharacterLightingView : LightingView
{
    /// <summary>They shine along their +z. What has a colour on the same object takes over theirs, for all that nobody lights by itself.</summary>
    [Authored] Transform _keyLight = null!, _rimLight = null!;
    [Authored] ColorObject? _keyLightColor, _rimLightColor;
    /// <summary>Who is lit otherwise. Later ones go on from what earlier ones left.</summary>
    [Authored] List<PersonalLightingView> _personalLightingViews = [];
    ColorSource keyLight = null!, rimLight = null!;

    public static bool HasInstance => Sole<CharacterLightingView>.Exists;

    public static CharacterLightingView Instance => Sole<CharacterLightingView>.Instance;

    public IReadOnlyList<PersonalLightingView> PersonalLightingViews => _personalLightingViews;

    public Color GetKeyLightColor() => KeyLightColor.Times(_keyLightColor);
    public Color GetRimLightColor() => RimLightColor.Times(_rimLightColor);

    /// <summary>Without a branch, everybody of the main one counts.</summary>
    public static int GetCharactersCount(TimelineBranch? branch) =>
        branch?.CharacterManager.CharactersCount ?? LiveCharacterManager.Instance.MvCharactersCount;

    public static CharacterView? GetCharacterView(TimelineBranch? branch, int index) =>
        branch == null ? LiveCharacterManager.Instance.GetCharacterView(index) : branch.CharacterManager.GetCharacterView(index);

    public static int GetAllPropsCount(TimelineBranch? branch) => branch?.PropManager.AllPropsCount ?? 0;

    public static int GetPropsCount(TimelineBranch? branch, int characterIndex) => branch?.PropManager.GetPropsCount(characterIndex) ?? 0;

    /// <summary>Nobody is lit otherwise until somebody asks for it again.</summary>
    public void ResetPersonalLighting()
    {
        foreach (var personal in _personalLightingViews) personal.ResetEnabled();
    }

    protected override void OnCreated() => Sole<CharacterLightingView>.Instance = this;

    protected override void OnStarted() => (keyLight, rimLight) = (new(_keyLight.Object), new(_rimLight.Object));

    protected override void OnLateUpdate()
    {
        Shine(keyLight, GetKeyLightColor());
        Shine(rimLight, GetRimLightColor());
        var branch = LiveTimelineManager.Instance.CurrentTimelineBranch;
        var stage = LiveStageObjectManager.Instance;
        for (int i = 0; i < GetCharactersCount(branch); i++)
            if (GetCharacterView(branch, i) is { } view) ApplyCharacterLighting(view.CharaLighting, stage.GetFloorHeight(i));
        for (int i = 0; i < GetAllPropsCount(branch); i++)
            if (branch!.PropManager.GetPropViewFromAll(i) is { } prop) ApplyPropLighting(prop.PropLighting, stage.GetFloorHeight(prop.Model.CharacterIndex));
        foreach (var personal in _personalLightingViews)
            if (personal.IsAlive) Apply(personal, branch);
    }

    static void Shine(ColorSource light, Color color)
    {
        light.SetColor(color);
        light.SetIntensity(1);
    }

    void Apply(PersonalLightingView personal, TimelineBranch? branch)
    {
        if (personal.TargetType == PersonalLightingView.TargetTypeEnum.Prop)
        {
            Apply(personal, branch?.PropManager.GetPropViewFromAll(personal.PropIndex));
            return;
        }
        int index = personal.CharacterIndex;
        if (index < 0 || index >= GetCharactersCount(branch) || GetCharacterView(branch, index) is not { } view) return;
        personal.ApplyCharacterLighting(view.CharaLighting, KeyLightBodySaturationFactor, KeyLightHairSaturationFactor);
        for (int i = 0; i < GetPropsCount(branch, index); i++) Apply(personal, branch!.PropManager.GetPropView(index, i));
    }

    void Apply(PersonalLightingView personal, PropView? prop)
    {
        if (prop != null) personal.ApplyPropLighting(prop.PropLighting, KeyLightBodySaturationFactor);
    }

    public void ApplyCharacterLighting(CharaLighting lighting, float floorHeight)
    {
        ApplyPropLighting(lighting, floorHeight);
        lighting.keyLightHairColor = ApplySaturationFactor(GetKeyLightColor(), KeyLightHairSaturationFactor);
        (lighting.eyeGlow, lighting.highlightGlow) = (GetEyeGlow(), GetHighlightGlow());
        lighting.highlightColor = GetHighlightColor() with { A = HighlightVisibility };
        (lighting.leftEyeChangeColor, lighting.rightEyeChangeColor) = (GetLeftEyeChangeColor(), GetRightEyeChangeColor());
    }

    public void ApplyPropLighting(ToonLighting lighting, float floorHeight)
    {
        lighting.keyLightForward = _keyLight.Forward;
        lighting.keyLightSkinColor = GetKeyLightColor();
        lighting.keyLightCostumeColor = ApplySaturationFactor(lighting.keyLightSkinColor, KeyLightBodySaturationFactor);
        lighting.heightGradationBaseHeight = floorHeight;
        lighting.heightGradation = HeightGradationFactor;
        (lighting.additiveColor, lighting.heightThreshold) = (GetAdditiveColor(), AdditiveColorThreshold);
        lighting.shadowColor = GetShadowColor();
        (lighting.rimLightForward, lighting.rimLightColor) = (_rimLight.Forward, GetRimLightColor());
        (lighting.rimLightOverflow, lighting.backRimLight) = (RimLightOverflow, BackRimLight);
    }

    /// <summary>Moves a colour away from, or towards, the grey of its brightest part, which stays as bright as it is.</summary>
    public static Color ApplySaturationFactor(Color color, float factor)
    {
        float value = MathF.Max(color.R, MathF.Max(color.G, color.B));
        return new(value + (color.R - value) * factor, value + (color.G - value) * factor, value + (color.B - value) * factor);
    }
}
