namespace DALU2;

/// <summary>One asset catalog and its version.</summary>
public sealed class AssetCatalog
{
    public string Name = "";
    public string CatalogVersion = "";
}
