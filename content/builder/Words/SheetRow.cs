using System.Globalization;
using Vemlo;

namespace Content.Words;

/// <summary>A line of a table: cells by the names of their columns. What cannot be read is reported and gives the type's zero.</summary>
public sealed class SheetRow(Place place, string[] columns, string[] cells, Faults faults)
{
    public static List<SheetRow> ReadAll(string file, string text, Faults faults)
    {
        var lines = Csv.Parse(text, file);
        return [.. lines.Skip(1).Select(line => new SheetRow(new(file, line.Line), lines[0].Cells, line.Cells, faults))];
    }

    public Place Place => place;

    /// <exception cref="InvalidDataException">The table has no such column.</exception>
    public string this[string column] => Array.IndexOf(columns, column) is >= 0 and int index
        ? cells[index]
        : throw new InvalidDataException($"{place.File} has no column \"{column}\".");

    public bool Has(string column) => this[column].Length > 0;

    public int Number(string column)
    {
        if (int.TryParse(this[column], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int number)) return number;
        faults.Add(place, $"{column} is no whole number: \"{this[column]}\"");
        return 0;
    }

    public int? OptionalNumber(string column) => Has(column) ? Number(column) : null;

    public float Decimal(string column)
    {
        if (float.TryParse(this[column], NumberStyles.Float, CultureInfo.InvariantCulture, out float number)) return number;
        faults.Add(place, $"{column} is no number: \"{this[column]}\"");
        return 0;
    }

    public bool IsYes(string column)
    {
        faults.Unless(this[column] is "yes" or "no", place, $"{column} is neither yes nor no: \"{this[column]}\"");
        return this[column] == "yes";
    }

    /// <summary>One of an enumeration's names, in any case.</summary>
    public T Choice<T>(string column) where T : struct, Enum
    {
        string name = this[column];
        if (Enum.GetNames<T>().Contains(name, StringComparer.OrdinalIgnoreCase)) return Enum.Parse<T>(name, true);
        faults.Add(place, $"{column} is none of {string.Join(", ", Enum.GetNames<T>())}: \"{name}\"");
        return default;
    }
}
