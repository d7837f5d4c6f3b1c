using System.Globalization;
using System.Text;

namespace Tavit;

/// <summary>Writes tables that <see cref="TextRecordParsing"/> and spreadsheets read.</summary>
public sealed class CSVBuilder(char separatorCharacter = ',')
{
    readonly StringBuilder builder = new();
    string currentSeparator = "";

    public CSVBuilder Append(string? item)
    {
        builder.Append(currentSeparator).Append(CSVUtilities.BuildCSVItem(item ?? ""));
        currentSeparator = $"{separatorCharacter}";
        return this;
    }

    /// <summary>
    /// Numbers, yes and no take one cell, vectors, turns and colours one for each part, places ten: the parent's name, position, angles and
    /// scale. Lists take one for each item. An object's name is followed by the number of its components, and by each one's type and fields.
    /// </summary>
    public CSVBuilder Append(object value) => value switch
    {
        string text => Append(text),
        // No "-0" in a table, and 0.00001 as people write it.
        float number => Append((number + 0).ToString(MathF.Abs(number) is >= 1e-5f and < 1e-4f ? "0.###########" : "G7", CultureInfo.InvariantCulture)),
        Vector2 v => Append((object)v.X).Append((object)v.Y),
        Vector3 v => Append((object)v.X).Append((object)v.Y).Append((object)v.Z),
        Vector4 v => Append((object)v.AsVector3()).Append((object)v.W),
        Quaternion turn => Append((object)turn.AsVector4()),
        Color color => Append((object)color.Vector),
        Transform place => Append(place.Parent?.Name).Append((object)place.LocalPosition).Append((object)place.LocalAngles).Append((object)place.LocalScale),
        SceneObject owner => owner.Components.Aggregate(Append(owner.Name).Append((object)owner.Components.Count),
            static (row, component) => row.Append(component.GetType().FullName).AppendFields(component)),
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
