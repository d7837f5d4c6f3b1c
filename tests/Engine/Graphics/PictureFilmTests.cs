using SkiaSharp;

namespace Tests.Engine.Graphics;

public sealed class PictureFilmTests : GraphicsTest
{
    static readonly Color[] Colors = [new(1, 0, 0), new(0, 1, 0), new(0, 0, 1)];

    static PictureFilm Film(params byte[][] pictures)
    {
        var pack = new AssetPack();
        PictureFilm.Pack(pack, pictures);
        return new(pack.ToBytes(), "film");
    }

    static byte[] Picture(Color color)
    {
        using var picture = new SKBitmap(4, 4);
        picture.Erase(new((byte)(color.R * 255), (byte)(color.G * 255), (byte)(color.B * 255)));
        return picture.ToPng();
    }

    /// <summary>It comes ready beside the game, or is asked for at once: both go on.</summary>
    [Theory]
    [InlineData(0, 1, 2, 1)]
    [InlineData(2, 1, 0, 1)]
    public void A_damaged_picture_leaves_the_one_before(params int[] shown)
    {
        using var film = Film(Picture(Colors[0]), [1, 2, 3], Picture(Colors[2]));
        using var seen = new RenderTexture(4, 4, TextureFormat.Color);
        int last = 0;
        foreach (int picture in shown)
        {
            film.Show(picture);
            if (picture != 1) last = picture;
            Drawing.Copy(film.Texture, seen);
            AssertColor(Colors[last], seen.ReadPixel(2, 2));
        }
    }

    /// <summary>Seventy bytes can claim to be more pixels than there is memory for.</summary>
    [Fact]
    public void A_film_of_giant_pictures_is_refused()
    {
        byte[] giant = Picture(Colors[0]);
        // A PNG's width and height stand behind its first words, with a check sum after them.
        System.Buffers.Binary.BinaryPrimitives.WriteInt32BigEndian(giant.AsSpan(16), 30_000);
        System.Buffers.Binary.BinaryPrimitives.WriteInt32BigEndian(giant.AsSpan(20), 30_000);
        System.Buffers.Binary.BinaryPrimitives.WriteUInt32BigEndian(giant.AsSpan(29), System.IO.Hashing.Crc32.HashToUInt32(giant.AsSpan(12, 17)));
        Assert.Contains("30000", Assert.Throws<InvalidDataException>(() => Film(giant)).Message);
    }
}
