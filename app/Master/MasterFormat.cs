using System.Buffers;
using MessagePack;
using MessagePack.Resolvers;
using Vemlo.Resolvers;

namespace Vemlo;

/// <summary>How the database file is packed. Reader and writer share it.</summary>
static class MasterFormat
{
    /// <summary>An LZ4 byte stands for 255 bytes at most.</summary>
    const long HighestRatio = 255;

    static readonly MessagePackSerializerOptions Standard = MessagePackSerializerOptions.Standard
        .WithCompression(MessagePackCompression.Lz4Block)
        .WithResolver(CompositeResolver.Create(GeneratedResolver.Instance, MasterTablesResolver.Instance, StandardResolver.Instance));

    /// <param name="resolver">Replaces the game's own.</param>
    public static MessagePackSerializerOptions Options(IFormatterResolver? resolver, bool internString = false)
    {
        resolver ??= Standard.Resolver;
        return Standard.WithResolver(internString ? new InterningResolver(resolver) : resolver);
    }

    /// <exception cref="MessagePackSerializationException">The block is damaged.</exception>
    public static TRow[] Read<TRow>(ReadOnlyMemory<byte> block, MessagePackSerializerOptions options)
    {
        try
        {
            // A damaged block can claim any length, which would be allocated before the first byte is unpacked.
            long length = ClaimedLength(block);
            if (length > block.Length * HighestRatio)
                throw new MessagePackSerializationException($"A packed block of {block.Length} bytes claims to hold {length}.");
            var rows = MessagePackSerializer.Deserialize<TRow[]?>(block, options);
            if (rows == null || rows.Contains(default))
                throw new MessagePackSerializationException($"A row of {typeof(TRow).Name} is missing.");
            return rows;
        }
        catch (Exception e) when (e is OverflowException or EndOfStreamException)
        {
            throw new MessagePackSerializationException("A block of the database is damaged.", e);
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
