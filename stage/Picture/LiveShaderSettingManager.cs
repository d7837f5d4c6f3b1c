using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>Combinations of keywords with which a shader will be drawn.</summary>
public sealed class ShaderVariantSet : DataAsset
{
    public sealed class Variant
    {
        [Authored] public string[] Keywords = [];
    }

    [Authored] public Shader? Shader;
    /// <summary>Completes the variants; without it they name all of their keywords.</summary>
    [Authored] public ShaderMetaInfoAsset? MetaInfo;
    [Authored] public List<Variant> Variants = [];

    public IEnumerable<string[]> Combinations => Variants.Select(variant =>
        MetaInfo?.IndexArrayToSortedKeywords(MetaInfo.GetIndexArray(variant.Keywords, correctMissingKeyword: true)) ?? variant.Keywords);
}

/// <summary>Values for shaders that belong to no single thing, and the switches of the floor. Makes shaders ready before the first picture.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class LiveShaderSettingManager : StageSingleton<LiveShaderSettingManager>
{
    const string NoReflection = "_GLOBAL_DISABLE_FLOOR_REFLECTION", NoEffect = "_GLOBAL_DISABLE_FLOOR_EFFECT";

    static readonly PropertyId GlobalLightColor = "_GlobalLightColor", LightMapColor = "_LightMapColor",
        LightMapBrightness = "_LightMapBrightness", SceneTime = "_SceneTime";

    [Authored] ColorObject? _globalLightColor;
    [Authored] ColorObject? _lightMapColorObject;
    [Authored] LiveColorView? _lightMapColorView;
    [Authored] List<ShaderVariantSet> _shaderVariantSets = [];
    /// <summary>Materials like those of a performer, who may still have to be downloaded.</summary>
    [Authored] Material[] _understudy = [];

    public bool IsFloorReflectionEnabled { get; private set; }

    /// <summary>Performers may appear in the floor too.</summary>
    public bool IsFloorCharacterReflectionEnabled { get; private set; }

    public bool IsFloorEffectEnabled { get; private set; }

    public Texture? LightMap { set => SetMap("_GlobalLightMap1", "_LightMap", value); }

    public Texture? SubLightMap { set => SetMap("_GlobalLightMap2", "_SubLightMap", value); }

    /// <summary>At the world's middle there is no such lamp.</summary>
    public Vector3 SpecularLightPosition
    {
        set
        {
            Shader.Globals.Set("_SpecularLightPosition", value);
            Shader.GlobalKeywords["SPECULAR_LIGHT"] = value != default;
        }
    }

    public float ReflectionRateMultiplier { set => Shader.Globals.Set("_ReflectionRateMultiplier", value); }

    public float InfoMapReflectionMaskRate { set => Shader.Globals.Set("_InfoMapReflectionMaskRate", value); }

    public float InfoMapLightMapColorMaskRate { set => Shader.Globals.Set("_InfoMapLightMapColorMaskRate", value); }

    static LiveQualitySetting Quality => LiveApplication.Instance.QualitySetting;

    static void SetMap(PropertyId orWhite, PropertyId orNothing, Texture? map)
    {
        Shader.Globals.Set(orWhite, map ?? Texture.White);
        Shader.Globals.Set(orNothing, map);
    }

    /// <param name="scenery">Everything that will be drawn, switched off things included.</param>
    public void Initialize(SceneObject scenery)
    {
        SetGlobalFloorReflection(isEnabled: true, forceUpdate: true);
        SetGlobalFloorCharacterReflection(isEnabled: true);
        SetGlobalFloorEffect(isEnabled: true, forceUpdate: true);
        WarmUpShaderVariants(scenery);
    }

    /// <param name="from">The lowest quality that may have it; without one the quality itself decides.</param>
    public void SetGlobalFloorReflection(bool isEnabled, QualityType? from = null, bool forceUpdate = false)
    {
        bool now = isEnabled && !PictureBudget.IsSmall && Allows(from, Quality.EnableFloorReflection);
        if (now == IsFloorReflectionEnabled && !forceUpdate) return;
        IsFloorReflectionEnabled = now;
        Shader.GlobalKeywords[NoReflection] = !now;
    }

    public void SetGlobalFloorCharacterReflection(bool isEnabled, QualityType? from = null) =>
        IsFloorCharacterReflectionEnabled = isEnabled && Allows(from, Quality.EnableCharacterReflection);

    public void SetGlobalFloorEffect(bool isEnabled, bool forceUpdate = false)
    {
        if (isEnabled == IsFloorEffectEnabled && !forceUpdate) return;
        IsFloorEffectEnabled = isEnabled;
        Shader.GlobalKeywords[NoEffect] = !isEnabled;
    }

    static bool Allows(QualityType? from, bool otherwise) => from is { } lowest ? Quality.Quality >= lowest : otherwise;

    void WarmUpShaderVariants(SceneObject scenery)
    {
        if (LiveMainCameraEffect.Instance is not { OpaqueTexture: { } target } picture) return;
        WarmUp.Run(scenery, target);
        foreach (var material in _understudy) WarmUp.Run(material, picture.PerformerTexture);
        foreach (var set in _shaderVariantSets)
        {
            if (set.Shader == null) continue;
            var material = new Material(set.Shader);
            foreach (string[] keywords in set.Combinations)
            {
                material.Keywords.Replace(keywords);
                WarmUp.Run(material, target);
            }
        }
    }

    /// <summary>The colour of the light maps.</summary>
    public Color GetLinearColor() => _lightMapColorObject?.GetLinearColor() ?? _lightMapColorView?.Color ?? Color.White;

    /// <summary>How much brighter than their colour the light maps shine.</summary>
    public float GetLinearColorMultiplier() => _lightMapColorObject?.GetLinearColorMultiplier()
        ?? (_lightMapColorView == null ? 1 : _lightMapColorView.Brightness * _lightMapColorView.Intensity);

    protected override void OnLateUpdate()
    {
        if (LiveTimelineManager.HasInstance) Shader.Globals.Set(SceneTime, (float)LiveTimelineManager.Instance.SceneTime);
        if (_lightMapColorView == null) return;
        Shader.Globals.Set(GlobalLightColor, (_globalLightColor?.GetLinearColor() ?? Color.White).Vector);
        Shader.Globals.Set(LightMapColor, GetLinearColor().Vector);
        Shader.Globals.Set(LightMapBrightness, GetLinearColorMultiplier());
    }
}
