namespace Content.Cast;

/// <summary>
/// Everything a triangle can be made of; its number is the column of the palette. The order groups them by material: see
/// <see cref="Paints.SlotOf"/>.
/// </summary>
enum Paint
{
    Skin, SkinLine, Shaved, Fade,
    Face, FaceShade, FaceLine, Beard, Mouth, Teeth, Tongue, MouthLine, Lid, Lash, Brow, Plaster, PlasterPad,
    EyeWhite,
    Hair, HairDeep, HairTie,
    Top, TopFold, Bottom, BottomFold, Second, SecondFold, Accent, Trim, Under, Sock, Shoe, Sole, Lace, Towel, TowelFold,
    Frame, Glint, Gadget, GadgetLight,
    Foam, FoamEdge, Plastic, PlasticCap, Water, Iron, Grip, China, Tea, Wool, Wood,
}

/// <summary>The materials of a character, which are lit apart from each other.</summary>
enum Slot { Skin, Face, EyeLeft, EyeRight, Hair, Costume }

static class Paints
{
    public static readonly int Count = Enum.GetValues<Paint>().Length;

    public static Slot SlotOf(Paint paint) => paint switch
    {
        <= Paint.Fade => Slot.Skin,
        <= Paint.PlasterPad => Slot.Face,
        Paint.EyeWhite => Slot.EyeLeft,
        <= Paint.HairTie => Slot.Hair,
        _ => Slot.Costume,
    };

    /// <summary>The material's name, by which the rig finds eyes and lights skin, hair and costume apart.</summary>
    public static string NameOf(Slot slot) => slot switch
    {
        Slot.EyeLeft => "eye_l",
        Slot.EyeRight => "eye_r",
        _ => slot.ToString().ToLowerInvariant(),
    };
}
