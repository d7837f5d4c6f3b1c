namespace Tavit;

public static class CSVUtilities
{
    public const string DefaultSeparators = ",\t";
    /// <summary>Spreadsheets like to write thousands of them below a table.</summary>
    const int MostBlankRows = 100;

    /// <summary>All rows that have cells, up to the end or to a hundred blank ones in a row. Cells are as they stand there.</summary>
    public static List<List<string>> ReadCSVText(string sourceText, string separatorCharacters = DefaultSeparators)
    {
        var table = new List<List<string>>();
        var rows = new RowReader(new StringReader(sourceText), separatorCharacters);
        for (int blank = 0; !rows.IsAtEnd && blank < MostBlankRows;)
        {
            var row = rows.Read();
            blank = row.Count == 0 ? blank + 1 : 0;
            if (row.Count > 0) table.Add(row);
        }
        return table;
    }

    /// <summary>In quotes where it needs them.</summary>
    public static string BuildCSVItem(string source, string separatorCharacters = DefaultSeparators) =>
        source.AsSpan().ContainsAny("\"\r\n") || source.AsSpan().ContainsAny(separatorCharacters) ? $"\"{source.Replace("\"", "\"\"")}\"" : source;
}
