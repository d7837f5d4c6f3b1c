using DALU2.Live.ColorV2;
using MaterialType = DALU2.Live.LiveSharedMaterialManager.MaterialType;

namespace DALU2.Live.LightObject;

/// <summary>Values that lie side by side on a lamp's face and may run along it.</summary>
public sealed class LightGradation<T>
{
    public bool IsOn, IsLoop, IsBlend, IsResetLoopEnd;
    public float Rate, UVRateScale = 1;

    public List<T> Values { get; } = [];

    /// <summary>Shows the list as a clip's animation says.</summary>
    public void Show(List<T> values, LightObjectAnimation animation, float rhythmTime)
    {
        (IsOn, IsLoop, IsBlend) = (true, animation.IsLoop, animation.BlendType != LightObjectAnimationBlendType.None);
        (IsResetLoopEnd, UVRateScale) = (animation.ResetLoopEnd, animation.LineGradationUVRateScale);
        Rate = LiveLightObjectAnimationUtil.ComputeGradationRate(rhythmTime, values.Count, IsLoop, animation.LineGradationFlowColor);
        Values.Clear();
        Values.AddRange(values);
    }
}

/// <summary>A lamp's glowing face: in one colour, or with colours and brightnesses running along it.</summary>
public sealed class LightObjectSourceView : Component
{
    public const int MaxGradationColorCount = 10;

    static readonly PropertyId EmissionMap = "_EmissionMap", SourceColor = "_SourceColor", Colors = "_Colors", Lightnesses = "_Lightnesses";

    static readonly GradationProperties
        OfColors = new("_ColorCount", "_ColorRate", "_UVRateScale", "_IsLoop", "_IsBlend", "_IsResetLoopEnd"),
        OfLightnesses = new("_LightnessCount", "_LightnessRate", "_LightnessUVRateScale", "_IsLightnessLoop", "_IsLightnessBlend", "_IsLightnessResetLoopEnd");

    sealed record GradationProperties(PropertyId Count, PropertyId Rate, PropertyId Scale, PropertyId IsLoop, PropertyId IsBlend, PropertyId IsResetLoopEnd)
    {
        public void Write<T>(LightGradation<T> from, int count, ShaderValues to)
        {
            to.Set(Count, count);
            to.Set(Rate, from.Rate);
            to.Set(Scale, from.UVRateScale);
            to.Set(IsLoop, from.IsLoop ? 1f : 0);
            to.Set(IsBlend, from.IsBlend ? 1f : 0);
            to.Set(IsResetLoopEnd, from.IsResetLoopEnd ? 1f : 0);
        }
    }

    [Authored] ColorObject? _colorObject;
    [Authored] Texture? _emissionMap;
    [Authored] bool _isGradationVertical;

    readonly Vector4[] colors = new Vector4[MaxGradationColorCount];
    readonly float[] lightnesses = new float[MaxGradationColorCount];
    MeshRenderer? renderer;
    MaterialType? shown;

    public LightGradation<Color> ColorGradation { get; } = new();

    public LightGradation<float> LightnessGradation { get; } = new();

    /// <summary>Where it is dark there is nothing.</summary>
    public bool GradationUseLightnessAsAlphaCut { get; set; }

    public ColorObject? ColorObject => _colorObject;

    public Color GetLinearColor() => _colorObject?.GetLinearColor() ?? Color.Black;

    public MaterialType GetMaterialType()
    {
        if (!ColorGradation.IsOn && !LightnessGradation.IsOn) return MaterialType.LightObjectSourceOpaque;
        int kind = !LightnessGradation.IsOn ? 0 : GradationUseLightnessAsAlphaCut ? 4 : 2;
        return (_isGradationVertical ? MaterialType.LightObjectGradationSourceVertical : MaterialType.LightObjectGradationSourceHorizontal) + kind;
    }

    protected override void OnEnabled() => (renderer, shown) = (Object.Get<MeshRenderer>(), null);

    public void UpdateView()
    {
        if (renderer == null) return;
        var type = GetMaterialType();
        if (type != shown)
        {
            shown = type;
            renderer.Materials = [LiveSharedMaterialManager.Instance.Get(type)];
            if (_emissionMap != null) renderer.Values.Set(EmissionMap, _emissionMap);
        }
        var light = GetLinearColor().Vector;
        renderer.Values.Set(SourceColor, light);
        if (type == MaterialType.LightObjectSourceOpaque) return;
        int count = ColorGradation.IsOn ? Math.Min(ColorGradation.Values.Count, MaxGradationColorCount) : 1;
        for (int i = 0; i < count; i++) colors[i] = ColorGradation.IsOn ? light * ColorGradation.Values[i].ToLinear().Vector : light;
        OfColors.Write(ColorGradation, count, renderer.Values);
        renderer.Values.SetArray(Colors, colors);
        if (!LightnessGradation.IsOn) return;
        count = Math.Min(LightnessGradation.Values.Count, MaxGradationColorCount);
        for (int i = 0; i < count; i++) lightnesses[i] = Color.ToLinear(LightnessGradation.Values[i]);
        OfLightnesses.Write(LightnessGradation, count, renderer.Values);
        renderer.Values.SetArray(Lightnesses, lightnesses);
    }
}
