using System.Text.RegularExpressions;

namespace Tavit;

public static class StringUtil
{
    /// <summary>Does the whole text fit the pattern? "*" stands for any characters, "?" for one; letter case doesn't count.</summary>
    public static bool GlobMatch(string stringToCheck, string pattern) => Regex.IsMatch(stringToCheck,
        $@"\A{Regex.Escape(pattern).Replace(@"\*", ".*").Replace(@"\?", ".")}\z",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant | RegexOptions.Singleline);

    public static string ReplaceIgnoreCase(string text, string oldString, string newString) =>
        text.Replace(oldString, newString, StringComparison.OrdinalIgnoreCase);

    public static string LineBreakLongString(string text, int charactersPerLine)
    {
        if (charactersPerLine < 1) throw new ArgumentOutOfRangeException(nameof(charactersPerLine), "Must be greater than 0");
        return string.Join('\n', text.Chunk(charactersPerLine).Select(line => new string(line)));
    }

    /// <summary>Lines that stand together, without the blank ones between them.</summary>
    public static List<List<string>> SplitOnEmptyLines(IEnumerable<string?> lines)
    {
        var groups = new List<List<string>>();
        bool isNew = true;
        foreach (string? line in lines)
        {
            bool isBlank = string.IsNullOrWhiteSpace(line);
            if (!isBlank && isNew) groups.Add([]);
            if (!isBlank) groups[^1].Add(line!);
            isNew = isBlank;
        }
        return groups;
    }
}
