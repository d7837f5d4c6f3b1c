namespace Vemlo;

/// <summary>Holds the game's master database.</summary>
public sealed class MasterManager
{
    /// <summary>Where the database lies among the shipped resources.</summary>
    public const string ResourcesPath = "Master/MasterTables";

    MemoryDatabase? database;

    MasterManager() { }

    public static MasterManager Instance { get; } = new();

    /// <exception cref="InvalidOperationException">It isn't loaded yet.</exception>
    public MemoryDatabase Database => database ?? throw new InvalidOperationException("The master database isn't loaded yet.");

    /// <summary>Loads the database. When that fails, the earlier one stays.</summary>
    /// <returns>True; failures are exceptions.</returns>
    public bool Initialize()
    {
        database = new(Resources.Load<byte[]>(ResourcesPath) ?? throw new FileNotFoundException($"The game ships no \"{ResourcesPath}\"."));
        return true;
    }
}
