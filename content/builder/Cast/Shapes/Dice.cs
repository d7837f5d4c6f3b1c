namespace Content.Cast;

/// <summary>Small irregularities that are the same in every build.</summary>
sealed class Dice(int seed)
{
    uint state = ((uint)seed + 1) * 2654435761;

    /// <summary>From -size to size.</summary>
    public float Throw(float size)
    {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return ((state >> 8) / 8388608f - 1) * size;
    }
}
