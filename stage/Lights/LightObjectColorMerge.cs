namespace DALU2.Live.LightObject;

/// <summary>Tints the colours that run along the faces of some lamps, and keeps them from getting too bright.</summary>
[Runs(Late = LateOrder.ColorMerges)]
public sealed class LightObjectColorMerge : Component
{
    [Authored] LightObjectGroup? _targetGroup;
    /// <summary>The first view's colour is multiplied, the second one's added.</summary>
    [Authored] LiveColorView? _colorView, _additiveColorView;
    [Authored] float _maxIntensity = 2;

    readonly Func<Color, Color> merge;

    public LightObjectColorMerge() => merge = Merge;

    protected override void OnLateUpdate()
    {
        for (int i = 0; i < (_targetGroup?.LightObjectViewCount ?? 0); i++)
            if (_targetGroup!.GetLightObjectView(i)?.SourceView is { ColorGradation: { IsOn: true } colors }) colors.Merge(merge);
    }

    Color Merge(Color color)
    {
        var light = color.ToLinear().Vector;
        if (_colorView != null) light *= LightOf(_colorView);
        if (_additiveColorView != null) light += LightOf(_additiveColorView);
        float luminance = Vector4.Dot(light, new(.299f, .587f, .114f, 0));
        if (luminance > _maxIntensity) light *= _maxIntensity / luminance;
        return Color.FromVector(light).ToGamma();
    }

    static Vector4 LightOf(LiveColorView view) => view.Color.ToLinear().Vector * (view.Intensity * view.Brightness);
}
