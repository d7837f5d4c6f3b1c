namespace Tavit;

/// <summary>What a tool calls things for those who use it.</summary>
public interface ILocalizer
{
    string this[string key] { get; }

    /// <summary>A key and its text stand in each line; of two with one key the later one counts.</summary>
    void AddEntriesFromText(string sourceText, char separator);
}

/// <summary>For authors who need a thing's name in the content.</summary>
public sealed class NullLocalizer : ILocalizer
{
    public string this[string key] => key;

    public void AddEntriesFromText(string sourceText, char separator) { }
}

public sealed class LocalizationMap : ILocalizer
{
    readonly Dictionary<string, string> map = [];

    /// <summary>A word that is missing shows as "&lt;key&gt;".</summary>
    public string this[string key] => map.TryGetValue(key, out string? text) ? text : $"<{key}>";

    public static LocalizationMap ParseFromText(string sourceText, char separator)
    {
        var words = new LocalizationMap();
        words.AddEntriesFromText(sourceText, separator);
        return words;
    }

    public void AddEntriesFromText(string sourceText, char separator)
    {
        foreach (string line in sourceText.Split('\r', '\n'))
            if (line.Split(separator, 2, StringSplitOptions.TrimEntries) is [not "" and var key, not "" and var text]) map[key] = text;
    }
}
