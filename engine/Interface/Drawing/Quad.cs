namespace Engine;

/// <summary>How a quad meets the pixels when its graphic stands upright in its own size.</summary>
enum QuadKind
{
    /// <summary>All edges fall on whole pixels.</summary>
    Box,
    /// <summary>Its texels lie exactly on pixels, but for a middle that is stretched.</summary>
    Drawing,
    /// <summary>Round things stay where they are.</summary>
    Free,
}

/// <summary>
/// A four-sided part of the picture as a graphic keeps it. Places are pixels from the graphic's upper left corner, y downwards.
/// </summary>
struct Quad
{
    /// <summary>Clockwise from the upper left corner.</summary>
    public Vector2 A, B, C, D;
    /// <summary>Left, top, right and bottom in texels.</summary>
    public Vector4 Source;
    /// <summary>Edges from the left one clockwise, in texels, that keep their width while the middle is stretched; zero for plain quads.</summary>
    public Vector4 Slices;
    public uint Top, Bottom;
    public QuadKind Kind;
    /// <summary>The middle of the slices is empty.</summary>
    public bool IsHollow;
    /// <summary>The slices only serve soft edges.</summary>
    public bool IsPlain;
}

/// <summary>One corner of a quad as the shader gets it.</summary>
struct QuadCorner
{
    /// <summary>Pixels from the canvas' upper left corner.</summary>
    public Vector2 Position;
    public uint Color;
    public Vector2 Uv0;
}
