using DaluFramework;
using MessagePack;

namespace DALU2;

/// <summary>
/// Files of one kind that are fetched from the content host when they are needed. A catalog knows the version and size of each; what has come
/// is kept until there is a newer version.
/// </summary>
/// <param name="kind">As messages call it.</param>
/// <param name="hostFolder">Where the host has the files, and its catalogs below them.</param>
/// <param name="cacheFolder">Where they are kept on this machine.</param>
public abstract class RawFileManager(string kind, string hostFolder, string cacheFolder)
{
    readonly Dictionary<string, Task<string>> transfers = [];
    /// <summary>Loads take turns, so that the one asked for last is the one that stays.</summary>
    readonly SemaphoreSlim turn = new(1);
    RawAssetCatalog? catalog;
    bool useHashUri = true;

    public string Host { get; private set; } = "";

    public string? CurrentLoadedCatalogVersion { get; private set; }

    public bool IsCatalogLoaded => catalog != null;

    protected string CatalogKey => $"{cacheFolder}/catalog";

    public void SetHost(string host) => Host = host.EndsWith('/') ? host[..^1] : host;

    /// <summary>Whether files carry their version in their addresses.</summary>
    public void SetUseHashUri(bool useHashUri) => this.useHashUri = useHashUri;

    /// <summary>Loads the catalog of the last run. One that can't be read counts as none, and is gone afterwards.</summary>
    public async Task LoadCachedCatalog()
    {
        string folder = Path.Combine(FileDownloader.BasePath, CatalogKey);
        string? file = Directory.Exists(folder) ? Directory.EnumerateFiles(folder).MaxBy(File.GetLastWriteTimeUtc) : null;
        if (file == null) return;
        try
        {
            await LoadCatalog(Path.GetFileName(file));
        }
        catch (CatalogLoadFailedException e)
        {
            Log.Warning($"The {kind} catalog of the last run was set aside: {e.InnerException?.Message}");
        }
    }

    /// <exception cref="CatalogLoadFailedException">There is no such catalog; the one that was loaded stays in use.</exception>
    public async Task LoadCatalog(string? catalogVersion)
    {
        if (!useHashUri) return;
        if (string.IsNullOrEmpty(catalogVersion)) throw Failed(new KeyNotFoundException($"The content host names no {kind} catalog for this game."));
        await turn.WaitAsync();
        try
        {
            if (catalogVersion == CurrentLoadedCatalogVersion) return;
            string path = await FileDownloader.GetCacheOrDownload($"{Host}/{hostFolder}/Catalogs/{catalogVersion}", CatalogKey, catalogVersion, 0);
            catalog = await Task.Run(() => MessagePackSerializer.Deserialize<RawAssetCatalog?>(File.ReadAllBytes(path)));
            CurrentLoadedCatalogVersion = catalogVersion;
        }
        catch (Exception e)
        {
            if (FileDownloader.IsCached(CatalogKey, catalogVersion)) FileDownloader.DeleteCache(CatalogKey);
            throw Failed(e);
        }
        finally
        {
            turn.Release();
        }

        CatalogLoadFailedException Failed(Exception e) => new($"Failed to load {kind} catalog. (Version: {catalogVersion})", e);
    }

    public void ClearCatalog() => (catalog, CurrentLoadedCatalogVersion) = (null, "");

    public long GetDownloadSize(IEnumerable<string> files) => files.Where(f => !IsCached(f)).Sum(f => (long)GetInfo(f).Size);

    public void DeleteCache(IEnumerable<string> files)
    {
        foreach (string file in files.Where(IsCached).ToArray()) FileDownloader.DeleteCache(KeyOf(file));
    }

    /// <summary>Fetches everything that is missing, side by side.</summary>
    /// <param name="progress">Gets the share of all bytes once a frame, and 1 at the end.</param>
    public async Task Download(IEnumerable<string> names, IProgress<float>? progress = null)
    {
        string[] files = [.. names.Distinct().Where(f => !IsCached(f))];
        float[] received = new float[files.Length];
        float total = files.Sum(f => (float)GetInfo(f).Size);
        Task[] transfers = [.. files.Select((file, i) => GetCacheOrDownload(file, new Receiver(share => received[i] = share * GetInfo(file).Size)))];
        while (!Array.TrueForAll(transfers, transfer => transfer.IsCompleted))
        {
            await Frames.Next();
            // The player hears of a failure at once; what is still on its way goes on coming.
            if (Array.Find(transfers, transfer => transfer.IsFaulted) is { } failed) await failed;
            if (total > 0) progress?.Report(received.Sum() / total);
        }
        await Task.WhenAll(transfers);
        progress?.Report(1);
    }

    public string GetUrl(string file, string version) => $"{Host}/{hostFolder}/{file}{(useHashUri ? $".{version}" : "")}";

    /// <param name="file">Its name with its extension.</param>
    public RawAssetInfo GetInfo(string file) => (catalog ?? throw new InvalidOperationException($"No {kind} catalog is loaded.")).GetInfo(file);

    public bool IsCached(string file) => FileDownloader.IsCached(KeyOf(file), GetInfo(file).Version);

    /// <returns>The file's path on this machine. Whoever asks for a file that is on its way waits for the same transfer.</returns>
    public async Task<string> GetCacheOrDownload(string file, IProgress<float>? progress = null)
    {
        if (transfers.TryGetValue(file, out var running)) return await running;
        var info = GetInfo(file);
        var transfer = FileDownloader.GetCacheOrDownload(GetUrl(file, info.Version), KeyOf(file), info.Version, info.Size, progress);
        if (!transfer.IsCompleted) transfers[file] = transfer;
        try
        {
            return await transfer;
        }
        finally
        {
            transfers.Remove(file);
        }
    }

    string KeyOf(string file) => $"{cacheFolder}/{file}";

    /// <summary>Passes the share on at once, whatever thread it comes from.</summary>
    sealed class Receiver(Action<float> report) : IProgress<float>
    {
        public void Report(float value) => report(value);
    }
}
