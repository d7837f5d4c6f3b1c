namespace Oxel;

/// <summary>What a catalog file lists.</summary>
public sealed class CatalogData
{
    public List<CatalogItemData> items = [];
}

/// <summary>A location, the address under which it is known when it has none of its own, and its labels.</summary>
public sealed class CatalogItemData(string address, List<string>? labels, ResourceLocationData resourceLocation)
{
    public string address = address;
    public List<string>? labels = labels;
    public ResourceLocationData resourceLocation = resourceLocation;
}

/// <summary>Where a bundle lies on the content host and what it must be.</summary>
/// <param name="path">Without platform and hash.</param>
/// <param name="hash">32 lower-case hexadecimal digits.</param>
/// <param name="size">Bytes to download.</param>
public sealed record ResourceProviderOptionData(string path, string hash, uint crc, long size) : Engine.ILocationSizeData
{
    public bool HasValidHash => hash.Length == 32 && hash.All(char.IsAsciiHexDigit);

    public long ComputeSize(Engine.IResourceLocation location) => HasValidHash && Oxel.BundleCache.Contains(path, hash)
        || Engine.Web.FileOf(AssetBundleProviderSettings.UriBuilder.BuildUri(location)) != null ? 0 : size;
}
