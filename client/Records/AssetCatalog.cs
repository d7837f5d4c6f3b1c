using MessagePack;

namespace DALU2;

/// <summary>One asset catalog and its version.</summary>
[MessagePackObject]
public sealed class AssetCatalog
{
    [Key("name")] public string Name = null!;
    [Key("catalog_version")] public string CatalogVersion = null!;
}
