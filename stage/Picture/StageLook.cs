namespace DALU2.Live;

/// <summary>What turns the one stage into the place of one scene.</summary>
public sealed class StageLook : DataAsset
{
    [Authored] public StageLight Light = new();

    [Authored] public bool HasFlags, HasPeople, HasSparks;

    // The instructor's light; colours are as on screen.
    [Authored] public Color Key = Color.White, Shadow = Color.White, Rim = Color.White;
    /// <summary>Above 1 dark skin and cloth come forward; white stays white.</summary>
    [Authored] public float KeyStrength = 1, RimStrength = .2f;
    [Authored] public float RimOverflow, BackRim, HeightGradation = .5f;

    /// <summary>All light on the instructor. What no look mentions is as the scene has it.</summary>
    public FigureLight Dress(in FigureLight scene) => scene with
    {
        KeyLightColor = Brighten(Key, KeyStrength), ShadowColor = Shadow, HeightGradationFactor = HeightGradation,
        RimLightColor = Brighten(Rim, RimStrength), RimLightOverflow = RimOverflow, BackRimLight = BackRim,
    };

    // The finished picture
    [Authored] public BloomSetting Bloom = new() { Threshold = .977f, Intensity = 3.2f };
    /// <summary>Where the stage is out of focus: a share of the picture's height.</summary>
    [Authored] public float SoftRadius = .04f;

    /// <summary>Strength counts in light, not as seen on screen.</summary>
    static Color Brighten(Color color, float strength)
    {
        var light = color.ToLinear();
        return new Color(light.R * strength, light.G * strength, light.B * strength, color.A).ToGamma();
    }
}
