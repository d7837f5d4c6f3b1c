/*
 * Reads characters from two CSV tables into records keyed by id and lets tools find them by any of
 * their search tokens. Loading goes through Read for the main table and then the extra one, whose
 * records replace those of the same id. The variant with costumes then runs over the character
 * names of game paths and costume database, takes or makes a record for each and gives it the
 * costume names as tokens. TryToMatchToken searches the merged token list and leaves the reason
 * for the hit in LastMatchingToken.
 */
using Tavit.Costumes;

namespace Tavit;

/// <summary>A character as tools list and find him: by name, reading, group, clothes and costumes.</summary>
public sealed class CharacterInfoRecord
{
    public const string TablePath = "Assets/HM/Viewer/Core/Data/CharaInfo.csv";
    const string ExtraTablePath = "Assets/HM/Viewer/Core/Data/ExtraCharaInfo.csv";
    /// <summary>What follows them are search tokens.</summary>
    const int FixedCells = 4;

    readonly string[] searchTokens;
    List<string> allSearchTokens = [];

    public CharacterInfoRecord(string id) : this(id, id, id, "", []) { }

    public CharacterInfoRecord(string id, string displayName, string reading, string unit, IEnumerable<string> searchTokens)
    {
        (Id, DisplayName, Reading, Unit, this.searchTokens) = (id, displayName, reading, unit, [.. searchTokens]);
        // Fills the merged list at once, so a record can be found by its fixed texts before
        // costumes are set.
        SetDynamicSearchTokens([]);
    }

    public string Id { get; }

    public string DisplayName { get; }

    public string Reading { get; }

    public string Unit { get; }

    /// <summary>Why he was found last; empty when he wasn't.</summary>
    public string LastMatchingToken { get; set; } = "";

    /// <summary>
    /// SetDynamicSearchTokens puts a new list in place of the old, so a list fetched earlier
    /// doesn't show later tokens.
    /// </summary>
    public IReadOnlyList<string> GetAllSearchTokens() => allSearchTokens;

    /// <summary>What no table says: his costumes.</summary>
    public void SetDynamicSearchTokens(IEnumerable<string> newTokens) => allSearchTokens =
        [.. new[] { Id, DisplayName, Reading, Unit }.Concat(searchTokens).Concat(newTokens).Distinct(StringComparer.CurrentCultureIgnoreCase)];

    /// <summary>
    /// The first hit in list order counts: id, name, reading and unit come before table tokens, and
    /// costumes last. A failed search clears the token of an earlier one.
    /// </summary>
    public bool TryToMatchToken(string subToken, StringComparison comparison)
    {
        string? match = allSearchTokens.Find(token => token.Contains(subToken, comparison));
        LastMatchingToken = match ?? "";
        return match != null;
    }

    public static Dictionary<string, CharacterInfoRecord> LoadDefaultDatabase()
    {
        var records = Read(TablePath);
        // The whole record is replaced, not just its filled cells, so an extra row must repeat
        // what should be kept.
        foreach (var (id, record) in Read(ExtraTablePath)) records[id] = record;
        return records;
    }

    /// <summary>With each character's costumes among its tokens, also for characters that no table describes.</summary>
    public static Dictionary<string, CharacterInfoRecord> LoadDefaultDatabaseWithCostumes()
    {
        var records = LoadDefaultDatabase();
        var costumes = CostumeLocationDatabase.LoadDefaultDatabase();
        foreach (string name in GamePathUtil.GetCharacterNames().Union(costumes?.GetAllCharacterNames() ?? []))
        {
            var record = FindRecord(records, name);
            record.SetDynamicSearchTokens(ViewerCostumeLister.GetCostumeNames(costumes, name));
            // Needed for a name without a table row: FindRecord makes its record but doesn't store
            // it.
            records[record.Id] = record;
        }
        return records;
    }

    public static CharacterInfoRecord FindRecord(IReadOnlyDictionary<string, CharacterInfoRecord> map, string id) => map.GetValueOrDefault(id) ?? new(id);

    /// <exception cref="ArgumentException">A character stands there twice.</exception>
    static Dictionary<string, CharacterInfoRecord> Read(string table) => GameAssets.Load<string>(table) is not { } text ? []
        : CSVUtilities.ReadCSVText(text).Skip(1).Where(row => row.Count >= FixedCells)
            .Select(row => new CharacterInfoRecord(row[0], row[1], row[2], row[3], row.Skip(FixedCells))).ToDictionary(record => record.Id);
}
