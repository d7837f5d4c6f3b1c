namespace DALU2.Live;

/// <summary>Bound to a <see cref="LiveBloomEffect"/>.</summary>
public sealed class PostProcessTimelineTrack : Track<LiveBloomEffect>
{
    protected override void Release(LiveBloomEffect target) => StageLooks.GiveBack();
}

public sealed class PostProcessTimelineClip : TellingClip<LiveBloomEffect>
{
    [Authored] public BloomSetting Setting = new();

    protected override void Tell(LiveBloomEffect target, in TimelineFrame frame) => target.SetBloomSetting(Setting);
}

/// <summary>Bound to a <see cref="LiveDofEffect"/>.</summary>
public sealed class DofEffectTimelineTrack : Track<LiveDofEffect>;

public sealed class DofEffectTimelineClip : TellingClip<LiveDofEffect>
{
    [Authored] public DofSetting Setting = new();

    protected override void Tell(LiveDofEffect target, in TimelineFrame frame) => target.SetDofSetting(Setting);
}

/// <summary>Bound to a <see cref="LiveColorGradingEffect"/>.</summary>
public sealed class ColorGradingEffectTimelineTrack : Track<LiveColorGradingEffect>;

public sealed class ColorGradingEffectTimelineClip : TellingClip<LiveColorGradingEffect>
{
    [Authored] public ColorGradingSetting Setting = new();

    protected override void Tell(LiveColorGradingEffect target, in TimelineFrame frame) => target.SetSetting(Setting);
}

public sealed class LiveReflectionEffectTimelineTrack() : Track<LiveReflectionEffect>("Reflection Effect");

public sealed class LiveReflectionEffectTimelineClip : TellingClip<LiveReflectionEffect>
{
    [Authored] public bool IsEnabled = true, EnableObliqueClipping, EnableBlur;
    [Authored] public bool OverrideCullingMask, OverrideNearClipPlane, OverrideObliqueClipMarginPixels, OverrideFloorPositionOffset,
        OverrideForceDisableCharacterReflection;
    [Authored] public uint CullingMask;
    [Authored] public float NearClipPlane = .001f, ObliqueClipMarginPixels, BlurSize = .5f, BlurSizeByViewAngle = 1, MaxBlurSize = 4;
    [Authored] public Vector3 FloorPositionOffset;
    [Authored] public bool ForceDisableCharacterReflection;

    protected override void Tell(LiveReflectionEffect target, in TimelineFrame frame)
    {
        (target.IsEnabled, target.EnableObliqueClipping, target.EnableBlur) = (IsEnabled, EnableObliqueClipping, EnableBlur);
        if (OverrideCullingMask) target.CullingMask = CullingMask;
        if (EnableObliqueClipping && OverrideObliqueClipMarginPixels) target.ObliqueClipMarginPixels = ObliqueClipMarginPixels;
        if (!EnableObliqueClipping && OverrideNearClipPlane) target.NearClipPlane = NearClipPlane;
        if (OverrideFloorPositionOffset) target.FloorPositionOffset = FloorPositionOffset;
        if (OverrideForceDisableCharacterReflection) target.ForceDisableCharacterReflection = ForceDisableCharacterReflection;
        if (EnableBlur) (target.BlurSize, target.BlurSizeByViewAngle, target.MaxBlurSize) = (BlurSize, BlurSizeByViewAngle, MaxBlurSize);
    }
}

/// <summary>Switches what plays on the floor.</summary>
public sealed class LiveGlobalEffectSettingTimelineTrack() : Track("Global Effect Setting")
{
    protected override void Release(object? target) => StageLooks.GiveBack();
}

public sealed class LiveGlobalEffectSettingTimelineClip : TellingClip
{
    [Authored] public bool EnableFloorEffect = true, EnableReflectionEffect = true, EnableCharacterReflectionEffect = true;
    /// <summary>The lowest qualities below may have it, whatever the quality itself says.</summary>
    [Authored] public bool OverwriteReflectionCondition, OverwriteCharacterReflectionCondition;
    [Authored] public QualityType ReflectionConditionQualityType = QualityType.Rich, CharacterReflectionConditionQualityType = QualityType.LowMovie;

    protected override void Tell(in TimelineFrame frame)
    {
        var switches = LiveShaderSettingManager.Instance;
        switches.SetGlobalFloorEffect(EnableFloorEffect);
        switches.SetGlobalFloorReflection(EnableReflectionEffect, OverwriteReflectionCondition ? ReflectionConditionQualityType : null);
        switches.SetGlobalFloorCharacterReflection(EnableCharacterReflectionEffect,
            OverwriteCharacterReflectionCondition ? CharacterReflectionConditionQualityType : null);
    }
}

/// <summary>Gives all shaders light maps and what goes with them.</summary>
public sealed class LiveGlobalShaderSettingTimelineTrack() : Track("Global Shader Setting")
{
    protected override void Release(object? target) => new LiveGlobalShaderSettingTimelineClip().Publish();
}

public sealed class LiveGlobalShaderSettingTimelineClip : TellingClip
{
    [Authored] public Texture? LightMap, SubLightMap;
    [Authored] public Vector3 SpecularLightPosition;
    [Authored] public float ReflectionRateMultiplier = 1, InfoMapReflectionMaskRate = 1, InfoMapLightMapColorMaskRate = 1;

    protected override void Tell(in TimelineFrame frame) => Publish();

    internal void Publish()
    {
        if (!LiveShaderSettingManager.HasInstance) return;
        var values = LiveShaderSettingManager.Instance;
        (values.LightMap, values.SubLightMap, values.SpecularLightPosition) = (LightMap, SubLightMap, SpecularLightPosition);
        (values.ReflectionRateMultiplier, values.InfoMapReflectionMaskRate) = (ReflectionRateMultiplier, InfoMapReflectionMaskRate);
        values.InfoMapLightMapColorMaskRate = InfoMapLightMapColorMaskRate;
    }
}
