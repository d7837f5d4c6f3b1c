namespace DALU2.Live;

/// <summary>
/// All light of the stage at one moment, and the only place that knows how shaders call it. Whatever changes the light says all of it, as in
/// <c>look.Light with { … }</c>: so nothing of the light before can stay behind. Colours are as on screen.
/// </summary>
public readonly record struct StageLight()
{
    /// <summary>What shaders have now.</summary>
    public static StageLight Current { get; private set; } = new();

    // Air
    [Authored] public Texture? Sky { get; init; }
    /// <summary>A song's night; its alpha says how much of the sky takes it.</summary>
    [Authored] public Color SkyTint { get; init; } = Color.Clear;
    [Authored] public Color Fog { get; init; } = Color.Parse("CFE6FB");
    [Authored] public float FogDensity { get; init; } = .012f;
    [Authored] public float FogHeight { get; init; } = 9;
    [Authored] public Color SunHaze { get; init; } = Color.Black;
    /// <summary>Lit haze behind the instructor, so that dark clothes stand out against the night.</summary>
    [Authored] public Color Aura { get; init; } = Color.Black;

    // What stands on the stage
    [Authored] public Color Lit { get; init; } = Color.White;
    [Authored] public Color Shade { get; init; } = Color.Parse("A9B9E0");
    [Authored] public Color Lamps { get; init; } = Color.Parse("E6F0FD");
    [Authored] public float LampStrength { get; init; } = 1;
    [Authored] public float BeamStrength { get; init; }
    /// <summary>The colours of moving lamps, glow sticks and air.</summary>
    [Authored] public Color Show { get; init; } = Color.Parse("7FC4FF");
    [Authored] public Color Second { get; init; } = Color.Parse("BFE2FF");
    /// <summary>The instructor's own colour, which runs through every show.</summary>
    public Color Instructor { get; init; } = Color.White;
    [Authored] public Color People { get; init; } = Color.Parse("1B2468");
    /// <summary>How far the crowd holds its breath, how hard a hit is, and how loud the song.</summary>
    public Vector3 CrowdMood { get; init; } = new(0, 0, .5f);

    // Floor
    [Authored] public Color Track { get; init; } = Color.Parse("3B8AF0");
    [Authored] public Color TrackShade { get; init; } = Color.Parse("3380E6");
    [Authored] public Color Grass { get; init; } = Color.Parse("7CC47E");
    [Authored] public Color Floor { get; init; } = Color.White;
    /// <summary>Light around the instructor.</summary>
    [Authored] public Color Pool { get; init; } = Color.Black;
    [Authored] public float PoolRadius { get; init; } = 1.6f;
    /// <summary>Strips of the instructor's colour beside his lane.</summary>
    [Authored] public float LaneGlow { get; init; }
    /// <summary>Runs along the lines while a song leads the stage.</summary>
    public Color Lanes { get; init; } = Color.Clear;
    /// <summary>How brightly patterns play on the floor.</summary>
    public float Play { get; init; }
    /// <summary>A ring around the instructor, and its radius.</summary>
    public Color Ring { get; init; } = Color.Black;
    public float RingRadius { get; init; }
    /// <summary>0 is dull, 1 a mirror.</summary>
    [Authored] public float Gloss { get; init; }
    /// <summary>Of the instructor's shadows on the floor; 0 where his feet aren't seen.</summary>
    [Authored] public float ContactShadow { get; init; } = .5f;
    [Authored] public float ThrownShadow { get; init; } = .42f;
    /// <summary>Towards the light that throws the shadow.</summary>
    [Authored] public Vector3 ThrownDirection { get; init; } = new(.55f, 1, .35f);

    // Screens
    [Authored] public Color Screen { get; init; } = Color.Parse("2F7FF0");
    [Authored] public Color ScreenAccent { get; init; } = Color.White;
    [Authored] public float ScreenStrength { get; init; } = .25f;
    [Authored] public float ScreenSurface { get; init; } = .75f;
    /// <summary>1: the screens take the instructor's colour.</summary>
    [Authored] public float ScreenHis { get; init; }
    [Authored] public bool HasRunners { get; init; }
    /// <summary>How far all that follows the beat has swollen.</summary>
    public float Beat { get; init; }

    // The finished picture
    /// <summary>Share of the glow that may lie over the instructor.</summary>
    [Authored] public float BloomOnCharacter { get; init; } = .25f;
    /// <summary>1: the stage is out of focus.</summary>
    [Authored] public float Softness { get; init; }
    /// <summary>How far the stage steps back behind the interface's left and right column.</summary>
    [Authored] public Vector2 SideCalm { get; init; } = new(.7f);
    [Authored] public Vector3 Gain { get; init; } = Vector3.One;
    [Authored] public float Vignette { get; init; } = .05f;

    public void Publish()
    {
        Current = this;
        var values = Shader.Globals;
        values.Set("_Sky", Sky);
        values.Set("_SkyTint", SkyTint);
        values.Set("_FogColor", Fog);
        values.Set("_FogDensity", FogDensity);
        values.Set("_FogHeight", FogHeight);
        values.Set("_SunHaze", SunHaze);
        values.Set("_AuraColor", Aura);
        values.Set("_StageLight", Lit);
        values.Set("_StageShade", Shade);
        values.Set("_LampLight", Lamps);
        values.Set("_LampStrength", LampStrength);
        values.Set("_BeamStrength", BeamStrength);
        values.Set("_ShowColor", Show);
        values.Set("_SecondColor", Second);
        values.Set("_HisColor", Instructor);
        values.Set("_PeopleColor", People);
        values.Set("_CrowdMood", CrowdMood);
        PublishFloor(values);
        values.Set("_ScreenColor", Screen);
        values.Set("_ScreenAccent", ScreenAccent);
        values.Set("_ScreenStrength", ScreenStrength);
        values.Set("_ScreenSurface", ScreenSurface);
        values.Set("_ScreenHis", ScreenHis);
        values.Set("_Runners", HasRunners ? 1f : 0);
        values.Set("_Beat", Beat);
        values.Set("_BloomOnCharacter", BloomOnCharacter);
        values.Set("_StageSoftness", Softness);
        values.Set("_SideCalm", SideCalm);
        values.Set("_StageGain", Gain);
        values.Set("_Vignette", Vignette);
    }

    void PublishFloor(ShaderValues values)
    {
        values.Set("_TrackColor", Track);
        values.Set("_TrackShade", TrackShade);
        values.Set("_GrassColor", Grass);
        values.Set("_FloorLight", Floor);
        values.Set("_PoolColor", Pool);
        values.Set("_PoolRadius", PoolRadius);
        values.Set("_LaneGlow", LaneGlow);
        values.Set("_LaneLight", Lanes);
        values.Set("_PlayStrength", Play);
        values.Set("_BreathingRing", Ring.ToLinear().Vector with { W = RingRadius });
        values.Set("_Gloss", Gloss);
        values.Set("_ContactStrength", ContactShadow);
        values.Set("_ThrownStrength", ThrownShadow);
        values.Set("_ThrownDirection", ThrownDirection);
    }
}
