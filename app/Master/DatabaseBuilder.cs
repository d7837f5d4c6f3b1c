using System.Buffers;
using MessagePack;

namespace Vemlo;

/// <summary>Writes a database file, table by table. See <see cref="MemoryDatabase"/> for its form.</summary>
/// <param name="resolver">Replaces the game's own way to write rows.</param>
public sealed class DatabaseBuilder(IFormatterResolver? resolver = null)
{
    readonly MessagePackSerializerOptions options = MasterFormat.Options(resolver);
    readonly ArrayBufferWriter<byte> body = new();
    readonly List<(string Table, int Offset, int Length)> header = [];

    /// <summary>Adds a whole table; its rows may come in any order.</summary>
    /// <param name="dataSource">Null adds nothing, so that the table can still come later.</param>
    /// <exception cref="InvalidOperationException">The table is in the file already.</exception>
    public DatabaseBuilder Append<TRow>(IEnumerable<TRow>? dataSource) where TRow : class
    {
        string table = RowSchema<TRow>.TableName;
        if (header.Any(entry => entry.Table == table))
            throw new InvalidOperationException($"The table \"{table}\" of {typeof(TRow).FullName} is in the database already.");
        if (dataSource == null) return this;
        // Written whole before it is added: rows that can't be written leave no trace.
        byte[] block = MessagePackSerializer.Serialize(dataSource.OrderBy(RowSchema<TRow>.IdOf).ToArray(), options);
        header.Add((table, body.WrittenCount, block.Length));
        body.Write(block);
        return this;
    }

    public byte[] Build()
    {
        var file = new ArrayBufferWriter<byte>(body.WrittenCount + 512);
        var writer = new MessagePackWriter(file);
        writer.WriteMapHeader(header.Count);
        foreach (var (table, offset, length) in header)
        {
            writer.Write(table);
            writer.WriteArrayHeader(2);
            writer.Write(offset);
            writer.Write(length);
        }
        writer.Flush();
        file.Write(body.WrittenSpan);
        return file.WrittenSpan.ToArray();
    }

    public void WriteToStream(Stream stream) => stream.Write(Build());
}
