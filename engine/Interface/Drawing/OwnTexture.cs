namespace Engine;

/// <summary>What a graphic shows instead of parts of the atlas.</summary>
sealed record OwnTexture(Texture Texture)
{
    readonly (int, int) size = (Texture.Width, Texture.Height);

    /// <summary>What was drawn counts in pixels that aren't there any more.</summary>
    public bool IsResized => size != (Texture.Width, Texture.Height);

    /// <summary>Only where this one is light is the texture seen.</summary>
    public Texture? Mask { get; init; }

    public Matrix4x4 MaskTransform { get; init; } = Matrix4x4.Identity;

    /// <summary>Its colours are multiplied by an alpha that counts. Pictures from cameras are solid, whatever their alpha holds.</summary>
    public bool HasAlpha { get; init; }
}
