/*
 * Looks up the current song's LiveMultiEffectId in the list on each call and returns the matching
 * entry's colour.
 */
namespace DALU2.Live.ColorV2;

/// <summary>A colour for each effect that songs may ask for; white for all others.</summary>
public sealed class MultiEffectColorBehaviour : ColorBehaviour
{
    public sealed class ColorBehaviourWithId
    {
        [Authored] public int MultiEffectId { get; private set; }
        [Authored] public ColorBehaviour Color { get; private set; } = null!;
    }

    [Authored] List<ColorBehaviourWithId> _colorBehaviours = [];

    public override Color GetGammaColor()
    {
        // If two entries share an id, the first wins. Without an application or a current song the
        // answer is white.
        if (LiveApplication.HasInstance && LiveApplication.Instance.CurrentPlaySetting is { } song)
            foreach (var behaviour in _colorBehaviours)
                if (behaviour.MultiEffectId == song.LiveMultiEffectId) return behaviour.Color.GetGammaColor();
        return Color.White;
    }
}
