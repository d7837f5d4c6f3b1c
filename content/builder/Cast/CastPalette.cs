using SkiaSharp;

namespace Content.Cast;

/// <summary>How a paint looks; rows of the palette, see <see cref="MeshWriter"/>.</summary>
readonly record struct Finish(Vector3 Lit, Vector3 Shade, Vector3 Line, Vector3 Tips, Vector3 Glow);

/// <summary>The colours of all paints, for one instructor in one kit or for the props.</summary>
sealed class CastPalette
{
    readonly Finish[] finishes = new Finish[Paints.Count];

    public Finish this[Paint paint] => finishes[(int)paint];

    public static CastPalette Of(Instructor man, KitColours kit)
    {
        var palette = new CastPalette();
        palette.MixSkin(man.Face, man.Hair);
        palette.MixHair(man.Hair);
        palette.MixCloth(kit);
        return palette;
    }

    public static CastPalette OfProps()
    {
        var palette = new CastPalette();
        palette.Cloth(Paint.Foam, 0x4E7BE8);
        palette.Cloth(Paint.FoamEdge, 0x3560CC);
        palette.Cloth(Paint.Plastic, 0xF6FAFF);
        palette.Cloth(Paint.PlasticCap, 0xF0384C);
        palette.Cloth(Paint.Water, 0x9FDCF5);
        palette.Cloth(Paint.Iron, 0x59617E);
        palette.Cloth(Paint.Grip, 0xFFC93C);
        palette.Cloth(Paint.Towel, 0xF8F4EC);
        palette.Cloth(Paint.Accent, 0xF0384C);
        palette.Cloth(Paint.Trim, 0xFFFFFF);
        palette.Cloth(Paint.China, 0xFFFDF6);
        palette.Cloth(Paint.Tea, 0xB4703C);
        palette.Cloth(Paint.Wool, 0xF4B43C);
        palette.Cloth(Paint.Wood, 0xD9A066);
        return palette;
    }

    void MixSkin(FaceDesign face, HairDesign design)
    {
        Vector3 skin = Rgb(face.Skin), shade = Rgb(face.SkinShade), hair = Rgb(design.Shade), line = shade * new Vector3(.58f, .42f, .44f);
        Set(Paint.Skin, skin, shade, line);
        Set(Paint.Face, skin, shade, line);
        // Of the hair's own colour, but deeper and warmer: on fair skin its shade alone looks like dirt.
        Vector3 beard = Vector3.Lerp(Rgb(design.Colour), hair, .35f) * new Vector3(.90f, .79f, .68f);
        Set(Paint.Beard, Vector3.Lerp(skin, beard, .78f), Vector3.Lerp(shade, beard * .8f, .78f), line);
        Set(Paint.Shaved, Vector3.Lerp(skin, hair, .62f), Vector3.Lerp(shade, hair, .78f), hair * .55f);
        Set(Paint.Fade, Vector3.Lerp(skin, hair, .34f), Vector3.Lerp(shade, hair, .45f), line);
        // It must show on an ear that lies in the shade, too.
        Ink(Paint.FaceShade, shade * new Vector3(.90f, .78f, .78f));
        Ink(Paint.SkinLine, shade * new Vector3(.84f, .68f, .68f));
        Ink(Paint.FaceLine, shade * new Vector3(.84f, .68f, .68f));
        Ink(Paint.Lid, shade * new Vector3(.80f, .62f, .62f));
        Ink(Paint.Lash, Vector3.Lerp(new(.13f, .08f, .14f), hair * .5f, .35f));
        Ink(Paint.Brow, hair * (hair.Y > .5f ? .62f : .85f));
        Ink(Paint.Mouth, Rgb(0x8A2C3A));
        Ink(Paint.Teeth, Rgb(0xFFFBF8));
        Ink(Paint.Tongue, Rgb(0xEE8282));
        Ink(Paint.MouthLine, shade * new Vector3(.55f, .34f, .36f));
        Set(Paint.EyeWhite, Vector3.One, Rgb(0xB4BEDC), Vector3.Zero);
    }

    void MixHair(HairDesign design)
    {
        Vector3 lit = Rgb(design.Colour), shade = Rgb(design.Shade), line = shade * .55f;
        finishes[(int)Paint.Hair] = new(lit, shade, line, Rgb(design.Tips), new(.26f, .27f, .30f));
        finishes[(int)Paint.HairDeep] = new(shade, shade * .86f, line, shade, default);
        Cloth(Paint.HairTie, design.Band);
    }

    void MixCloth(KitColours kit)
    {
        Cloth(Paint.Top, kit.Top, Paint.TopFold);
        Cloth(Paint.Bottom, kit.Bottom, Paint.BottomFold);
        Cloth(Paint.Second, kit.Second, Paint.SecondFold);
        Cloth(Paint.Towel, 0xF8F4EC, Paint.TowelFold);
        Cloth(Paint.Accent, kit.Accent);
        Cloth(Paint.Under, kit.Under);
        Cloth(Paint.Sock, kit.Sock);
        Cloth(Paint.Shoe, kit.Shoe);
        Cloth(Paint.Trim, 0xFFFFFF);
        Cloth(Paint.Lace, 0xFFFFFF);
        Cloth(Paint.Sole, 0xF4F4F8);
        Cloth(Paint.Plaster, 0xFFFFFF);
        Ink(Paint.PlasterPad, Rgb(kit.Accent));
        Ink(Paint.Frame, Rgb(0x2B2A3C));
        Ink(Paint.Glint, Rgb(0xEEF5FF));
        Cloth(Paint.Gadget, 0x343848);
        Ink(Paint.GadgetLight, Rgb(kit.Accent));
        finishes[(int)Paint.Top] = this[Paint.Top] with { Glow = Rgb(kit.Sequins) };
    }

    void Set(Paint paint, Vector3 lit, Vector3 shade, Vector3 line) => finishes[(int)paint] = new(lit, shade, line, lit, default);

    void Ink(Paint paint, Vector3 colour) => Set(paint, colour, colour, colour);

    /// <summary>Shadows drift towards violet instead of only getting darker, which keeps them clean.</summary>
    void Cloth(Paint paint, uint colour, Paint? fold = null)
    {
        var lit = Rgb(colour);
        var shade = Vector3.Lerp(lit * new Vector3(.70f, .66f, .78f), new(.36f, .36f, .62f), .14f);
        Set(paint, lit, shade, Vector3.Lerp(shade * .42f, new(.10f, .09f, .18f), .4f));
        if (fold is { } crease) Ink(crease, Vector3.Lerp(lit, shade, .85f));
    }

    public static Vector3 Rgb(uint hex) => new Vector3(hex >> 16 & 255, hex >> 8 & 255, hex & 255) / 255;

    /// <summary>The palette as a picture.</summary>
    public byte[] ToPng() => new CastDrawing(Paints.Count, 5, canvas =>
    {
        using var paint = new SKPaint();
        for (int x = 0; x < finishes.Length; x++)
        {
            var finish = finishes[x];
            Vector3[] rows = [finish.Lit, finish.Shade, finish.Line, finish.Tips, finish.Glow];
            for (int y = 0; y < rows.Length; y++)
            {
                paint.Color = new((byte)(rows[y].X * 255 + .5f), (byte)(rows[y].Y * 255 + .5f), (byte)(rows[y].Z * 255 + .5f));
                canvas.DrawRect(x, y, 1, 1, paint);
            }
        }
    }).Png;
}
