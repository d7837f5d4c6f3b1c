using MessagePack;

namespace DALU2;

/// <summary>
/// Files of one kind that are fetched from the content host when they are needed. A catalog knows the version and size of each; what has come
/// is kept, and used, until a newer version has come.
/// </summary>
public abstract class RawFileManager
{
    /// <summary>Milliseconds. After a failure nobody waits for new versions of what is here: the next ones would fail as slowly.</summary>
    const int Rest = 600_000;

    readonly string kind, hostFolder, cacheFolder;
    readonly Dictionary<string, Task<string>> transfers = [];
    readonly KeptDocument<RawAssetCatalog> catalog;
    bool useHashUri = true;
    long restEnd;

    /// <param name="kind">As messages call it.</param>
    /// <param name="hostFolder">Where the host has the files, and its catalogs below them.</param>
    /// <param name="cacheFolder">Where they are kept on this machine.</param>
    protected RawFileManager(string kind, string hostFolder, string cacheFolder)
    {
        (this.kind, this.hostFolder, this.cacheFolder) = (kind, hostFolder, cacheFolder);
        catalog = new($"{cacheFolder}/catalog", version => $"{Host}/{hostFolder}/Catalogs/{version}",
            static bytes => MessagePackSerializer.Deserialize<RawAssetCatalog?>(bytes) ?? throw new InvalidDataException("The catalog is empty."));
    }

    public string Host { get; private set; } = "";

    public string? CurrentLoadedCatalogVersion => catalog.Version;

    public bool IsCatalogLoaded => catalog.Current != null;

    public void SetHost(string host) => Host = host.EndsWith('/') ? host[..^1] : host;

    /// <summary>Whether files carry their version in their addresses.</summary>
    public void SetUseHashUri(bool useHashUri) => this.useHashUri = useHashUri;

    /// <inheritdoc cref="KeptDocument{T}.OpenNewestAsync"/>
    public Task LoadCachedCatalog() => catalog.OpenNewestAsync();

    /// <exception cref="CatalogLoadFailedException">There is no such catalog; the one that was loaded stays in use.</exception>
    public Task LoadCatalog(string? catalogVersion) => GetCatalog(catalogVersion, catalog.SwitchToAsync);

    /// <summary>Fetches it for a later <see cref="LoadCatalog"/>.</summary>
    /// <inheritdoc cref="LoadCatalog"/>
    public Task FetchCatalog(string? catalogVersion) => GetCatalog(catalogVersion, catalog.FetchAsync);

    async Task GetCatalog(string? catalogVersion, Func<string, Task> get)
    {
        if (!useHashUri) return;
        try
        {
            if (string.IsNullOrEmpty(catalogVersion)) throw new KeyNotFoundException($"The content host names no {kind} catalog for this game.");
            await get(catalogVersion);
            // The host answers again.
            restEnd = 0;
        }
        catch (Exception e)
        {
            throw new CatalogLoadFailedException($"Failed to load {kind} catalog. (Version: {catalogVersion})", e);
        }
    }

    public void ClearCatalog() => catalog.Close();

    /// <summary>Forgets the catalog, also on disk.</summary>
    public void DeleteCatalogCache() => catalog.Forget();

    /// <summary>Forgets the catalog and every downloaded file.</summary>
    public void ClearCache()
    {
        catalog.Close();
        FileDownloader.DeleteCache(cacheFolder);
    }

    public long GetDownloadSize(IEnumerable<string> files) => files.Where(f => !IsCached(f)).Sum(f => (long)GetInfo(f).Size);

    public void DeleteCache(IEnumerable<string> files)
    {
        foreach (string file in files) FileDownloader.DeleteCache(GetCacheKey(file));
    }

