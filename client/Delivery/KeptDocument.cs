namespace DALU2;

/// <summary>
/// A document of the content host. What comes waits beside the version in use until it is taken up, and only then takes its place on this
/// machine, too: a start without network never meets what isn't complete.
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
        if (version == Version) return Current!;
        string path = await FileDownloader.GetCacheOrDownload(addressOf(version), key, version, 0);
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

    /// <summary>What was fetched is of no use: it is fetched anew when it is wanted again.</summary>
    public void Refuse(string version)
    {
        if (version != Version) FileDownloader.DeleteVersion(key, version);
    }

    /// <summary>Takes up what was fetched, and deletes all other versions.</summary>
    public void Use(string version, T content)
    {
        (Version, Current) = (version, content);
        FileDownloader.Use(key, version);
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
