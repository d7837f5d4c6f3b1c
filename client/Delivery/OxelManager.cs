using System.Globalization;
using System.Text.RegularExpressions;
using DaluFramework;
using MessagePack;
using MessagePack.Resolvers;
using Oxel;

namespace DALU2;

/// <summary>Fetches the versioned catalogs, keeps them for a start without network, and looks after the cache of bundles.</summary>
public static partial class OxelManager
{
    public const string PLATFORM_NAME = "Android", CatalogCacheDirectory = "catalog_file", LastMarkAsUsedPrefsKey = "LastMarkAsUsedTime";

    static readonly MessagePackSerializerOptions SerializerOptions = MessagePackSerializerOptions.Standard
        .WithResolver(CompositeResolver.Create([new CatalogDataFormatter(), ResourceProviderOptionDataFormatter.Instance], [StandardResolver.Instance]))
        .WithCompression(MessagePackCompression.Lz4BlockArray);

    /// <summary>Loads take turns: the one at the start may still run when the title begins its own.</summary>
    static readonly SemaphoreSlim Turn = new(1);
    static readonly Dictionary<string, string> Versions = [];
    static IDalu2UriBuilder uriBuilder = null!;

    public static string Host => uriBuilder.Host;

    public static IReadOnlyDictionary<string, string> CurrentLoadedCatalogVersions => Versions;

    public static Task InitOxelInProduction() => InitOxel(ContentHost.BaseAddress, ignoreCrc: false);

    public static async Task InitOxel(string host, bool ignoreCrc)
    {
        Oxel.Oxel.BundleCache.ExpirationDelay = TimeSpan.FromSeconds(2_592_000);
        SetUriBuilder(host);
        AssetBundleProviderSettings.IgnoreCrc = ignoreCrc;
        AssetBundleProviderSettings.MaxNumberOfConcurrentRequests = 8;
        await Oxel.Oxel.Instance.Initialize();
        await Frames.Next();
    }

    public static void SetUriBuilder(string host)
    {
        var builder = new Dalu2ProdUriBuilder(host, PLATFORM_NAME);
        (uriBuilder, AssetBundleProviderSettings.UriBuilder) = (builder, builder);
    }

    /// <summary>Makes exactly these catalogs the imported ones.</summary>
    /// <exception cref="CatalogLoadFailedException">One of them could not be fetched or read.</exception>
    public static Task LoadCatalogs(IEnumerable<AssetCatalog> catalogs) => InTurn(async () =>
    {
        AssetCatalog[] wanted = [.. catalogs];
        bool anyIsNew = false;
        if (!wanted.All(c => Versions.TryGetValue(c.Name, out string? version) && version == c.CatalogVersion))
        {
            ClearCatalogs();
            foreach (var catalog in wanted) anyIsNew |= !await ImportCatalog(catalog.Name, catalog.CatalogVersion);
        }
        var all = Oxel.Oxel.Instance.GetAllLocations();
        if (anyIsNew) await ClearUnusedCaches(all);
        if (NeedMarkAsUsed()) await MarkAsUsed(all);
    });

    /// <returns>Whether the catalog's file was here already.</returns>
    public static async Task<bool> LoadCatalog(string catalogName, string version)
    {
        bool wasCached = false;
        await InTurn(async () => wasCached = await ImportCatalog(catalogName, version));
        return wasCached;
    }

    /// <summary>Imports what earlier runs have kept.</summary>
    public static Task LoadCachedCatalogs() => InTurn(async () =>
    {
        ClearCatalogs();
        string folder = Path.Combine(FileDownloader.BasePath, CatalogCacheDirectory);
        if (!Directory.Exists(folder)) return;
        foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
        {
            string[] parts = Path.GetRelativePath(folder, file).Replace('\\', '/').Split('/');
            if (parts.Length == 2) await ImportCatalog(parts[0], parts[1]);
        }
    });

