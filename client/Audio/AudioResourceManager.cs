using DaluFramework;
using Engine;
using MessagePack;

namespace DALU2;

/// <summary>Knows every downloadable sound file, fetches what is missing and says where a bank's files are.</summary>
public sealed class AudioResourceManager
{
    /// <summary>The shipped setup of all sounds.</summary>
    public const string SCFFilePath = "Sound/dalu2.scf";

    const string AudioCacheDirectoryName = "Audio", CatalogKey = AudioCacheDirectoryName + "/catalog";
    readonly Dictionary<string, Task<string>> transfers = [];
    /// <summary>Loads take turns, so that the one asked for last is the one that stays.</summary>
    readonly SemaphoreSlim turn = new(1);
    RawAssetCatalog? catalog;
    bool useHashUri = true;

    /// <summary>Null before <see cref="Initialize"/>.</summary>
    public static AudioResourceManager? Instance { get; private set; }

    public string Host { get; private set; } = "";

    public string? CurrentLoadedCatalogVersion { get; private set; }

    public bool IsCatalogLoaded => catalog != null;

    public static void Initialize()
    {
        Instance ??= new();
        Instance.SetHost(ContentHost.BaseAddress);
        Instance.SetUseHashUri(true);
    }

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
            Log.Warning($"The sound catalog of the last run was set aside: {e.InnerException?.Message}");
        }
    }

    /// <exception cref="CatalogLoadFailedException">There is no such catalog; the one that was loaded stays in use.</exception>
    public async Task LoadCatalog(string? catalogVersion)
    {
        if (!useHashUri) return;
        if (string.IsNullOrEmpty(catalogVersion)) throw Failed(new KeyNotFoundException("The content host names no sound catalog for this game."));
        await turn.WaitAsync();
        try
        {
            if (catalogVersion == CurrentLoadedCatalogVersion) return;
            string path = await FileDownloader.GetCacheOrDownload($"{Host}/VemloAudio/Catalogs/{catalogVersion}", CatalogKey, catalogVersion, 0);
            catalog = await Task.Run(() => MessagePackSerializer.Deserialize<RawAssetCatalog?>(File.ReadAllBytes(path)));
            CurrentLoadedCatalogVersion = catalogVersion;
        }
        catch (Exception e)
        {
            if (FileDownloader.IsCached(CatalogKey, catalogVersion)) DeleteCatalogCache();
            throw Failed(e);
        }
        finally
        {
            turn.Release();
        }

        CatalogLoadFailedException Failed(Exception e) => new($"Failed to load audio catalog. (Version: {catalogVersion})", e);
    }

    public void ClearCatalog() => (catalog, CurrentLoadedCatalogVersion) = (null, "");

    public static void DeleteCatalogCache() => FileDownloader.DeleteCache(CatalogKey);

    /// <summary>Forgets every downloaded sound, and the catalog on disk.</summary>
    public static void ClearCache() => FileDownloader.DeleteCache(AudioCacheDirectoryName);

    public bool IsCached(IAudioEntity entity) => FilesOf(entity).All(IsCached);

    public long GetDownloadSize(IEnumerable<IAudioEntity> entities) => entities.SelectMany(FilesOf).Where(f => !IsCached(f)).Sum(f => (long)GetInfo(f).Size);

    public long GetCachedSize(IEnumerable<IAudioEntity> entities) => entities.SelectMany(FilesOf).Where(IsCached).Sum(f => (long)GetInfo(f).Size);

    public void DeleteCache(IEnumerable<IAudioEntity> entities)
    {
        foreach (string file in entities.SelectMany(FilesOf).Where(IsCached).ToArray()) FileDownloader.DeleteCache(KeyOf(file));
    }

    /// <summary>Fetches everything that is missing, side by side.</summary>
    /// <param name="progress">Gets the share of all bytes once a frame, and 1 at the end.</param>
    public async Task Download(IEnumerable<IAudioEntity> entities, IProgress<float>? progress = null)
    {
        string[] files = [.. entities.SelectMany(FilesOf).Distinct().Where(f => !IsCached(f))];
        float[] received = new float[files.Length];
        float total = files.Sum(f => (float)GetInfo(f).Size);
        var all = Task.WhenAll(files.Select((file, i) => GetCacheOrDownload(file, new Receiver(share => received[i] = share * GetInfo(file).Size))));
        while (!all.IsCompleted)
        {
            await Frames.Next();
            if (total > 0 && !all.IsCompleted) progress?.Report(received.Sum() / total);
        }
        await all;
        progress?.Report(1);
    }

    public Task<AudioResource> PrepareAudioResource(IAudioEntity entity)
    {
        if (entity.IsRemoteResource) return PrepareAudioResource(entity.CueSheetName, entity.UseSwb);
        string path = $"Sound/Builtin/{entity.CueSheetName}";
        return Task.FromResult(new AudioResource(entity.CueSheetName, $"{path}.scb", entity.UseSwb ? $"{path}.swb" : ""));
    }

    public async Task<AudioResource> PrepareAudioResource(string cueSheetName, bool useSwb)
    {
        string[] paths = await Task.WhenAll(FilesOf(cueSheetName, useSwb).Select(file => GetCacheOrDownload(file)));
        return new(cueSheetName, paths[0], useSwb ? paths[1] : "");
    }

    public string GetUrl(string file, string version) => $"{Host}/VemloAudio/{file}{(useHashUri ? $".{version}" : "")}";

    /// <param name="file">The bank's name with its extension, "scb" or "swb".</param>
    public RawAssetInfo GetInfo(string file) => (catalog ?? throw new InvalidOperationException("No sound catalog is loaded.")).GetInfo(file);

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

    static string KeyOf(string file) => $"{AudioCacheDirectoryName}/{file}";

    static string[] FilesOf(IAudioEntity entity) => entity.IsRemoteResource ? FilesOf(entity.CueSheetName, entity.UseSwb) : [];

    static string[] FilesOf(string cueSheetName, bool useSwb) => useSwb ? [$"{cueSheetName}.scb", $"{cueSheetName}.swb"] : [$"{cueSheetName}.scb"];

    /// <summary>Passes the share on at once, whatever thread it comes from.</summary>
    sealed class Receiver(Action<float> report) : IProgress<float>
    {
        public void Report(float value) => report(value);
    }
}
