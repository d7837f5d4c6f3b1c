namespace Vemlo;

/// <summary>
/// Tables as people write them: a line of column names, then a line for each row. Texts with commas, quotes or line breaks stand in
/// quotes, and a quote inside is doubled. Empty lines don't count.
/// </summary>
public static class Csv
{
    /// <summary>Reads the rows of a master table, whose columns are named after the fields. Fields without a column, and empty cells,
    /// stay unset; flags are "yes" or "no".</summary>
    /// <param name="path">Stands in the messages.</param>
    /// <exception cref="FormatException">Names file and line.</exception>
    public static TRow[] Read<TRow>(string text, string path) where TRow : class
    {
        var lines = Parse(text, path);
        if (lines.Count == 0) return [];
        var fields = lines[0].Cells.Select(name => RowSchema<TRow>.Fields.FirstOrDefault(f => f.Name == name)
            ?? throw new FormatException($"{path}({lines[0].Line}): {typeof(TRow).Name} has no field \"{name}\".")).ToArray();
        return [.. lines.Skip(1).Select(line => Row(line.Line, line.Cells))];

        TRow Row(int line, string[] cells)
        {
            var row = RowSchema<TRow>.New();
            for (int i = 0; i < cells.Length; i++)
            {
                try
                {
                    if (cells[i] != "") fields[i].Parse(cells[i], row);
                }
                catch (Exception e) when (e is FormatException or OverflowException)
                {
                    throw new FormatException($"{path}({line}): {fields[i].Name}: {e.Message}", e);
                }
            }
            return row;
        }
    }

    /// <summary>Splits a table into its cells. The first line holds the names of the columns.</summary>
    /// <exception cref="FormatException">A line has more or fewer cells than the first, or a quote stays open.</exception>
    public static List<(int Line, string[] Cells)> Parse(string text, string path)
    {
        var lines = new List<(int Line, string[] Cells)>();
        var rows = new RowReader(new StringReader(text), ",");
        while (!rows.IsAtEnd)
        {
            int line = rows.Line;
            string[] cells = [.. rows.Read()];
            if (rows.IsQuoteOpen) throw new FormatException($"{path}({line}): A quote stays open.");
            if (cells.Length == 0) continue;
            if (lines.Count > 0 && cells.Length != lines[0].Cells.Length)
                throw new FormatException($"{path}({line}): There are {cells.Length} cells, but {lines[0].Cells.Length} columns.");
            lines.Add((line, cells));
        }
        return lines;
    }
}
