namespace Engine;

/// <summary>What a picture cost.</summary>
/// <param name="Passes">How often the target or its contents were started anew: clears, full-screen passes, cameras.</param>
/// <param name="Draws">Calls to the graphics card.</param>
public readonly record struct DrawCounts(int Passes, int Draws, int Triangles)
{
    public static DrawCounts operator -(DrawCounts a, DrawCounts b) => new(a.Passes - b.Passes, a.Draws - b.Draws, a.Triangles - b.Triangles);
}
