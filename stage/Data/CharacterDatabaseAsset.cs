namespace DALU2.Live;

/// <summary>All characters by number and name, for tools that have no game around them.</summary>
public sealed class CharacterDatabaseAsset : DataAsset
{
    public const string AssetPath = "Data/CharacterDatabaseAsset";

    public sealed class CharacterInfo
    {
        [Authored] public int CharacterId;
        /// <summary>As players read it, and in two spellings with Latin letters.</summary>
        [Authored] public string Name = "", EnglishName = "", EnglishName2 = "";
        [Authored] public string UnitName = "";
    }

    [Authored] List<CharacterInfo> _characterInfos = [];
    [Authored] List<string> _unitNames = [];

    public IReadOnlyList<CharacterInfo> CharacterInfos => _characterInfos;

    public IReadOnlyList<string> UnitNames => _unitNames;

    /// <returns>None when the game ships none.</returns>
    public static CharacterDatabaseAsset? LoadAsset() => Resources.Load<CharacterDatabaseAsset>(AssetPath);

    public CharacterInfo? GetCharacterInfo(int characterId) => _characterInfos.Find(info => info.CharacterId == characterId);

    public CharacterInfo? GetCharacterInfo(string characterName) =>
        _characterInfos.Find(info => Is(info.EnglishName, characterName) || Is(info.EnglishName2, characterName));

    static bool Is(string a, string b) => a.Equals(b, StringComparison.OrdinalIgnoreCase);
}
