using System.Text;

namespace Tavit;

/// <summary>
/// Short texts that people write for tools: a name and its values in each line, below section names in square brackets. There are no quotes;
/// separators that follow each other count as one.
/// </summary>
public sealed class SectionalDatabase
{
    public const string DefaultSeparators = TextRecordParsing.DefaultSeparators;

    /// <summary>In the order of their first mention.</summary>
    OrderedDictionary<string, Section> sections = [];

    /// <summary>Empty when the text has a fault; the log names it.</summary>
    public static SectionalDatabase FromText(string? text, string separators = DefaultSeparators)
    {
        var database = new SectionalDatabase();
        database.ReadFromText(text, separators);
        return database;
    }

    /// <returns>False without a text, or when it has a fault.</returns>
    public bool ReadFromText(string? text, string separators = DefaultSeparators) => text != null && ReadFromTextReader(new StringReader(text), separators);

    public static SectionalDatabase? FromFile(string path, string separators = DefaultSeparators, Encoding? encoding = null)
    {
        var database = new SectionalDatabase();
        return database.ReadFile(path, separators, encoding) ? database : null;
    }

    public bool ReadFile(string path, string separators = DefaultSeparators, Encoding? encoding = null)
    {
        if (!File.Exists(path)) return false;
        try
        {
            using var reader = new StreamReader(path, encoding ?? Encoding.UTF8);
            return ReadFromTextReader(reader, separators);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error(e.Message);
            return false;
        }
    }

    /// <summary>Takes the place of what was read before, unless the name of a section has a fault.</summary>
    public bool ReadFromTextReader(TextReader reader, string separators)
    {
        var read = new OrderedDictionary<string, Section>();
        var section = read[""] = new("");
        while (reader.ReadLine()?.Trim() is { } line)
        {
            if (line == "" || TextRecordParsing.IsComment(line)) continue;
            if (line[0] == '[')
            {
                if (line[^1] != ']')
                {
                    Log.Error($"セクション定義が無効になってます： {line}");
                    return false;
                }
                string name = line[1..^1].Trim();
                read[name] = section = new(name);
            }
            else if (line.Split([.. separators], StringSplitOptions.RemoveEmptyEntries) is { Length: > 0 } items)
                section.Entries.Add(new(items[0].Trim(), items.Skip(1)));
        }
        sections = read;
        return true;
    }

    public string[] GetSectionNames() => [.. sections.Keys];

    public Section? GetSection(string name) => sections.GetValueOrDefault(name);

    /// <summary>What stands before the first section's name.</summary>
    public Section? GetRootSection() => GetSection("");

    public sealed class Section(string name)
    {
        public string Name { get; } = name;

        public List<SectionEntry> Entries { get; } = [];

        public SectionEntry? GetEntry(string entryName) => Entries.Find(entry => entry.Name == entryName);

        /// <returns>False when there is no such entry, or nothing behind its name.</returns>
        public bool TryGetString(string entryName, out string value)
        {
            string? first = GetEntry(entryName)?.Values.FirstOrDefault();
            value = first ?? "";
            return first != null;
        }

        public string GetString(string entryName, string defaultValue) => TryGetString(entryName, out string value) ? value : defaultValue;

        public int GetInt(string entryName, int defaultValue) => TextRecordParsing.TryParse(GetString(entryName, ""), out int number) ? number : defaultValue;

        public float GetFloat(string entryName, float defaultValue) =>
            TextRecordParsing.TryParse(GetString(entryName, ""), out float number) ? number : defaultValue;

        /// <summary>Everything but "0" and "false" means yes.</summary>
        public bool GetBool(string entryName, bool defaultValue) => GetEntry(entryName)?.Values.FirstOrDefault() is { } value
            ? value != "0" && !value.Equals("false", StringComparison.OrdinalIgnoreCase) : defaultValue;
    }

    /// <summary>A row with a name: its cells are counted from behind that.</summary>
    public sealed class SectionEntry(string name, IEnumerable<string> values) : TextRecordParsing.Record(values)
    {
        public string Name { get; } = name;

        public IReadOnlyList<string> Values => Items;

        public string ValuesToString(string separator) => string.Join(separator, Values);
    }
}
