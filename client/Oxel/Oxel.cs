namespace Oxel;

/// <summary>The catalogs of downloadable assets, plugged into the engine's loading by address.</summary>
public sealed class Oxel
{
    ResourceLocator? resourceLocator;

    public static Oxel Instance { get; } = new();

    /// <summary>Where bundles are kept; set before the first of them is asked for.</summary>
    public static BundleCache BundleCache { get; set; } = new(Path.Combine(DataFolder.Persistent, "Bundles"));

    public async Task Initialize()
    {
        await BundleCache.PrepareAsync();
        if (resourceLocator != null) return;
        resourceLocator = new();
        AddressSystem.AddLocator(resourceLocator);
        AddressSystem.Providers.Insert(0, new BundledAssetProvider());
        AddressSystem.Providers.Insert(1, new AssetBundleProvider());
    }

    public void LoadCatalog(CatalogData catalogData) => Locator.Import(catalogData);

    /// <inheritdoc cref="ResourceLocator.Replace"/>
    public void ReplaceCatalogs(IEnumerable<CatalogData> catalogs) => Locator.Replace(catalogs);

    public void ClearCatalogs() => resourceLocator?.Clear();

    public bool IsValidKey(object key) => resourceLocator?.Locate(key, null, out _) ?? false;

    public HashSet<IResourceLocation> GetAllLocations() => Locator.GetAllLocations();

    /// <summary>Bytes still to be fetched before what the key stands for can be loaded.</summary>
    public long GetDownloadSize(object key) => GetDownloadSize([key]);

    /// <summary>A bundle that several assets share counts once.</summary>
    public long GetDownloadSize(IReadOnlyList<object> keys)
    {
        if (resourceLocator == null)
        {
            Log.Error("DownloadSizeCalculator not yet instantiated.");
            return 0;
        }
        var counted = new HashSet<IResourceLocation>(ReferenceEqualityComparer.Instance);
        long size = 0;
        foreach (object key in keys)
            if (resourceLocator.Locate(key, null, out var locations))
                foreach (var location in locations!) Count(location);
        return size;

        void Count(IResourceLocation location)
        {
            if (!counted.Add(location)) return;
            if (location.HasDependencies)
                foreach (var dependency in location.Dependencies) Count(dependency);
            if (location.Data is ILocationSizeData data) size += data.ComputeSize(location);
        }
    }

    ResourceLocator Locator => resourceLocator ?? throw new InvalidOperationException("The asset catalogs are not initialised.");
}
