namespace Engine;

/// <summary>What a picture cost.</summary>
/// <param name="Passes">Times that a whole target was gone over: cleared, or filled by a pass.</param>
/// <param name="Draws">Calls to the graphics card.</param>
public readonly record struct DrawCounts(int Passes, int Draws, int Triangles)
{
    public static DrawCounts operator -(DrawCounts a, DrawCounts b) =>
        new(a.Passes - b.Passes, a.Draws - b.Draws, a.Triangles - b.Triangles);
}
