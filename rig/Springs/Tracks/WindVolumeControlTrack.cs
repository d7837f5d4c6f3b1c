namespace Tavit;

public sealed class WindVolumeControlTrack : Track<WindVolume>;

/// <summary>Gives a wind its values; they stay when the clip ends.</summary>
public sealed class WindVolumeControlAsset : TellingClip<WindVolume>
{
    [Authored] public float weight = 1, minStrength, maxStrength = 100, maxAngle = 20, strengthSpeed = 1, spreadSpeed = 1, spinSpeed = .5f,
        peakDistance = .2f;

    protected override void Tell(WindVolume target, in TimelineFrame frame)
    {
        (target.weight, target.minStrength, target.maxStrength, target.maxAngle) = (weight, minStrength, maxStrength, maxAngle);
        (target.strengthSpeed, target.spreadSpeed, target.spinSpeed, target.peakDistance) = (strengthSpeed, spreadSpeed, spinSpeed, peakDistance);
    }
}
