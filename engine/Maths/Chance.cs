namespace Engine;

/// <summary>The one source of chance in the game.</summary>
public static class Chance
{
    static Random source = Random.Shared;

    /// <summary>For tests and tools: the same seed gives the same game. Null goes back to real chance.</summary>
    public static void Seed(int? seed) => source = seed is { } number ? new(number) : Random.Shared;

    /// <summary>A whole number between two others, both included.</summary>
    public static int Between(int min, int max) => (int)source.NextInt64(min, (long)max + 1);

    /// <summary>A number between two others, both included.</summary>
    public static float Between(float min, float max) => Math.Min(min + (float)source.NextDouble() * (max - min), max);

    /// <summary>A number that hardly ever comes twice.</summary>
    public static long Next() => source.NextInt64();
}
