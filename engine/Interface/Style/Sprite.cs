namespace Engine;

/// <summary>Something that an <see cref="Image"/> can show in a rectangle of any size: a drawn look or a picture.</summary>
public abstract class Sprite
{
    public string Name { get; init; } = "";

    internal abstract void Draw(Brush brush, Rect area, in SpriteUse use);

    /// <summary>The look of this name, or the picture under this path; null when there is neither.</summary>
    public static Sprite? Find(string name) => StyleSheet.Current.Look(name) ?? (Sprite?)Resources.Load<Picture>(name);

    public override string ToString() => Name;
}

/// <summary>How a sprite is drawn this time.</summary>
/// <param name="Share">How full its gauge is.</param>
readonly record struct SpriteUse(Color Tint, float Share = 1, float Radius = 0, Vector4 Slices = default);
