using System.Text.RegularExpressions;

namespace Tests.App.Stage;

/// <summary>What is known of songs without playing them.</summary>
static partial class ShowTexts
{
    /// <summary>Numbers of all songs that have a show.</summary>
    public static long[] Songs { get; } = [.. File.ReadLines(global::Content.Repository.PathOf("content/shows/songs.txt"))
        .Select(line => Number().Match(line)).Where(match => match.Success).Select(match => long.Parse(match.Groups[1].Value))];

    [GeneratedRegex(@"^show (\d+)")]
    private static partial Regex Number();
}
