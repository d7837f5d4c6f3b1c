using MessagePack;

namespace DALU2;

/// <summary>Version and size of every downloadable file, by its name with extension.</summary>
public sealed class RawAssetCatalog(Dictionary<string, RawAssetInfo>? catalog)
{
    public Dictionary<string, RawAssetInfo>? Catalog { get; } = catalog;

    /// <exception cref="KeyNotFoundException">The catalog has no such file.</exception>
    public RawAssetInfo GetInfo(string key) => Catalog != null && Catalog.TryGetValue(key, out var info) ? info
        : throw new KeyNotFoundException($"The catalog has no file \"{key}\".");

    /// <summary>An array whose first element is the map; newer writers may add more.</summary>
    /// <exception cref="MessagePackSerializationException">The bytes are no catalog.</exception>
    public static RawAssetCatalog? Read(ReadOnlyMemory<byte> bytes)
    {
        var reader = new MessagePackReader(bytes);
        if (reader.TryReadNil()) return null;
        if (reader.ReadArrayHeader() == 0 || reader.TryReadNil()) return new(null);
        int count = reader.ReadMapHeader();
        var catalog = new Dictionary<string, RawAssetInfo>(count);
        for (; count > 0; count--)
        {
            string name = reader.ReadString() ?? "";
            int fields = reader.ReadArrayHeader();
            string version = fields > 0 ? reader.ReadString() ?? "" : "";
            int size = fields > 1 ? reader.ReadInt32() : 0;
            for (int i = 2; i < fields; i++) reader.Skip();
            catalog[name] = new(version, size);
        }
        return new(catalog);
    }
}

/// <param name="Size">Bytes.</param>
public readonly record struct RawAssetInfo(string Version, int Size);
