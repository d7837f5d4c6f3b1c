namespace Tavit.LipSyncPlaybackTest;

/// <summary>Reads one name from each line that isn't blank.</summary>
public static class SimpleListReader
{
    public static List<string> ReadItemsFromSourceText(string? sourceText) =>
        [.. (sourceText ?? "").Split('\r', '\n').Select(line => line.Trim()).Where(line => line != "")];
}
