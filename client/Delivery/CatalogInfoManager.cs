using System.Globalization;
using System.Text.Json;

namespace DALU2;

/// <summary>Asks the content host which catalogs this version of the game is to load, and whether it may still run.</summary>
public sealed class CatalogInfoManager
{
    public enum OsType { IOS = 1, Android = 2 }

    sealed record CatalogInfoResponse(string? requiredClientVersion, AssetCatalogInfo[]? assetCatalogs, FileCatalogInfo[]? audioCatalogs,
        FileCatalogInfo[]? movieCatalogs);

    sealed record AssetCatalogInfo(string name, string clientVersion, int osType, string catalogVersion);

    sealed record FileCatalogInfo(string clientVersion, string catalogVersion);

    /// <summary>The real document has a few lines; whatever is larger is something else.</summary>
    const long LargestDocument = 1 << 20;

    readonly string clientVersion;
    CatalogInfoResponse? response;

    public CatalogInfoManager(string clientVersion) => this.clientVersion = clientVersion;

    public static CatalogInfoManager Instance { get; private set; } = null!;

    public static void Initialize(string clientVersion) => Instance ??= new(clientVersion);

    /// <summary>Known after a load: the host wants a newer game than this one.</summary>
    public bool ClientUpdateRequired =>
        response?.requiredClientVersion is { Length: > 0 } required && Compare(clientVersion, required) < 0;

    public List<AssetCatalog> GetAssetCatalogs() => [.. (response?.assetCatalogs ?? [])
        .Where(c => c is { osType: (int)OsType.Android, name: not null, catalogVersion: not null } && Serves(c.clientVersion))
        .Select(c => new AssetCatalog { Name = c.name, CatalogVersion = c.catalogVersion })];

    public string? GetAudioCatalogVersion() => VersionIn(response?.audioCatalogs);

    /// <summary>None when the host has no films.</summary>
    public string? GetMovieCatalogVersion() => VersionIn(response?.movieCatalogs);

    string? VersionIn(FileCatalogInfo[]? catalogs) => catalogs?.FirstOrDefault(c => Serves(c.clientVersion))?.catalogVersion;

    /// <exception cref="CatalogLoadFailedException">The host can't be reached, or has nothing for this version.</exception>
    public async Task LoadCatalogInfo(IProgress<float>? progress = null)
    {
        try
        {
            using var body = new MemoryStream();
            await Download(body, progress);
            body.Position = 0;
            // It leaves out the mark that some editors put before a text.
            using var reader = new StreamReader(body);
            ParseCatalogInfo(reader.ReadToEnd());
            if (ClientUpdateRequired) return;
            if (GetAssetCatalogs().Count == 0 || GetAudioCatalogVersion() == null)
                throw new CatalogLoadFailedException("Failed to load catalog info.");
        }
        catch (Exception e)
        {
            throw new CatalogLoadFailedException("Failed to load catalog info.", e);
        }
    }

    static async Task Download(Stream body, IProgress<float>? progress)
    {
        string url = ContentHost.BaseAddress + "vemlo/catalog-info";
        try
        {
            await FileDownloader.Fetch(url, body, LargestDocument, progress);
        }
        catch (Exception e) when (e is HttpRequestException or HttpIOException or TimeoutException)
        {
            throw new FileDownloadFailedException($"Error: {e.Message}, Url: {url}", e);
        }
    }

    public void ParseCatalogInfo(string text) =>
        response = JsonSerializer.Deserialize<CatalogInfoResponse>(text) ?? throw new JsonException("The document is empty.");

    /// <summary>"1.2" and "1.2." serve 1.2 and 1.2.5, but not 1.20; an empty one serves all.</summary>
    bool Serves(string prefix) => prefix == "" || $"{clientVersion}.".StartsWith($"{prefix.TrimEnd('.')}.", StringComparison.Ordinal);

    /// <summary>By the numbers between the dots, so that 1.10 is newer than 1.9.</summary>
    static int Compare(string a, string b)
    {
        int[] left = Numbers(a), right = Numbers(b);
        for (int i = 0; i < Math.Max(left.Length, right.Length); i++)
        {
            int difference = left.ElementAtOrDefault(i).CompareTo(right.ElementAtOrDefault(i));
            if (difference != 0) return difference;
        }
        return 0;

        static int[] Numbers(string version) =>
            [.. version.Split('.').Select(part => int.TryParse(part, CultureInfo.InvariantCulture, out int number) ? number : 0)];
    }
}
