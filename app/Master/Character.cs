namespace Vemlo;

/// <summary>An instructor.</summary>
/// <param name="KanaName">How the name is read.</param>
/// <param name="CV">Who lends him his voice.</param>
/// <param name="MuscleCoin">His price in the shop.</param>
/// <param name="AssetAddress">Where his model lies.</param>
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
