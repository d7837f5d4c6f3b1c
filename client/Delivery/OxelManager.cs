using System.Globalization;
using System.Text.RegularExpressions;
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

    static readonly Dictionary<string, KeptDocument<CatalogData>> Catalogs = [];
    static IDalu2UriBuilder uriBuilder = null!;

    public static string Host => uriBuilder.Host;

    public static IReadOnlyDictionary<string, string> CurrentLoadedCatalogVersions =>
        Catalogs.Where(c => c.Value.Version != null).ToDictionary(c => c.Key, c => c.Value.Version!);

    static CatalogData[] InUse => [.. Catalogs.Values.Select(document => document.Current).OfType<CatalogData>()];

    public static Task InitOxelInProduction() => InitOxel(ContentHost.BaseAddress, ignoreCrc: false);

    public static async Task InitOxel(string host, bool ignoreCrc)
    {
        Oxel.Oxel.BundleCache.ExpirationDelay = TimeSpan.FromSeconds(2_592_000);
        SetUriBuilder(host);
        AssetBundleProviderSettings.IgnoreCrc = ignoreCrc;
        AssetBundleProviderSettings.MaxNumberOfConcurrentRequests = 8;
        AssetBundleProviderSettings.RetryCount = 2;
        await Oxel.Oxel.Instance.Initialize();
        await Frames.Next();
    }

    public static void SetUriBuilder(string host)
    {
        var builder = new Dalu2ProdUriBuilder(host, PLATFORM_NAME);
        (uriBuilder, AssetBundleProviderSettings.UriBuilder) = (builder, builder);
    }

    /// <summary>Makes exactly these catalogs the imported ones, but not before all of them have come, fit together and are complete.</summary>
    /// <param name="complete">Fetches the assets that nobody can do without, by the new catalogs, and tells whether they are here.</param>
    /// <returns>False when they aren't: what was in use is in use again.</returns>
    /// <exception cref="CatalogLoadFailedException">One of them can't be had; what was in use stays.</exception>
    public static async Task<bool> LoadCatalogs(IEnumerable<AssetCatalog> catalogs, Func<Task<bool>>? complete = null)
    {
        AssetCatalog[] wanted = [.. catalogs];
        var before = CurrentLoadedCatalogVersions;
        bool isNew = before.Count != wanted.Length || !Array.TrueForAll(wanted, c => before.GetValueOrDefault(c.Name) == c.CatalogVersion);
        if (isNew && !await SwitchTo(wanted, complete)) return false;
        var all = Oxel.Oxel.Instance.GetAllLocations();
        if (isNew) await ClearUnusedCaches(all);
        if (NeedMarkAsUsed())
        {
            await MarkAsUsed(all);
            await Oxel.Oxel.BundleCache.ClearExpiredAsync();
        }
        return true;
    }

    /// <summary>Adds one to the imported catalogs.</summary>
    /// <returns>Whether its file was here already.</returns>
    /// <exception cref="CatalogLoadFailedException">It can't be had.</exception>
    public static async Task<bool> LoadCatalog(string catalogName, string version)
    {
        bool wasCached = FileDownloader.IsCached(KeyOf(catalogName), version);
        var wanted = new Dictionary<string, string>(CurrentLoadedCatalogVersions) { [catalogName] = version };
        await SwitchTo([.. wanted.Select(c => new AssetCatalog { Name = c.Key, CatalogVersion = c.Value })]);
        return wasCached;
    }

    /// <summary>Imports what earlier runs have kept.</summary>
    public static async Task LoadCachedCatalogs()
    {
        var folder = new DirectoryInfo(Path.Combine(FileDownloader.BasePath, CatalogCacheDirectory));
        if (!folder.Exists) return;
        foreach (var kept in folder.EnumerateDirectories()) await DocumentOf(kept.Name).OpenNewestAsync();
        try
        {
            Oxel.Oxel.Instance.ReplaceCatalogs(InUse);
        }
        catch (Exception e)
        {
            // They must not spoil the next start as well.
            DeleteCatalogCache();
            Log.Warning($"The kept catalogs were set aside: {e.Message}");
        }
    }

    /// <summary>All of them change, or none: catalogs name each other's assets.</summary>
    /// <inheritdoc cref="LoadCatalogs"/>
    static async Task<bool> SwitchTo(AssetCatalog[] wanted, Func<Task<bool>>? complete = null)
    {
        // Each would take the other's place on this machine, until neither is left.
        if (wanted.CountBy(catalog => catalog.Name).FirstOrDefault(named => named.Value > 1).Key is { } twice)
            throw new CatalogLoadFailedException("Failed to import the catalogs.", new InvalidDataException($"\"{twice}\" is named twice."));
        CatalogData[] before = InUse, next = new CatalogData[wanted.Length];
        for (int i = 0; i < wanted.Length; i++) next[i] = await Fetch(wanted[i].Name, wanted[i].CatalogVersion);
        try
        {
            Oxel.Oxel.Instance.ReplaceCatalogs(next);
        }
        catch (Exception e)
        {
            foreach (var catalog in wanted) DocumentOf(catalog.Name).Refuse(catalog.CatalogVersion);
            throw new CatalogLoadFailedException("Failed to import the catalogs.", e);
        }
        bool isComplete = false;
        try
        {
            isComplete = complete == null || await complete();
        }
        finally
        {
            if (!isComplete) Oxel.Oxel.Instance.ReplaceCatalogs(before);
        }
        if (!isComplete) return false;
        foreach (var (catalog, content) in wanted.Zip(next)) DocumentOf(catalog.Name).Use(catalog.CatalogVersion, content);
        foreach (string other in Catalogs.Keys.Except(wanted.Select(catalog => catalog.Name)).ToArray())
            if (Catalogs.Remove(other, out var document)) document.Forget();
        return true;
    }

    static async Task<CatalogData> Fetch(string name, string version)
    {
        try
        {
            return await DocumentOf(name).FetchAsync(version);
        }
        catch (Exception e)
        {
            throw new CatalogLoadFailedException($"Failed to load catalog. (Name: {name}, Version: {version})", e);
        }
    }

    static KeptDocument<CatalogData> DocumentOf(string name)
    {
        if (!Catalogs.TryGetValue(name, out var document))
            Catalogs[name] = document = new(KeyOf(name), version => uriBuilder.GetCatalogUri(name, version),
                static bytes => MessagePackSerializer.Deserialize<CatalogData>(bytes, SerializerOptions));
        return document;
    }

    static string KeyOf(string catalogName) => $"{CatalogCacheDirectory}/{catalogName}";

    public static void ClearCatalogs()
    {
        Oxel.Oxel.Instance.ClearCatalogs();
        Catalogs.Clear();
    }

    /// <summary>The next load fetches all of them anew.</summary>
    public static void DeleteCatalogCache()
    {
        Catalogs.Clear();
        FileDownloader.DeleteCache(CatalogCacheDirectory);
    }

    /// <returns>The bytes that the bundles took.</returns>
    /// <exception cref="CacheDeleteFailedException">Not everything could be deleted.</exception>
    public static long DeleteAllCache()
    {
        long size = Oxel.Oxel.BundleCache.OccupiedBytes;
        bool isCleared = Oxel.Oxel.BundleCache.Clear();
        ClearCatalogs();
        DeleteCatalogCache();
        return isCleared ? size : throw new CacheDeleteFailedException("");
    }

    /// <summary>Waits for the preparation that began at the start.</summary>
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
