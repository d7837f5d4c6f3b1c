/*
 * Turns pixels into the bytes of an uncompressed 32-bit TGA image and can write them to disk. The
 * overloads form a chain: a render texture is read into a bitmap, the bitmap's rows are turned
 * upside down, and the span overload checks sizes, fills the header and reorders the color
 * channels.
 */
using System.Buffers.Binary;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Tavit;

/// <summary>Writes pictures as every painting program reads them, without any packing.</summary>
public static class SaveToTGA
{
    const int HeaderLength = 18, TrueColor = 2, BitsPerPixel = 32, LongestSide = short.MaxValue;

    /// <param name="colors">Red, green, blue, alpha, a byte each, red lowest; row by row from the bottom.</param>
    public static byte[] BuildTGAData(int width, int height, ReadOnlySpan<uint> colors)
    {
        if (width is < 1 or > LongestSide) throw new ArgumentOutOfRangeException(nameof(width), $"width must be between 1 and {LongestSide}");
        if (height is < 1 or > LongestSide) throw new ArgumentOutOfRangeException(nameof(height), $"height must be must be between 1 and {LongestSide}");
        // Both sides are at most 32767, so their product still fits into an int. Entries beyond it
        // are allowed and are written after the picture.
        if (colors.Length < width * height)
            throw new ArgumentException("colors must contain a number of entries greater than or equal to width times height", nameof(colors));
        byte[] data = new byte[HeaderLength + 4 * colors.Length];
        data[2] = TrueColor;
        BinaryPrimitives.WriteInt16LittleEndian(data.AsSpan(12), (short)width);
        BinaryPrimitives.WriteInt16LittleEndian(data.AsSpan(14), (short)height);
        data[16] = BitsPerPixel;
        for (int i = 0; i < colors.Length; i++)
        {
            // For example 0x80332211 (red 11, green 22, blue 33, alpha 80) becomes 0x80112233,
            // which little-endian order stores as 33 22 11 80.
            uint color = colors[i];
            // Blue comes first.
            BinaryPrimitives.WriteUInt32LittleEndian(data.AsSpan(HeaderLength + 4 * i), color & 0xFF00FF00 | color >> 16 & 0xFF | (color & 0xFF) << 16);
        }
        return data;
    }

    public static byte[] BuildTGAData(SKBitmap picture)
    {
        var pixels = MemoryMarshal.Cast<byte, uint>(picture.GetPixelSpan());
        // The bitmap starts with its top row, the target with its bottom row: of three rows, row 0
        // goes to slot 2 and row 2 to slot 0.
        var upwards = new uint[pixels.Length];
        for (int row = 0; row < picture.Height; row++)
            pixels.Slice(row * picture.Width, picture.Width).CopyTo(upwards.AsSpan((picture.Height - 1 - row) * picture.Width));
        return BuildTGAData(picture.Width, picture.Height, upwards);
    }

    public static byte[] BuildTGAData(RenderTexture texture)
    {
        using var picture = texture.Read(SKAlphaType.Unpremul);
        return BuildTGAData(picture);
    }

    public static void WriteTGAFile(string filePath, int width, int height, ReadOnlySpan<uint> colors) =>
        File.WriteAllBytes(filePath, BuildTGAData(width, height, colors));

    public static void WriteTGAFile(string filePath, RenderTexture texture) => File.WriteAllBytes(filePath, BuildTGAData(texture));
}