    static async Task<bool> ImportCatalog(string name, string version)
    {
        string key = $"{CatalogCacheDirectory}/{name}";
        try
        {
            bool wasCached = FileDownloader.IsCached(key, version);
            string path = await FileDownloader.GetCacheOrDownload(uriBuilder.GetCatalogUri(name, version), key, version, 0);
            try
            {
                await Task.Run(() =>
                {
                    var data = MessagePackSerializer.Deserialize<CatalogData>(File.ReadAllBytes(path), SerializerOptions);
                    Oxel.Oxel.Instance.LoadCatalog(data);
                });
            }
            catch
            {
                // Only the file that can't be read goes; the others are as good as before.
                FileDownloader.DeleteCache(key);
                throw;
            }
            Versions.Add(name, version);
            return wasCached;
        }
        catch (Exception e)
        {
            throw new CatalogLoadFailedException($"Failed to load catalog. (Name: {name}, Version: {version})", e);
        }
    }

    static async Task InTurn(Func<Task> load)
    {
        await Turn.WaitAsync();
        try
        {
            await load();
        }
        finally
        {
            Turn.Release();
        }
    }

    public static void ClearCatalogs()
    {
        Oxel.Oxel.Instance.ClearCatalogs();
        Versions.Clear();
    }

    public static void DeleteCatalogCache() => FileDownloader.DeleteCache(CatalogCacheDirectory);

    /// <returns>The bytes that the bundles took.</returns>
    /// <exception cref="CacheDeleteFailedException">Not everything could be deleted.</exception>
    public static long DeleteAllCache()
    {
        long size = Oxel.Oxel.BundleCache.OccupiedBytes;
        bool isCleared = Oxel.Oxel.BundleCache.Clear();
        DeleteCatalogCache();
        return isCleared ? size : throw new CacheDeleteFailedException("");
    }

    /// <summary>Waits for the preparation that began at the start, or tries anew what failed then.</summary>
    public static Task WaitForCachingReady() => Oxel.Oxel.Instance.Initialize();

    /// <summary>Removes other versions of the stage's bundles, a few in each frame.</summary>
    public static Task ClearUnusedCaches(IEnumerable<IResourceLocation> allLocations) => ForEachBundle(allLocations, StageBundles(), 100,
        static data => Oxel.Oxel.BundleCache.ClearOtherVersions(data.path, data.hash));

    public static bool NeedMarkAsUsed()
    {
        long.TryParse(Preferences.Get(LastMarkAsUsedPrefsKey, "0"), CultureInfo.InvariantCulture, out long last);
        return TimeSpan.FromSeconds(DateTimeOffset.UtcNow.ToUnixTimeSeconds() - last).TotalDays > 7;
    }

    /// <summary>Keeps the bundles that are always needed from expiring.</summary>
    public static async Task MarkAsUsed(IEnumerable<IResourceLocation> allLocations)
    {
        await ForEachBundle(allLocations, LastingBundles(), 50, static data => Oxel.Oxel.BundleCache.MarkAsUsed(data.path, data.hash));
        Preferences.Set(LastMarkAsUsedPrefsKey, DateTimeOffset.UtcNow.ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture));
    }

    static async Task ForEachBundle(IEnumerable<IResourceLocation> locations, Regex paths, int perFrame, Action<ResourceProviderOptionData> action)
    {
        int count = 0;
        foreach (var location in locations)
        {
            if (location.Data is not ResourceProviderOptionData data || !paths.IsMatch(data.path)) continue;
            if (data.HasValidHash) action(data);
            if (++count % perFrame == 0) await Frames.Next();
        }
    }

    [GeneratedRegex("^3dlive/")]
    private static partial Regex StageBundles();

    [GeneratedRegex("^3dlive/(common|livescenes|livesceneassets|livemotions|vemlomotions|vemloprops)/.*")]
    private static partial Regex LastingBundles();
}
