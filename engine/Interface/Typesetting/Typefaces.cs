using SkiaSharp;

namespace Engine;

/// <summary>Finds the face for each character. The game's type lacks some signs; a face of the same design steps in for them.</summary>
public static class Typefaces
{
    /// <summary>In order of liking. The last ones are what other systems bring for Japanese.</summary>
    static readonly string[] Families =
        ["M PLUS 1", "VL Gothic", "Noto Sans CJK JP", "Noto Sans JP", "Hiragino Sans", "Yu Gothic", "Meiryo", "Droid Sans Fallback", "DejaVu Sans"];

    static readonly Dictionary<(string Family, int Weight), Typeface?> Open = [];

    /// <summary>The first face that has the character; the game's own one when none does.</summary>
    internal static Typeface For(int codepoint, int weight)
    {
        foreach (string family in Families)
            if (Find(family, weight) is { } face && face.Has(codepoint)) return face;
        return Main(weight);
    }

    internal static Typeface Main(int weight)
    {
        foreach (string family in Families)
            if (Find(family, weight) is { } face) return face;
        throw new PlatformNotSupportedException("There is no Japanese typeface on this machine; fonts-mplus is one.");
    }

    /// <summary>For pictures that are drawn while the content is built.</summary>
    /// <exception cref="PlatformNotSupportedException">This machine has no Japanese typeface.</exception>
    public static SKTypeface ForDrawing(int weight)
    {
        // Pictures are drawn side by side.
        lock (Open) return Main(weight).Drawn;
    }

    static Typeface? Find(string family, int weight)
    {
        if (Open.TryGetValue((family, weight), out var face)) return face;
        var style = new SKFontStyle(weight, (int)SKFontStyleWidth.Normal, SKFontStyleSlant.Upright);
        var drawn = SKFontManager.Default.MatchFamily(family, style);
        // Some systems give another family instead of one that is missing. Windows gives none, and may call a family by its Japanese name.
        if (drawn != null && (drawn.FamilyName == family || OperatingSystem.IsWindows())) face = new(drawn, Math.Max(0, weight - drawn.FontWeight) * .00012f);
        return Open[(family, weight)] = face;
    }
}
