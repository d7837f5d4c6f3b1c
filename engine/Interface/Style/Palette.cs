namespace Engine;

/// <summary>
/// Gives colour names a meaning for everything below its object: a screen about one person shows that person's colour wherever its markup
/// says so.
/// </summary>
public sealed class Palette : Component
{
    readonly Dictionary<string, Color> colors = [];

    /// <param name="paint">The name of a colour, or its value as "RRGGBB".</param>
    public void Set(string name, string paint) => Set(name, StyleSheet.Current.ColorOf(paint, Object.Transform.Parent?.Object));

    public void Set(string name, Color color)
    {
        if (colors.TryGetValue(name, out var old) && old == color) return;
        colors[name] = color;
        foreach (var graphic in Object.FindAll<Graphic>(inactive: true)) graphic.Redraw();
    }

    internal bool TryGet(string name, out Color color) => colors.TryGetValue(name, out color);
}
