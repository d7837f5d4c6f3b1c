using System.Text;

namespace Tavit.Utility.Sorting;

/// <summary>Something with a title and the month in which it came out, for lists that begin with the newest.</summary>
/// <param name="Year">0 when it is unknown; less for what has none.</param>
/// <param name="Month">0 when only the year is known.</param>
/// <param name="SearchTokens">Other words by which it may be searched.</param>
public sealed record DatedItem(string Title, int Year, int Month, List<string> SearchTokens) : IComparable<DatedItem>
{
    public const string DefaultDanceDateListPath = "Assets/HM/Viewer/DanceViewer/Data/DanceDates.csv";

    public string GetDateString() => Year switch
    {
        < 0 => "その他",
        0 => "公開日不明",
        _ when Month != 0 => $"{Year}年 {Month}月",
        _ => $"{Year}年",
    };

    public override string ToString() => $"{Title} : Year: {Year} Month: {Month}";

    /// <summary>What has no date comes first, then the newest.</summary>
    public int CompareTo(DatedItem? other)
    {
        if (other == null) return 1;
        return Newest(Year, other.Year) is not 0 and var years ? years : Newest(Month, other.Month) is not 0 and var months ? months
            : string.Compare(Title, other.Title, StringComparison.OrdinalIgnoreCase);

        static int Newest(int a, int b) => a == b ? 0 : a == 0 ? -1 : b == 0 ? 1 : b.CompareTo(a);
    }

    /// <summary>A table of titles, years and months, by the titles. Letter case doesn't count.</summary>
    public static Dictionary<string, DatedItem> ReadDanceDateMap(string filePath)
    {
        var items = new Dictionary<string, DatedItem>(StringComparer.OrdinalIgnoreCase);
        foreach (var record in TextRecordParsing.ParseRecordsFromFile(filePath, Encoding.UTF8))
            if (record.GetString(0) is { Length: > 0 } title) items[title] = new(title, record.GetInt(1), record.GetInt(2), []);
        return items;
    }

    public static Dictionary<string, DatedItem> ReadDefaultDanceDateMap() => ReadDanceDateMap(DefaultDanceDateListPath.ToSystemPath());
}
