namespace Engine;

/// <summary>One texture with many pictures on it, for things in the world: sprites that share it are drawn without changing textures.</summary>
public class SpriteSheet : DataAsset
{
    [Authored] public Texture? Texture { get; set; }

    [Authored] public SheetPart[] Sprites { get; set; } = [];

    public SheetPart? Find(string name) => Array.Find(Sprites, sprite => sprite.Name == name);

    /// <summary>Left, bottom, width and height of a part as shares of the texture; all zero when there is none of that name.</summary>
    public Vector4 PlaceOf(string name) => Find(name) is { } part ? PlaceOf(part) : default;

    public Vector4 PlaceOf(SheetPart part) => Texture == null ? default
        : new Vector4(part.X, part.Y, part.Width, part.Height) / new Vector4(Texture.Width, Texture.Height, Texture.Width, Texture.Height);
}

/// <summary>A picture on a sheet, in pixels from the sheet's lower left corner.</summary>
public sealed class SheetPart
{
    [Authored] public string Name { get; set; } = "";
    [Authored] public int X { get; set; }
    [Authored] public int Y { get; set; }
    [Authored] public int Width { get; set; }
    [Authored] public int Height { get; set; }
}
