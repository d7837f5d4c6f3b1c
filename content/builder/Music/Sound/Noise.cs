namespace Content.Music;

/// <summary>White noise that is the same for the same seed.</summary>
public sealed class Noise(int seed)
{
    uint state = (uint)seed * 2654435761 | 1;

    /// <returns>-1 to 1.</returns>
    public float Next()
    {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return (int)state * (1f / (1u << 31));
    }

    /// <returns>0 to 1.</returns>
    public float Share() => Next() * .5f + .5f;

    public float Between(float low, float high) => low + (high - low) * Share();
}
