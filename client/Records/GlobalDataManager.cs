namespace DALU2;

/// <summary>What the whole library shares once a game server has sent it.</summary>
public sealed class GlobalDataManager
{
    public static GlobalDataManager Instance { get; } = new();

    /// <summary>By their ids.</summary>
    public Dictionary<long, Character> Characters { get; } = [];
}
