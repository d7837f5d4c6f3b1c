namespace DALU2.Live.LightObject;

/// <summary>The glare of a lamp, strongest when it looks at the viewer. Its object's scale is the size of the lamp's face.</summary>
public sealed class LightObjectLensFlareView : LightPart
{
    /// <summary>Which mesh draws it.</summary>
    [Authored] int _meshId;
    [Authored] float _depthBias = .1f, _screenEdgeBias = .01f;
    /// <summary>A face that is seen so large has a flare of its plain size.</summary>
    [Authored] float _sourceScaleFactor = .03f;

    [Authored, SpriteName] public string SpriteName { get; set; } = "";
    [Authored] public float EffectScale { get; set; } = 1;
    [Authored] public float EffectAspect { get; set; } = 1;
    [Authored] public float EffectAngle { get; set; }

    public int MeshId => _meshId;

    public float DepthBias => _depthBias;

    public float ScreenEdgeBias => _screenEdgeBias;

    public float SourceScaleFactor => _sourceScaleFactor;
}

/// <summary>Draws the flares of all lamps with its number.</summary>
[Runs(Late = LateOrder.Beams)]
public sealed class LightObjectLensFlareMeshView : LensFlareMesh
{
    const int SamplingQualityNormal = 1, SamplingQualityHigh = 2;
    const float SamplingQualityThreshold = .03f, DepthBiasThresholdFrom = 5, DepthBiasThresholdRange = 20;

    [Authored] string _atlasName = "EffectAtlas";
    [Authored] int _meshId;

    /// <summary>Pulls the brightness of all flares towards this one, as if no lamp looked away.</summary>
    [Authored] public float GlobalOverrideFrontViewRate { get; set; }

    protected override string AtlasName => _atlasName;

    protected override void AddFlares(Camera camera)
    {
        var lamps = LightObjectManager.Instance;
        for (int i = 0; i < lamps.LightObjectViewCount; i++)
            if (lamps.GetLightObjectView(i) is { IsLensFlareEnabled: true, LensFlareView: { Object.IsActive: true } flare } && flare.MeshId == _meshId)
                Add(camera, flare);
    }

    void Add(Camera camera, LightObjectLensFlareView flare)
    {
        float light = flare.GetGammaColorMultiplier();
        if (light <= 0 || !LiveSpriteAtlasManager.TryFind(_atlasName, flare.SpriteName, out var sprite)) return;
        var source = flare.Transform;
        float facing = Math.Clamp(-Vector3.Dot((source.Position - camera.Transform.Position).Normal(), source.Forward), 0, 1);
        float rate = AnimatedValues.Override(facing * facing, GlobalOverrideFrontViewRate);
        if (rate <= 0 || !TryFind(source, flare.ScreenEdgeBias, isForced: false, out var place, out var size)) return;
        var half = size * flare.EffectScale / flare.SourceScaleFactor / 2;
        var color = flare.GetGammaColorWithoutMultiplier();
        light *= Color.ToGamma(rate);
        AddQuad(new(place.X, place.Y), half with { X = half.X * flare.EffectAspect }, flare.EffectAngle, sprite,
            new(color.R * light, color.G * light, color.B * light, 1));
        float bias = (1 + Math.Clamp((place.Z - DepthBiasThresholdFrom) / DepthBiasThresholdRange, 0, 1)) * flare.DepthBias;
        Finish(source, bias, flare.ScreenEdgeBias, size.Y < SamplingQualityThreshold ? SamplingQualityNormal : SamplingQualityHigh);
    }
}
