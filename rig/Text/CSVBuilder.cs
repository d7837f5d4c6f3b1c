using System.Globalization;
using System.Text;

namespace Tavit;

/// <summary>Writes tables that <see cref="TextRecordParsing"/> and spreadsheets read.</summary>
public sealed class CSVBuilder
{
    readonly StringBuilder builder = new();
    string currentSeparator = "";

    public CSVBuilder Append(string? item)
    {
        builder.Append(currentSeparator).Append(CSVUtilities.BuildCSVItem(item ?? ""));
        currentSeparator = ",";
        return this;
    }

    /// <summary>Numbers, yes and no take one cell, vectors three, places ten: the parent's name, position, angles and scale. Lists take one
    /// for each item.</summary>
    public CSVBuilder Append(object value) => value switch
    {
        string text => Append(text),
        // No "-0" in a table.
        float number => Append((number + 0).ToString("G7", CultureInfo.InvariantCulture)),
        Vector3 v => Append((object)v.X).Append((object)v.Y).Append((object)v.Z),
        Transform place => Append(place.Parent?.Name).Append((object)place.LocalPosition).Append((object)place.LocalAngles).Append((object)place.LocalScale),
        IEnumerable<string> items => items.Aggregate(this, static (row, item) => row.Append(item)),
        _ => Append(Convert.ToString(value, CultureInfo.InvariantCulture)),
    };

    public CSVBuilder AppendLine()
    {
        builder.AppendLine();
        currentSeparator = "";
        return this;
    }

    public CSVBuilder AppendSection(string name) => AppendLine().Append($"[{name}]").AppendLine();

    public override string ToString() => builder.ToString();
}
