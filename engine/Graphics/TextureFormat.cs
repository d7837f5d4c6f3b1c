using Silk.NET.OpenGL;

namespace Engine;

/// <summary>What a pixel holds. Shaders always read and write linear light; only <see cref="Color"/> is converted on the way.</summary>
public enum TextureFormat
{
    /// <summary>8 bits per channel, stored as seen on screen.</summary>
    Color,
    /// <summary>8 bits per channel, taken as they are: masks, directions, pictures for the interface.</summary>
    Rgba8,
    R8,
    Rg8,
    /// <summary>Half floats: light brighter than white.</summary>
    Rgba16F,
    R16F,
    R32F,
    Rgba32F,
    /// <summary>10 bits for each colour, 2 for alpha.</summary>
    Rgb10A2,
}

/// <summary>How a texture is read between its pixels.</summary>
public enum TextureFilter
{
    Nearest,
    Linear,
    /// <summary>Also between its smaller copies.</summary>
    Trilinear,
}

/// <summary>What lies beyond a texture's edge.</summary>
public enum TextureWrap { Clamp, Repeat, Mirror }

static class TextureFormats
{
    static readonly (InternalFormat Stored, PixelFormat Channels, PixelType Type, int Size)[] Known =
    [
        (InternalFormat.Srgb8Alpha8, PixelFormat.Rgba, PixelType.UnsignedByte, 4),
        (InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte, 4),
        (InternalFormat.R8, PixelFormat.Red, PixelType.UnsignedByte, 1),
        (InternalFormat.RG8, PixelFormat.RG, PixelType.UnsignedByte, 2),
        (InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat, 8),
        (InternalFormat.R16f, PixelFormat.Red, PixelType.HalfFloat, 2),
        (InternalFormat.R32f, PixelFormat.Red, PixelType.Float, 4),
        (InternalFormat.Rgba32f, PixelFormat.Rgba, PixelType.Float, 16),
        (InternalFormat.Rgb10A2, PixelFormat.Rgba, PixelType.UnsignedInt2101010Rev, 4),
    ];

    public static (InternalFormat Stored, PixelFormat Channels, PixelType Type, int Size) Layout(this TextureFormat format) =>
        Known[(int)format];
}
