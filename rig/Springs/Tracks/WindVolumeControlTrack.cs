namespace Tavit;

public sealed class WindVolumeControlTrack : Track<WindVolume>;

public sealed class WindVolumeControlAsset : ClipAsset
{
    [Authored] public float weight = 1, minStrength, maxStrength = 100, maxAngle = 20, strengthSpeed = 1, spreadSpeed = 1, spinSpeed = .5f,
        peakDistance = .2f;

    protected override ClipBehaviour CreateBehaviour() => new WindVolumeControlBehaviour((WindVolumeControlAsset)MemberwiseClone());
}

/// <summary>Gives a wind the clip's values; they stay when it ends.</summary>
public sealed class WindVolumeControlBehaviour(WindVolumeControlAsset values) : FrameBehaviour<WindVolume>
{
    protected override void Apply(WindVolume target)
    {
        (target.weight, target.minStrength, target.maxStrength, target.maxAngle) =
            (values.weight, values.minStrength, values.maxStrength, values.maxAngle);
        (target.strengthSpeed, target.spreadSpeed, target.spinSpeed, target.peakDistance) =
            (values.strengthSpeed, values.spreadSpeed, values.spinSpeed, values.peakDistance);
    }
}
