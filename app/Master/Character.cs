namespace Vemlo;

/// <summary>An instructor.</summary>
/// <param name="KanaName">How the name is read.</param>
/// <param name="CV">The voice's owner.</param>
/// <param name="MuscleCoin">The price in the shop.</param>
/// <param name="AssetAddress">Where the model lies.</param>
[MasterTable("characters")]
public sealed record Character(
    int Id = 0,
    string? Name = null,
    string? KanaName = null,
    string? CV = null,
    string? Description = null,
    int MuscleCoin = 0,
    string? AssetAddress = null,
    string? AlphabetFirstName = null,
    int OrderNum = 0);
