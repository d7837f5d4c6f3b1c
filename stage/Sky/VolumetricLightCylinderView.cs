using DALU2.Live.ColorV2;

namespace DALU2.Live;

/// <summary>Shows a light in fog on a standing cylinder.</summary>
[Runs(Late = LateOrder.Screens)]
public sealed class VolumetricLightCylinderView : TimelineTarget
{
    public sealed record Parameter
    {
        [Authored] public Texture? MainTex;
        [Authored] public float TextureEffect, Density, AmbientEffect, Softness;
        [Authored] public bool FadeDepth;
        [Authored] public float DepthThreshold, DepthRange;
    }

    static readonly PropertyId MainTex = "_MainTex", TextureEffect = "_TextureEffect", LightColor = "_LightColor", LightPosition = "_LightPosition",
        FogColor = "_FogColor", Density = "_Density", AmbientEffect = "_AmbientEffect", Scale = "_Scale", Softness = "_Softness",
        DepthThreshold = "_DepthThreshold", DepthRange = "_DepthRange";

    [Authored] InstancedMaterialRendererGroup _rendererGroup = null!;
    [Authored] ColorObject? _lightColor, _fogColor;
    [Authored] Transform? _lightTransform;
    [Authored] Parameter _parameter = new();

    public void SetParameter(Parameter parameter) => _parameter = parameter;

    protected override void OnLateUpdate()
    {
        var (group, now) = (_rendererGroup, _parameter);
        group.SetTexture(MainTex, now.MainTex);
        group.SetFloat(TextureEffect, now.TextureEffect);
        group.SetFloat(Density, now.Density);
        group.SetFloat(AmbientEffect, now.AmbientEffect);
        group.SetFloat(Softness, now.Softness);
        group.SetFloat(Scale, Transform.LocalScale.X);
        if (_lightColor != null) group.SetVector(LightColor, _lightColor.GetLinearColor().Vector);
        if (_fogColor != null) group.SetVector(FogColor, _fogColor.GetLinearColor().Vector);
        if (_lightTransform != null) group.SetVector(LightPosition, new(_lightTransform.LocalPosition, 0));
        if (!now.FadeDepth)
        {
            group.DisableKeyword("_FADE_DEPTH");
            return;
        }
        group.EnableKeyword("_FADE_DEPTH");
        group.SetFloat(DepthThreshold, now.DepthThreshold);
        group.SetFloat(DepthRange, now.DepthRange);
    }
}

public sealed class VolumetricLightTimelineTrack() : Track<VolumetricLightCylinderView>("Volumetric Light");

public sealed class VolumetricLightTimelineClip : TellingClip<VolumetricLightCylinderView>
{
    [Authored] VolumetricLightCylinderView.Parameter _parameter = new();

    protected override void Tell(VolumetricLightCylinderView target, in TimelineFrame frame) => target.SetParameter(_parameter);
}
