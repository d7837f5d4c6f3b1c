namespace Content.Cast;

/// <summary>Every number from which one instructor is made; written in <c>content/cast</c>, where each file explains itself.</summary>
sealed record Instructor
{
    public int Id { get; init; }
    /// <summary>Centimetres.</summary>
    public float Height { get; init; } = 172;
    /// <summary>Against the figure of 1.72 m for which everything is made.</summary>
    public float BodySize => Height / 172;
    /// <summary>Heads grow slower than bodies: small men look young, tall ones grown up.</summary>
    public float HeadSize => (.45f + .55f * BodySize) / BodySize * Build.Head;
    /// <summary>The colour that marks what is his on the screens.</summary>
    public uint Interface { get; init; }
    /// <summary>How he presents himself in pictures: posture, face, and the angle from which he is drawn.</summary>
    public string Pose { get; init; } = "stand";
    public string Mood { get; init; } = "idle";
    public float Yaw { get; init; } = 18;

    public BuildDesign Build { get; init; } = new();
    public FaceDesign Face { get; init; } = new();
    public HairDesign Hair { get; init; } = new();
    public OutfitDesign Outfit { get; init; } = new();
    /// <summary>What he can wear his outfit in; the first is his usual one.</summary>
    public List<KitColours> Kits { get; init; } = [];
}

/// <summary>From about -1 (slight) to 1 (strong); 0 is the average athlete.</summary>
sealed record BuildDesign
{
    public float Muscle { get; init; }
    public float Shoulders { get; init; }
    public float Waist { get; init; }
    /// <summary>1 suits his height.</summary>
    public float Head { get; init; } = 1;
}

/// <summary>Factors are 1 and differences 0 for the average face.</summary>
sealed record FaceDesign
{
    public uint Skin { get; init; } = 0xFCE3D2;
    public uint SkinShade { get; init; } = 0xEDB5A2;
    public uint Iris { get; init; }
    public uint IrisDark { get; init; }
    public float Jaw { get; init; }
    public float Chin { get; init; }
    /// <summary>Of everything below the eyes.</summary>
    public float Length { get; init; }
    public float Nose { get; init; } = 1;
    public float EyeHeight { get; init; } = 1;
    public float EyeWidth { get; init; } = 1;
    public float EyeTilt { get; init; }
    public float EyeGap { get; init; }
    public float LidDroop { get; init; }
    public float Lash { get; init; } = .85f;
    public float Brow { get; init; } = 1;
    public float BrowHeight { get; init; }
    public float BrowTilt { get; init; }
    public float BrowArch { get; init; }
    public float BrowLength { get; init; } = 1;
    public float MouthWidth { get; init; } = 1;
    public float Smile { get; init; } = 1;
    public bool Beard { get; init; }
    public bool Glasses { get; init; }
    public bool Freckles { get; init; }
    public bool BeautyMark { get; init; }
    public bool Plaster { get; init; }
    /// <summary>A pointed tooth shows even while his mouth is shut.</summary>
    public bool Fang { get; init; }
    /// <summary>How much higher his left brow always is, 0 to 1.</summary>
    public float Wry { get; init; }
    /// <summary>How far his mouth opens when he laughs, 0 to 1.</summary>
    public float Laugh { get; init; } = 1;
}

enum Haircut { Messy, TiedBack, Bowl, Curly, Undercut, SidePart, SweptBack, Spiky, Curtains, TopKnot }

sealed record HairDesign
{
    public Haircut Cut { get; init; }
    public uint Colour { get; init; }
    public uint Shade { get; init; }
    public uint Tips { get; init; }
    public uint Band { get; init; } = 0xFF6A5A;
    public int Seed { get; init; }
}

enum TopCut { TShirt, Tank, Jacket, Compression }

enum BottomCut { Shorts, ShortsOverTights, LongTrousers, WideTrousers }

enum Emblem { None, Sun, Peaks, Bolt, Moon, Waves, Kite }

sealed record OutfitDesign
{
    public TopCut Top { get; init; }
    public BottomCut Bottom { get; init; }
    public Emblem Emblem { get; init; }
    /// <summary>Centimetres from the shoulder.</summary>
    public float Sleeve { get; init; } = 15.5f;
    /// <summary>Extra centimetres of cloth all around.</summary>
    public float Loose { get; init; }
    public bool WristbandLeft { get; init; }
    public bool WristbandRight { get; init; }
    public bool Towel { get; init; }
    public bool Headset { get; init; }
    public bool Headband { get; init; }
    public bool HighShoes { get; init; }

    public bool IsShort => Bottom is BottomCut.Shorts or BottomCut.ShortsOverTights;
}

/// <summary>The colours of an outfit; skin, hair and eyes stay.</summary>
sealed record KitColours
{
    public string Name { get; init; } = "";
    public uint Top { get; init; } = 0xF7F7FB;
    public uint Second { get; init; } = 0x2E3350;
    public uint Accent { get; init; } = 0xFF6A5A;
    public uint Bottom { get; init; } = 0x2E3350;
    /// <summary>Tights, or the shirt under a jacket.</summary>
    public uint Under { get; init; } = 0x3A3D52;
    public uint Shoe { get; init; } = 0xF7F7FB;
    public uint Sock { get; init; } = 0xFFFFFF;
    /// <summary>They cover the top, and a clear pocket on his chest is full of larger ones; 0 for clothes without.</summary>
    public uint Sequins { get; init; }
    /// <summary>Another cut than that of his usual outfit.</summary>
    public TopCut? Cut { get; init; }
}
