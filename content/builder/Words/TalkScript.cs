using System.Text.RegularExpressions;

namespace Content.Words;

/// <summary>A talk as it is written: who talks on which occasion, and the page that follows.</summary>
public sealed record ScriptedTalk(Place Place, int Type, int Instructor, string Finish, List<TalkLine> Lines);

/// <summary>A label, a command or a spoken line; what a line does not have is empty.</summary>
public sealed record TalkLine(Place Place, string Speaker)
{
    public string Label { get; init; } = "";
    public string Command { get; init; } = "";
    public string[] Arguments { get; init; } = [];
    public string Text { get; init; } = "";
    public string Motion { get; init; } = "";
    public string Function { get; init; } = "";

    /// <summary>Is played, but never read.</summary>
    public bool IsHidden => Command == TalkScript.Hide;

    public bool IsSpoken => Text.Length > 0 && (Command.Length == 0 || IsHidden);
}

/// <summary>
/// Reads talks: "@talk type instructor page" begins one and "@speaker name" says whose name is shown from there on. Then come lines like
/// "[motion] text !function(arguments)", "*label" and "/Command arguments : text". A line that begins with ";" is a remark. Without a motion the
/// instructor stays as he is. "/HideMessageView" may have a spoken line behind it, which is heard and not shown.
/// </summary>
public static partial class TalkScript
{
    public const string Hide = "HideMessageView";

    public static List<ScriptedTalk> Read(string file, string text, IReadOnlyDictionary<int, string> names, Faults faults)
    {
        var talks = new List<ScriptedTalk>();
        string speaker = "";
        int number = 0;
        foreach (string raw in text.Split('\n'))
        {
            var place = new Place(file, ++number);
            string line = raw.Trim();
            if (line.Length == 0 || line[0] == ';') continue;
            if (line.StartsWith("@talk "))
            {
                string[] parts = line.Split(' ');
                if (parts.Length == 4 && int.TryParse(parts[1], out int type) && int.TryParse(parts[2], out int id) && names.ContainsKey(id))
                {
                    speaker = names[id];
                    talks.Add(new(place, type, id, parts[3], []));
                }
                else faults.Add(place, "a talk begins with \"@talk type instructor page\"");
            }
            else if (line.StartsWith("@speaker ")) speaker = line["@speaker ".Length..];
            else if (talks.Count == 0) faults.Add(place, "this line belongs to no talk");
            else if (Parse(line, new(place, speaker)) is { } parsed) talks[^1].Lines.Add(parsed);
            else faults.Add(place, "a spoken line reads \"[motion] text !function(arguments)\"; only the text must be there");
        }
        return talks;
    }

    static TalkLine? Parse(string line, TalkLine empty)
    {
        if (line[0] == '*') return empty with { Label = line };
        if (line.Split(' ')[0] == $"/{Hide}") return ParseSpoken(line[(Hide.Length + 1)..].Trim(), empty with { Command = Hide });
        if (line[0] == '/')
        {
            string[] halves = line[1..].Split(" : ", 2), words = halves[0].Split(' ');
            return empty with { Command = words[0], Arguments = words[1..], Text = halves.Length > 1 ? halves[1] : "" };
        }
        return ParseSpoken(line, empty) is { Text.Length: > 0 } spoken ? spoken : null;
    }

    static TalkLine? ParseSpoken(string line, TalkLine empty)
    {
        var match = SpokenLine().Match(line);
        if (!match.Success) return null;
        string arguments = match.Groups["arguments"].Value;
        return empty with
        {
            Motion = match.Groups["motion"].Value,
            Text = match.Groups["text"].Value,
            Function = match.Groups["function"].Value,
            Arguments = arguments.Length > 0 ? arguments.Split(',') : [],
        };
    }

    [GeneratedRegex(@"^(\[(?<motion>\w+)\])? ?(?<text>[^[]*?)((^| )!(?<function>\w+)(\((?<arguments>[^)]*)\))?)?$")]
    private static partial Regex SpokenLine();
}
