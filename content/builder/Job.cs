namespace Content;

/// <summary>
/// One piece of the content: an asset pack made from some files. It is made again only when one of its sources changed.
/// </summary>
/// <param name="Name">Unique; also the name of the cached file. "cast/15", "songs/paper-rockets".</param>
/// <param name="Sources">Files and folders below the project's root that decide about the result, the generator's own code included.
/// A folder stands for everything in it.</param>
/// <param name="Make">Fills the pack. Jobs run side by side: no shared state, no clock, no unseeded randomness.</param>
/// <param name="Weight">A guess of the work in seconds; the heaviest jobs start first.</param>
public sealed record Job(string Name, string[] Sources, Action<AssetPack> Make, float Weight = 1)
{
    /// <summary>A job that is made from what others made.</summary>
    /// <param name="needs">Their names.</param>
    /// <param name="make">Gets their packs by name.</param>
    public Job(string name, string[] sources, string[] needs, Action<AssetPack, IReadOnlyDictionary<string, AssetPack>> make, float weight = 1)
        : this(name, sources, static _ => { }, weight) => (Needs, MakeFrom) = (needs, make);

    public string[] Needs { get; } = [];

    public Action<AssetPack, IReadOnlyDictionary<string, AssetPack>>? MakeFrom { get; }

    /// <summary>Where the pack goes; most are only material for other jobs.</summary>
    public Destination Destination { get; init; }

    /// <summary>On the content host: a bundle's path without ending, or a sound file's name with ending. Otherwise the job's name.</summary>
    public string Path { get => path ?? Name; init => path = value; }

    readonly string? path;
}

public enum Destination
{
    /// <summary>Read by other jobs only.</summary>
    Workshop,
    /// <summary>Its assets ship with the game.</summary>
    Game,
    /// <summary>The pack is a bundle on the content host; each asset's name is its address.</summary>
    Bundle,
    /// <summary>The pack is a sound bank on the content host.</summary>
    Audio,
    /// <summary>The pack is a film on the content host.</summary>
    Movie,
}
