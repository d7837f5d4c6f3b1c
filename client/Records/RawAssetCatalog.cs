using MessagePack;

namespace DALU2;

/// <summary>Version and size of every downloadable file, by its name with extension.</summary>
[MessagePackObject]
public sealed class RawAssetCatalog
{
    [Key(0)] public Dictionary<string, RawAssetInfo?>? Catalog;

    /// <exception cref="KeyNotFoundException">The catalog has no such file.</exception>
    public RawAssetInfo GetInfo(string key) => Find(key) ?? throw new KeyNotFoundException($"The catalog has no file \"{key}\".");

    public RawAssetInfo? Find(string key) => Catalog?.GetValueOrDefault(key);
}

[MessagePackObject]
public sealed class RawAssetInfo
{
    [Key(0)] public string Version = null!;
    /// <summary>Bytes.</summary>
    [Key(1)] public int Size;
}

/// <summary>Names the catalog to fetch.</summary>
[MessagePackObject]
public sealed class RawAssetCatalogVersion
{
    [Key("catalog_version")] public string? Version;
}
