namespace Engine;

/// <summary>Names of the layers by which cameras choose what they see.</summary>
public static class Layers
{
    static readonly string[] Names = ["Default", "Interface", "Character", "LiveOpaque", "LiveTransparent", "Background", "FloorEffect"];

    public const int Default = 0, Interface = 1, Character = 2, LiveOpaque = 3, LiveTransparent = 4, Background = 5, FloorEffect = 6;

    public const uint All = uint.MaxValue;

    /// <summary>The number of a name, or of a number written as text; null when it is neither.</summary>
    public static int? IndexOf(string name)
    {
        int index = Array.IndexOf(Names, name);
        return index >= 0 ? index : int.TryParse(name, out int number) && number is >= 0 and < 32 ? number : null;
    }

    /// <summary>A culling mask of some layers.</summary>
    public static uint Mask(params ReadOnlySpan<int> layers)
    {
        uint mask = 0;
        foreach (int layer in layers) mask |= 1u << layer;
        return mask;
    }
}
