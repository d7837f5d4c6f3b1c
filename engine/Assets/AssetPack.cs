using System.IO.Hashing;
using System.Text;

namespace Engine;

/// <summary>
/// The one container for authored things: named entries with a type. Shipped resources, downloaded bundles and character sets are
/// all packs. Names use "/" between folders and carry no extension; a name may stand in a pack once for each type.
/// </summary>
/// <remarks>
/// The file: "VPK1", entry count, then for each entry its type, name, offset and length, then the bytes.
/// The same entries give the same bytes, whatever the order in which they were added. Equal data stands in the file once.
/// </remarks>
public sealed class AssetPack
{
    const uint Mark = 0x314B5056;
    readonly Dictionary<(string Name, AssetType Type), ReadOnlyMemory<byte>> entries = [];

    public IEnumerable<(string Name, AssetType Type)> Entries => entries.Keys;

    public void Add(string name, AssetType type, ReadOnlyMemory<byte> data)
    {
        if (!entries.TryAdd((name, type), data)) throw new ArgumentException($"The pack already holds a {type} named \"{name}\".");
    }

    public void AddText(string name, string text) => Add(name, AssetType.Text, Encoding.UTF8.GetBytes(text));

    public void AddMarkup(string name, string markup) => Add(name, AssetType.Markup, Encoding.UTF8.GetBytes(markup));

    public bool Contains(string name, AssetType type) => entries.ContainsKey((name, type));

    public bool TryGet(string name, AssetType type, out ReadOnlyMemory<byte> data) => entries.TryGetValue((name, type), out data);

    /// <exception cref="InvalidDataException">The bytes are no whole pack.</exception>
    public static AssetPack Read(ReadOnlyMemory<byte> file)
    {
        try
        {
            var pack = new AssetPack();
            var reader = new DataReader(file);
            if (reader.UInt32() != Mark) throw new InvalidDataException("This is no asset pack.");
            for (int count = reader.Int32(); count > 0; count--)
            {
                var type = (AssetType)reader.Byte();
                string name = reader.String();
                int offset = reader.Int32(), length = reader.Int32();
                pack.Add(name, type, file.Slice(offset, length));
            }
            return pack;
        }
        catch (Exception e) when (e is ArgumentException or EndOfStreamException)
        {
            throw new InvalidDataException("The asset pack is damaged.", e);
        }
    }

    public byte[] ToBytes()
    {
        var sorted = entries.OrderBy(e => e.Key.Name, StringComparer.Ordinal).ThenBy(e => e.Key.Type).ToArray();
        int offset = 8 + sorted.Sum(e => 1 + DataWriter.SizeOf(e.Key.Name) + 8);
        var places = new Dictionary<UInt128, int>();
        var written = new List<ReadOnlyMemory<byte>>();
        var writer = new DataWriter();
        writer.Write(Mark);
        writer.Write(sorted.Length);
        foreach (var ((name, type), data) in sorted)
        {
            var hash = XxHash128.HashToUInt128(data.Span);
            if (!places.TryGetValue(hash, out int place))
            {
                places[hash] = place = offset;
                written.Add(data);
                offset += data.Length;
            }
            writer.Write((byte)type);
            writer.Write(name);
            writer.Write(place);
            writer.Write(data.Length);
        }
        foreach (var data in written) writer.Write(data.Span);
        return writer.ToArray();
    }

    /// <summary>A 128-bit hash of a file's content as 32 lower-case hexadecimal digits; versions in catalogs come from it.</summary>
    public static string HashOf(ReadOnlySpan<byte> file) => Convert.ToHexStringLower(XxHash128.Hash(file));
}
