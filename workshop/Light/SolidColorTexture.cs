namespace Tavit;

/// <summary>Small textures of one colour, for shaders that want one where there is no picture.</summary>
public static class SolidColorTexture
{
    const int Size = 8;

    /// <returns>The caller's own.</returns>
    public static Texture Create(Color color)
    {
        Span<uint> pixels = stackalloc uint[Size * Size];
        pixels.Fill(color.Packed);
        return new(Size, Size, pixels: System.Runtime.InteropServices.MemoryMarshal.AsBytes(pixels));
    }
}
