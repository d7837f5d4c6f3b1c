using System.Globalization;
using System.Reflection;
using System.Text;
using MessagePack;

namespace Vemlo;

/// <summary>One field of a row type: how it is written to and read from the database file, and read from authored text.</summary>
public abstract class RowField<TRow>(PropertyInfo property)
{
    public string Name { get; } = property.Name;

    public Type Type { get; } = property.PropertyType;

    /// <summary>The name as it stands in the file.</summary>
    internal byte[] Key { get; } = Encoding.UTF8.GetBytes(property.Name);

    internal abstract void Write(ref MessagePackWriter writer, TRow row, MessagePackSerializerOptions options);

    internal abstract void Read(ref MessagePackReader reader, TRow row, MessagePackSerializerOptions options);

    /// <exception cref="FormatException">The text is no value of the field's type.</exception>
    internal abstract void Parse(string text, TRow row);
}

sealed class RowField<TRow, TValue>(PropertyInfo property) : RowField<TRow>(property)
{
    readonly Func<TRow, TValue> get = property.GetMethod!.CreateDelegate<Func<TRow, TValue>>();
    readonly Action<TRow, TValue> set = property.SetMethod!.CreateDelegate<Action<TRow, TValue>>();

    internal override void Write(ref MessagePackWriter writer, TRow row, MessagePackSerializerOptions options) =>
        options.Resolver.GetFormatterWithVerify<TValue>().Serialize(ref writer, get(row), options);

    internal override void Read(ref MessagePackReader reader, TRow row, MessagePackSerializerOptions options)
    {
        var value = options.Resolver.GetFormatterWithVerify<TValue>().Deserialize(ref reader, options);
        // Line breaks are written as \n, in the file as in authored text.
        set(row, value is string text ? (TValue)(object)text.Replace("\\n", "\n") : value);
    }

    internal override void Parse(string text, TRow row)
    {
        var type = Nullable.GetUnderlyingType(Type) ?? Type;
        object value = text switch
        {
            _ when type.IsEnum => Enum.TryParse(type, text, out object? member) && Enum.IsDefined(type, member)
                ? member
                : throw new FormatException($"\"{text}\" is none of {string.Join(", ", Enum.GetNames(type))}."),
            _ when type != typeof(bool) => Convert.ChangeType(text, type, CultureInfo.InvariantCulture),
            "yes" => true,
            "no" => false,
            _ => throw new FormatException($"\"{text}\" is neither yes nor no."),
        };
        set(row, (TValue)value);
    }
}
