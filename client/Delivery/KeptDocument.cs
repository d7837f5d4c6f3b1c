namespace DALU2;

/// <summary>
/// A document of the content host. A new version takes the old one's place only when it has come and can be read; the newest stays on this
/// machine, for a start without a network.
/// </summary>
/// <param name="key">Its place in the cache.</param>
/// <param name="addressOf">Where the host has a version.</param>
public sealed class KeptDocument<T>(string key, Func<string, string> addressOf, Func<byte[], T> read) where T : class
{
    /// <summary>What is in use; null when there is none.</summary>
    public T? Current { get; private set; }

    public string? Version { get; private set; }

    /// <summary>Takes up the newest version that an earlier run has left and that can be read.</summary>
    public async Task OpenNewestAsync()
    {
        foreach (string version in FileDownloader.VersionsOf(key))
        {
            try
            {
                await SwitchToAsync(version);
                return;
            }
            catch (Exception e)
            {
                Log.Warning($"Version {version} of \"{key}\" was set aside: {e.Message}");
            }
        }
    }

    public async Task SwitchToAsync(string version)
    {
        if (version != Version) Use(version, await FetchAsync(version));
    }

    /// <summary>Reads a version, after fetching it when it isn't here. What is in use stays.</summary>
    public async Task<T> FetchAsync(string version)
    {
        string path = await FileDownloader.GetCacheOrDownload(addressOf(version), key, version, 0, keepsOthers: true);
        try
        {
            return await Task.Run(() => read(File.ReadAllBytes(path)));
        }
        catch
        {
            FileDownloader.DeleteVersion(key, version);
            throw;
        }
    }

    /// <summary>Takes up what was fetched, and deletes all other versions.</summary>
    public void Use(string version, T content)
    {
        (Version, Current) = (version, content);
        FileDownloader.DeleteOtherVersions(key, version);
    }

    /// <summary>Nothing is in use any more; the next start still finds it.</summary>
    public void Close() => (Version, Current) = (null, null);

    /// <summary>Nothing remains of it, neither in use nor on this machine.</summary>
    public void Forget()
    {
        Close();
        FileDownloader.DeleteCache(key);
    }
}
