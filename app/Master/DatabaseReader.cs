using MessagePack;

namespace Vemlo;

/// <summary>Takes the tables out of a database file, whose form <see cref="MemoryDatabase"/> describes.</summary>
sealed class DatabaseReader
{
    /// <summary>An LZ4 byte stands for 255 bytes at most.</summary>
    const long HighestRatio = 255;

    readonly Dictionary<string, ReadOnlyMemory<byte>> blocks = [];
    readonly MessagePackSerializerOptions options;

    /// <exception cref="MessagePackSerializationException">The file is damaged.</exception>
    /// <exception cref="ArgumentOutOfRangeException">The file ends before one of its tables.</exception>
    public DatabaseReader(ReadOnlyMemory<byte> file, MessagePackSerializerOptions options)
    {
        this.options = options;
        try
        {
            var reader = new MessagePackReader(file);
            var places = new (string Table, int Offset, int Length)[reader.ReadMapHeader()];
            for (int i = 0; i < places.Length; i++)
            {
                string table = reader.ReadString() ?? "";
                if (reader.ReadArrayHeader() != 2) throw new MessagePackSerializationException($"The place of \"{table}\" isn't two numbers.");
                places[i] = (table, reader.ReadInt32(), reader.ReadInt32());
            }
            var body = file[(int)reader.Consumed..];
            foreach (var (table, offset, length) in places) blocks[table] = body.Slice(offset, length);
        }
        catch (Exception e) when (e is OverflowException or EndOfStreamException)
        {
            throw new MessagePackSerializationException("The list of tables is damaged.", e);
        }
    }

    /// <summary>All rows of a table; none when the file doesn't have it.</summary>
    /// <exception cref="MessagePackSerializationException">The table is damaged.</exception>
    public TRow[] Rows<TRow>() where TRow : class
    {
        if (!blocks.TryGetValue(RowSchema<TRow>.TableName, out var block)) return [];
        try
        {
            // A damaged block can claim any length, which would be allocated before the first byte is unpacked.
            long length = ClaimedLength(block);
            if (length > block.Length * HighestRatio)
                throw new MessagePackSerializationException($"A packed block of {block.Length} bytes claims to hold {length}.");
            var rows = MessagePackSerializer.Deserialize<TRow[]?>(block, options);
            if (rows == null || rows.Contains(null))
                throw new MessagePackSerializationException($"A row of {typeof(TRow).Name} is missing.");
            return rows;
        }
        catch (Exception e) when (e is OverflowException or EndOfStreamException)
        {
            throw new MessagePackSerializationException($"The table of {typeof(TRow).Name} is damaged.", e);
        }
    }

    /// <summary>What a packed block says it holds; 0 for a plain one.</summary>
    static long ClaimedLength(ReadOnlyMemory<byte> block)
    {
        var reader = new MessagePackReader(block);
        bool isParts = reader.NextMessagePackType == MessagePackType.Array && reader.ReadArrayHeader() > 0;
        if (reader.End || reader.NextMessagePackType != MessagePackType.Extension) return 0;
        var lengths = new MessagePackReader(reader.ReadRaw(reader.ReadExtensionFormatHeader().Length));
        long length = 0;
        do length += lengths.ReadUInt32();
        while (isParts && !lengths.End);
        return length;
    }
}
