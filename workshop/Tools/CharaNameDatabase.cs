namespace Tavit;

/// <summary>What characters are called: in the game, and in Latin letters.</summary>
public sealed class CharaNameDatabase
{
    public sealed record Entry(string entryID, string japaneseName, string alphabetName);

    const string FileName = "CharaList.csv";
    public const string AssetPath = $"{ProjectPaths.CharaModelDirectory}/{FileName}";

    readonly Dictionary<string, Entry> entries = new(StringComparer.OrdinalIgnoreCase);

    public static string GetCharaDatabaseFilePath() => ProjectPaths.GetCharaModelSystemDirectory().AppendPath(FileName);

    public static CharaNameDatabase? LoadDefaultDatabase() => LoadFromCSVFile(GetCharaDatabaseFilePath());

    /// <param name="csvPath">A file, or what ships under its path in the project.</param>
    public static CharaNameDatabase? LoadFromCSVFile(string csvPath) => !File.Exists(csvPath) && GameAssets.Load<string>(csvPath) is { } shipped
        ? LoadFromCSVText(shipped) : LoadFromDatabase(SectionalDatabase.FromFile(csvPath));

    public static CharaNameDatabase? LoadFromCSVText(string csvText) => LoadFromDatabase(SectionalDatabase.FromText(csvText));

    public static CharaNameDatabase? LoadFromDatabase(SectionalDatabase? sourceData)
    {
        if (sourceData == null) return null;
        var database = new CharaNameDatabase();
        foreach (var entry in sourceData.GetRootSection()?.Entries ?? [])
            if (entry.Values.Count > 1) database.entries[entry.Name] = new(entry.Name, entry.Values[0], entry.Values[1]);
        return database;
    }

    /// <param name="id">Only its first two parts count: "abc_001_02" is "abc_001".</param>
    public Entry? FindEntryByID(string id) => entries.GetValueOrDefault(string.Join('_', id.Split('_').Take(2)));
}
