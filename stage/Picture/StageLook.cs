using Tavit;

namespace DALU2.Live;

/// <summary>Every number that turns the one stage into the place of one scene. Colours are as on screen.</summary>
public sealed class StageLook : DataAsset
{
    [Authored] public Texture? Sky;

    // Air and light on the stage
    [Authored] public Color Fog = Color.Parse("CFE6FB");
    [Authored] public float FogDensity = .012f, FogHeight = 9;
    [Authored] public Color StageLight = Color.White, StageShade = Color.Parse("A9B9E0");
    [Authored] public Color Lamps = Color.Parse("E6F0FD");
    [Authored] public float LampStrength = 1;

    // Floor
    [Authored] public Color Track = Color.Parse("3B8AF0"), TrackShade = Color.Parse("3380E6"), Grass = Color.Parse("7CC47E");
    [Authored] public Color FloorLight = Color.White;
    /// <summary>Light around the instructor.</summary>
    [Authored] public Color Pool = Color.Black;
    [Authored] public float PoolRadius = 1.6f;
    /// <summary>Strips of the instructor's colour beside his lane.</summary>
    [Authored] public float LaneGlow;
    /// <summary>0 is dull, 1 a mirror.</summary>
    [Authored] public float Gloss;
    /// <summary>Of the instructor's shadows on the floor; 0 where nobody sees his feet.</summary>
    [Authored] public float ContactShadow = .5f, ThrownShadow = .42f;
    /// <summary>Towards the light that throws the shadow.</summary>
    [Authored] public Vector3 ThrownDirection = new(.55f, 1, .35f);

    // Screens
    [Authored] public Color Screen = Color.Parse("2F7FF0"), ScreenAccent = Color.White;
    [Authored] public float ScreenStrength = .25f, ScreenSurface = .75f;
    /// <summary>1: the screens take the instructor's colour.</summary>
    [Authored] public float ScreenHis;
    [Authored] public bool HasRunners;

    // People and lights
    [Authored] public bool HasFlags, HasPeople, HasSparks;
    [Authored] public Color People = Color.Parse("1B2468"), ShowLight = Color.Parse("7FC4FF"), SecondLight = Color.Parse("BFE2FF");
    [Authored] public float BeamStrength;
    /// <summary>Lit haze behind the instructor, so that dark clothes stand out against the night.</summary>
    [Authored] public Color Aura = Color.Black;

    // The instructor
    [Authored] public Color Key = Color.White, Shadow = Color.White, Rim = Color.White;
    /// <summary>Above 1 dark skin and cloth come forward; white stays white.</summary>
    [Authored] public float KeyStrength = 1, RimStrength = .2f;
    [Authored] public float RimOverflow, BackRim, HeightGradation = .5f;

    /// <summary>All light on the instructor. What no look mentions is as usual.</summary>
    public FigureLight Performer => FigureLight.Usual with
    {
        KeyLightColor = Brighten(Key, KeyStrength), ShadowColor = Shadow, HeightGradationFactor = HeightGradation,
        RimLightColor = Brighten(Rim, RimStrength), RimLightOverflow = RimOverflow, BackRimLight = BackRim,
    };

    // The finished picture
    [Authored] public BloomSetting Bloom = new() { Threshold = .977f, Intensity = 3.2f };
    /// <summary>Share of the glow that may lie over the instructor.</summary>
    [Authored] public float BloomOnCharacter = .25f;
    /// <summary>1: the stage is out of focus; the radius is a share of the picture's height.</summary>
    [Authored] public float Softness;
    [Authored] public float SoftRadius = .04f;
    /// <summary>How far the stage steps back behind the interface's left and right column.</summary>
    [Authored] public Vector2 SideCalm = new(.7f);
    [Authored] public Color SunHaze = Color.Black;
    [Authored] public Vector3 Gain = Vector3.One;
    [Authored] public float Vignette = .05f;

    /// <summary>Strength counts in light, not as seen on screen.</summary>
    static Color Brighten(Color color, float strength)
    {
        var light = color.ToLinear();
        return new Color(light.R * strength, light.G * strength, light.B * strength, color.A).ToGamma();
    }
}
