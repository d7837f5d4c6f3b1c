using DALU2.Live.ColorV2;

namespace DALU2.Live.LightObject;

/// <summary>The face, the beam or the flare of a lamp. Parts may share one colour object.</summary>
public abstract class LightPart : TimelineTarget
{
    [Authored] ColorObject? _colorObject;

    public ColorObject? ColorObject => _colorObject;

    public Color GetGammaColorWithoutMultiplier() => _colorObject?.GetGammaColorWithoutMultiplier() ?? Color.Black;

    public float GetGammaColorMultiplier() => _colorObject?.GetGammaColorMultiplier() ?? 0;

    public override void Rest()
    {
        base.Rest();
        _colorObject?.Rest();
    }
}
