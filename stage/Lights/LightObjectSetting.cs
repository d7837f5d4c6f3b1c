namespace DALU2.Live.LightObject;

/// <summary>How a kind of lamp looks. A new lamp can begin with the values of a named one.</summary>
public record struct LightObjectSetting
{
    /// <summary>With the atlas, as in "EffectAtlas/Beam".</summary>
    [Authored, SpriteName] public string BeamSpriteName;
    /// <summary>Metres, like the widths at both ends.</summary>
    [Authored] public float BeamDistance, BeamTopScale, BeamBottomScale;
    /// <summary>A piece at the lamp that bends towards the viewer, and its share of the sprite.</summary>
    [Authored] public float BeamBottomBendScale, BeamBottomBendUVRate;
    [Authored] public float BeamLightnessMultiplier;
    [Authored] public bool BeamHiddenAtFrontView, BeamSoftBoundary;
    [Authored] public float BeamUVScale;
    [Authored] public float BeamMinWidthInPixels;
    [Authored, SpriteName] public string LensFlareSpriteName;
    [Authored] public float LensFlareEffectScale, LensFlareLightnessMultiplier;
    [Authored] public float SourceLightnessMultiplier;
    [Authored] public float BeamIntensity, LensFlareIntensity, SourceIntensity;
}

public sealed class LightObjectSettingAsset : DataAsset
{
    [Authored] public LightObjectSetting Setting = new() { BeamSpriteName = "", LensFlareSpriteName = "", BeamHiddenAtFrontView = true, BeamUVScale = 1 };
}

public sealed class LightObjectSettingListAsset : DataAsset
{
    [Authored] public List<LightObjectSettingAsset> SettingAssets = [];
}
