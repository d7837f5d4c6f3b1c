/*
 * Encodes a list of bundles and their addresses as one compressed MessagePack document. Write
 * numbers each text through Table while it fills a separate buffer with locations, then writes the
 * finished text tables and appends that buffer. The result is wrapped in a RawDocument, whose
 * formatter passes the bytes on unchanged, so that the serializer adds nothing but compression.
 */
using System.Buffers;
using MessagePack;
using Oxel;

namespace Content.Delivery;

/// <summary>Writes a catalog of bundles as the game reads it: tables of texts, then entries that name them by number.</summary>
static class CatalogWriter
{
    const string AssetProvider = "Oxel.BundledAssetProvider", BundleProvider = "Oxel.AssetBundleProvider";

    static readonly MessagePackSerializerOptions Compressed =
        MessagePackSerializerOptions.Standard.WithCompression(MessagePackCompression.Lz4BlockArray);

    public static byte[] Write(IReadOnlyList<(ResourceProviderOptionData Data, IReadOnlyList<string> Addresses)> bundles)
    {
        var ids = new Table();
        var buffer = new ArrayBufferWriter<byte>();
        var writer = new MessagePackWriter(buffer);
        // Entries first, since they fill the table of ids that stands before them.
        var entries = new ArrayBufferWriter<byte>();
        var body = new MessagePackWriter(entries);
        // Each bundle has a location of its own besides those of its addresses. Two bundles with
        // three and one addresses make 2 + 4 = 6 locations, and 6 - 2 = 4 items in the array after
        // them.
        int count = bundles.Sum(b => 1 + b.Addresses.Count);
        body.WriteArrayHeader(count);
        foreach (var (data, addresses) in bundles)
        {
            uint bundle = ids[data.path];
            WriteLocation(ref body, bundle, 1, null, data);
            foreach (string address in addresses) WriteLocation(ref body, ids[address], 0, bundle, null);
        }
        body.WriteArrayHeader(count - bundles.Count);
        foreach (string address in bundles.SelectMany(b => b.Addresses))
        {
            body.WriteArrayHeader(1);
            body.Write(ids[address]);
        }
        // Without this the last bytes could still be missing from the buffer when it is copied
        // below.
        body.Flush();

        // Six of the eight elements are written here one by one; the other two are the arrays that
        // the raw entries bring along.
        writer.WriteArrayHeader(8);
        writer.Write(2);
        WriteTexts(ref writer, ids.Texts);
        WriteTexts(ref writer, [AssetProvider, BundleProvider]);
        WriteTexts(ref writer, []);
        WriteTexts(ref writer, [typeof(ResourceProviderOptionData).Assembly.GetName().Name!]);
        WriteTexts(ref writer, [typeof(ResourceProviderOptionData).FullName!]);
        writer.WriteRaw(entries.WrittenSpan);
        writer.Flush();
        // Going through the serializer is what applies the compression, which the writers above
        // don't do.
        return MessagePackSerializer.Serialize(new RawDocument(buffer.WrittenMemory), Compressed.WithResolver(RawDocumentFormatter.Instance));
    }

    /// <summary>
    /// The provider is an index into the list of providers: 0 for an asset, 1 for a bundle. An
    /// asset names its bundle as its one dependency and has five fields; a bundle has nil there and
    /// its data as a sixth.
    /// </summary>
    static void WriteLocation(ref MessagePackWriter writer, uint key, int provider, uint? dependency, ResourceProviderOptionData? data)
    {
        writer.WriteArrayHeader(data == null ? 5 : 6);
        writer.Write(key);
        writer.WriteNil();
        writer.Write(provider);
        writer.WriteNil();
        if (dependency is { } bundle)
        {
            writer.WriteArrayHeader(1);
            writer.Write(bundle);
        }
        else writer.WriteNil();
        if (data == null) return;
        writer.WriteArrayHeader(3);
        writer.Write(0);
        writer.Write(0);
        ResourceProviderOptionDataFormatter.Instance.Serialize(ref writer, data, Compressed);
    }

    static void WriteTexts(ref MessagePackWriter writer, IReadOnlyList<string> texts)
    {
        writer.WriteArrayHeader(texts.Count);
        foreach (string text in texts) writer.Write(text);
    }

    sealed class Table
    {
        readonly Dictionary<string, uint> numbers = [];

        public List<string> Texts { get; } = [];

        /// <summary>
        /// A text's number is its index in Texts, given when it is first asked for: "a", "b", "a"
        /// yield 0, 1, 0. Texts must therefore only ever grow at its end.
        /// </summary>
        public uint this[string text]
        {
            get
            {
                if (numbers.TryGetValue(text, out uint number)) return number;
                Texts.Add(text);
                return numbers[text] = (uint)Texts.Count - 1;
            }
        }
    }
}

/// <summary>A finished document that only has to be compressed.</summary>
readonly record struct RawDocument(ReadOnlyMemory<byte> Bytes);

sealed class RawDocumentFormatter : IFormatterResolver, MessagePack.Formatters.IMessagePackFormatter<RawDocument>
{
    public static readonly RawDocumentFormatter Instance = new();

    /// <summary>
    /// The cast gives null for every type but RawDocument, so this resolver serves nothing else.
    /// </summary>
    public MessagePack.Formatters.IMessagePackFormatter<T>? GetFormatter<T>() => this as MessagePack.Formatters.IMessagePackFormatter<T>;

    public void Serialize(ref MessagePackWriter writer, RawDocument value, MessagePackSerializerOptions options) => writer.WriteRaw(value.Bytes.Span);

    public RawDocument Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options) => throw new NotSupportedException();
}
