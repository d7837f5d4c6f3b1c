namespace DALU2.Live.ColorV2;

/// <summary>A mixture: a place in a row of colours, or all of them laid over each other.</summary>
public sealed class BlendColorBehaviour : ColorBehaviour
{
    public enum BlendType { BlendRate = 0, Alpha = 1 }

    [Authored] List<ColorBehaviour> _colors = [];
    [Authored] BlendType _blendType;
    /// <summary>0 is the first colour, 1 the second.</summary>
    [Authored] FloatBehaviour? _blendRate;

    public override Color GetGammaColor()
    {
        if (_colors.Count == 0) return Color.Black;
        return _blendType switch
        {
            BlendType.BlendRate => BlendColorByBlendRate(),
            BlendType.Alpha => BlendColorByAlpha(),
            _ => Color.Black,
        };
    }

    Color BlendColorByBlendRate()
    {
        int last = _colors.Count - 1;
        // The last colour is never quite reached.
        float rate = Math.Clamp(_blendRate?.Get() ?? 0, 0, last * .999f);
        int from = (int)rate;
        return Color.Lerp(_colors[from].GetGammaColor(), _colors[Math.Min(from + 1, last)].GetGammaColor(), rate - from);
    }

    Color BlendColorByAlpha()
    {
        var mixture = Color.Black;
        foreach (var layer in _colors)
        {
            var color = layer.GetGammaColor();
            mixture = Color.Lerp(mixture, color, Math.Clamp(color.A, 0, 1));
        }
        return mixture.WithAlpha(1);
    }
}
