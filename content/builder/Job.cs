using Engine;

namespace Content;

/// <summary>
/// One piece of the content: an asset pack made from some files. It is made again only when one of its sources changed.
/// </summary>
/// <param name="Name">Unique; also the name of the cached file. "cast/15", "songs/paper-rockets".</param>
/// <param name="Sources">Files and folders below the project's root that decide about the result, the generator's own code included.
/// A folder stands for everything in it.</param>
/// <param name="Make">Fills the pack. Jobs run side by side: no shared state, no clock, no unseeded randomness.</param>
/// <param name="Weight">A guess of the work in seconds; the heaviest jobs start first.</param>
public sealed record Job(string Name, string[] Sources, Action<AssetPack> Make, float Weight = 1);
