using System.Buffers;
using MessagePack;
using MessagePack.Formatters;

namespace Vemlo;

/// <summary>
/// Writes a row as a map from the names of its fields to their values, in the order of the declaration. Reading takes the entries in
/// any order, skips what the row doesn't know and leaves what is missing at its default.
/// </summary>
public sealed class RowFormatter<TRow> : IMessagePackFormatter<TRow?> where TRow : class
{
    readonly RowField<TRow>[] fields = RowSchema<TRow>.All;

    public void Serialize(ref MessagePackWriter writer, TRow? value, MessagePackSerializerOptions options)
    {
        if (value == null)
        {
            writer.WriteNil();
            return;
        }
        writer.WriteMapHeader(fields.Length);
        foreach (var field in fields)
        {
            writer.WriteString(field.Key);
            field.Write(ref writer, value, options);
        }
    }

    public TRow? Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        if (reader.TryReadNil()) return null;
        options.Security.DepthStep(ref reader);
        var row = RowSchema<TRow>.New();
        int count = reader.ReadMapHeader();
        for (int i = 0; i < count; i++)
        {
            // A key can lie across two pieces of memory; only then it has to be copied.
            var key = reader.TryReadStringSpan(out var inPlace) ? inPlace : (reader.ReadStringSequence() ?? default).ToArray();
            if (Find(key, i) is { } field) field.Read(ref reader, row, options);
            else reader.Skip();
        }
        reader.Depth--;
        return row;
    }

    /// <param name="expected">Where the field stands in files that we wrote.</param>
    RowField<TRow>? Find(ReadOnlySpan<byte> key, int expected)
    {
        if (expected < fields.Length && key.SequenceEqual(fields[expected].Key)) return fields[expected];
        foreach (var field in fields)
            if (key.SequenceEqual(field.Key)) return field;
        return null;
    }
}
