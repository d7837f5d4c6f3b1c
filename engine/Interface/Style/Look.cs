namespace Engine;

/// <summary>A drawing made of parts that fit themselves to any rectangle.</summary>
sealed class Look(IReadOnlyList<LookPart> parts, IReadOnlyDictionary<string, string> paints) : Sprite
{
    public IReadOnlyList<LookPart> Parts { get; } = parts;

    /// <summary>Colours that the parts call by names of their own: the same shape comes in several kinds.</summary>
    public IReadOnlyDictionary<string, string> Paints { get; } = paints;

    internal override void Draw(Brush brush, Rect area, in SpriteUse use)
    {
        foreach (var part in Parts) part.Draw(brush, area, new(this, use.Tint, use.Share));
    }
}

/// <summary>How a look is drawn this time.</summary>
/// <param name="Share">How full its gauge is.</param>
readonly record struct LookUse(Look Look, Color Tint, float Share)
{
    public Color ColorOf(string paint, Brush brush)
    {
        var color = brush.ColorOf(Look.Paints.GetValueOrDefault(paint, paint));
        return new(color.R * Tint.R, color.G * Tint.G, color.B * Tint.B, color.A * Tint.A);
    }
}
