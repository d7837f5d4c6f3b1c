namespace Engine;

/// <summary>What a graphic shows instead of parts of the atlas.</summary>
sealed record OwnTexture(Texture Texture)
{
    /// <summary>Only where this one is light is the texture seen.</summary>
    public Texture? Mask { get; init; }

    public Matrix4x4 MaskTransform { get; init; } = Matrix4x4.Identity;

    /// <summary>The colours are multiplied by their alpha already.</summary>
    public bool IsMultiplied { get; init; }
}