    /// <summary>Fetches everything that is missing, side by side. What can't be had may stay as it was.</summary>
    /// <param name="progress">Gets the share of all bytes once a frame, and 1 at the end.</param>
    /// <exception cref="FileDownloadFailedException">Something can't be had, and not all that is missing has an older version.</exception>
    public async Task Download(IEnumerable<string> names, IProgress<float>? progress = null)
    {
        string[] files = [.. names.Distinct().Where(f => !IsCached(f))];
        bool haveOlder = Array.TrueForAll(files, IsHere);
        if (haveOlder && Environment.TickCount64 < restEnd) files = [];
        float[] received = new float[files.Length];
        float total = files.Sum(f => (float)GetInfo(f).Size);
        Task[] transfers = [.. files.Select((file, i) => FetchAsync(file, new Receiver(share => received[i] = share * GetInfo(file).Size)))];
        var all = Task.WhenAll(transfers);
        // The player hears of the first failure at once. What is still on its way goes on coming, or fails unheard.
        all.ContinueWith(static t => t.Exception, TaskContinuationOptions.ExecuteSynchronously).Forget();
        while (!all.IsCompleted && !Array.Exists(transfers, transfer => transfer.IsFaulted))
        {
            await Frames.Next();
            if (total > 0) progress?.Report(received.Sum() / total);
        }
        if (Array.Find(transfers, transfer => transfer.IsFaulted) is { } failed)
        {
            if (failed.Exception!.InnerException is FileDownloadFailedException) restEnd = Environment.TickCount64 + Rest;
            if (!haveOlder || failed.Exception!.InnerException is not FileDownloadFailedException) await failed;
            Log.Warning($"The {kind} files of before stay in use: {failed.Exception!.InnerException!.Message}");
        }
        progress?.Report(1);
    }

    public string GetUrl(string file, string version) => $"{Host}/{hostFolder}/{file}{(useHashUri ? $".{version}" : "")}";

    /// <summary>There is such a file. A host with the content of another version of the game lacks some.</summary>
    public bool Has(string file) => FindInfo(file) != null;

    /// <param name="file">Its name with its extension.</param>
    /// <exception cref="KeyNotFoundException">There is no such file, neither in the catalog nor on this machine.</exception>
    public RawAssetInfo GetInfo(string file) => FindInfo(file) ?? throw new KeyNotFoundException($"The {kind} catalog has no file \"{file}\".");

    /// <summary>What the host no longer has can be used for as long as it is here.</summary>
    RawAssetInfo? FindInfo(string file) =>
        (catalog.Current ?? throw new InvalidOperationException($"No {kind} catalog is loaded.")).Find(file)
            ?? (FileDownloader.VersionsOf(GetCacheKey(file)) is [var kept, ..] ? new() { Version = kept } : null);

    /// <summary>Some version of it can be used without a transfer.</summary>
    public bool IsHere(string file) => IsCached(file) || FileDownloader.VersionsOf(GetCacheKey(file)).Length > 0;

    /// <summary>It can be used without a transfer.</summary>
    public bool IsCached(string file)
    {
        string version = GetInfo(file).Version;
        return Web.FileOf(GetUrl(file, version)) != null || FileDownloader.IsCached(GetCacheKey(file), version);
    }

    /// <inheritdoc cref="GetTogether"/>
    public async Task<string> GetCacheOrDownload(string file) => (await GetTogether(file))[0];

    /// <summary>Files that need each other: all of them new, or all as they were while a new one can't be had.</summary>
    /// <returns>Their paths on this machine.</returns>
    /// <exception cref="FileDownloadFailedException">One can't be had, and there is nothing older.</exception>
    public async Task<string[]> GetTogether(params string[] files)
    {
        await Download(files);
        if (!Array.TrueForAll(files, IsCached) && await FindInUseAsync(files) is { } before) return before;
        string[] versions = [.. files.Select(file => GetInfo(file).Version)], paths = await Task.WhenAll(files.Select(file => FetchAsync(file)));
        return [.. files.Select((file, i) => FileDownloader.IsInside(paths[i]) ? FileDownloader.Use(GetCacheKey(file), versions[i]) : paths[i])];
    }

    /// <summary>All requests for a file on its way share one transfer.</summary>
    async Task<string> FetchAsync(string file, IProgress<float>? progress = null)
    {
        var info = GetInfo(file);
        string url = GetUrl(file, info.Version);
        if (transfers.TryGetValue(url, out var running)) return await running;
        var transfer = FileDownloader.GetCacheOrDownload(url, GetCacheKey(file), info.Version, info.Size, progress);
        if (!transfer.IsCompleted) transfers[url] = transfer;
        try
        {
            return await transfer;
        }
        finally
        {
            transfers.Remove(url);
        }
    }

    /// <returns>Null when one of them isn't here.</returns>
    async Task<string[]?> FindInUseAsync(string[] files)
    {
        string[] paths = [.. (await Task.WhenAll(files.Select(file => FileDownloader.FindInUseAsync(GetCacheKey(file))))).OfType<string>()];
        return paths.Length == files.Length ? paths : null;
    }

    /// <summary>A file's place in the cache.</summary>
    public string GetCacheKey(string file) => $"{cacheFolder}/{file}";

    /// <summary>Passes the share on at once, whatever thread it comes from.</summary>
    sealed class Receiver(Action<float> report) : IProgress<float>
    {
        public void Report(float value) => report(value);
    }
}
