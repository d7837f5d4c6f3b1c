/*
 * Lights a lamp's glowing face by choosing a shared material and filling the renderer's shader
 * values. LightObjectView calls UpdateView whenever it applies itself and Rest when it rests; in
 * between, the colour object and the two gradations hold what UpdateView reads. The material is
 * replaced only when the kind of face changes, while the colours are written anew on every call.
 * OnEnabled has to come first, as UpdateView does nothing without a renderer.
 */
using MaterialType = DALU2.Live.LiveSharedMaterialManager.MaterialType;

namespace DALU2.Live.LightObject;

/// <summary>A lamp's glowing face: in one colour, or with colours and brightnesses running along it.</summary>
public sealed class LightObjectSourceView : LightPart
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

    [Authored] Texture? _emissionMap;
    [Authored] bool _isGradationVertical;

    /// <summary>
    /// Refilled only up to the current count; entries after it keep older values, so the count has
    /// to be written along with the array.
    /// </summary>
    readonly Vector4[] colors = new Vector4[MaxGradationColorCount];
    readonly float[] lightnesses = new float[MaxGradationColorCount];
    MeshRenderer? renderer;
    MaterialType? shown;

    public LightGradation<Color> ColorGradation { get; } = new();

    public LightGradation<float> LightnessGradation { get; } = new();

    /// <summary>Where it is dark there is nothing.</summary>
    public bool GradationUseLightnessAsAlphaCut { get; set; }

    public Color GetLinearColor() => ColorObject?.GetLinearColor() ?? Color.Black;

    public MaterialType GetMaterialType()
    {
        if (!ColorGradation.IsOn && !LightnessGradation.IsOn) return MaterialType.LightObjectSourceOpaque;
        // The offsets rely on the order of MaterialType: from either gradation base, 2 further
        // must be the variant with lightness and 4 further the one with alpha cut. A vertical face
        // with both gets LightObjectGradationSourceVertical + 4; alpha cut changes nothing while
        // lightness is off.
        int kind = !LightnessGradation.IsOn ? 0 : GradationUseLightnessAsAlphaCut ? 4 : 2;
        return (_isGradationVertical ? MaterialType.LightObjectGradationSourceVertical : MaterialType.LightObjectGradationSourceHorizontal) + kind;
    }

    public override void Rest()
    {
        base.Rest();
        ColorGradation.End();
        LightnessGradation.End();
    }

    /// <summary>
    /// Forgetting the shown type makes the next UpdateView assign the material and emission map
    /// again.
    /// </summary>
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
        // When only lightness runs along the face, the colours still need one entry, the plain
        // light. Values past the tenth are left out: 12 colours give a count of 10.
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
