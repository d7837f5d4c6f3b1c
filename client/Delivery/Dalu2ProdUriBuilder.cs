using Oxel;

namespace DALU2;

public interface IDalu2UriBuilder
{
    string Host { get; }

    string GetCatalogUri(string catalogName, string version);
}

/// <summary>The addresses of catalogs and bundles on the content host.</summary>
public sealed class Dalu2ProdUriBuilder(string host, string platform) : IDalu2UriBuilder, IUriBuilder
{
    public string Host { get; } = host.EndsWith('/') ? host : host + "/";

    public string GetCatalogUri(string catalogName, string version) => $"{Host}catalogs/{catalogName}.{platform}.catalog.{version}";

    public string BuildUri(IResourceLocation location) => location.Data is ResourceProviderOptionData data
        ? $"{Host}asset_bundles/{platform}/{data.path}.bundle.{data.hash}" : location.InternalId;
}
