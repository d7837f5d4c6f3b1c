/*
 * Provide starts a bundle request at once, or queues it while the limit is reached; Begin runs it
 * with its retries, completes the handle and then starts the next one waiting. A location with
 * bundle data is loaded through the bundle cache, any other by a plain download into memory. The
 * result is wrapped in an AssetBundleResource, which owns the bundle until Release unloads it. The
 * count of running requests and the queue are static, so the limit holds across all instances of
 * the provider.
 */
namespace Oxel;

public interface IUriBuilder
{
    string BuildUri(IResourceLocation location);
}

/// <summary>How bundles are fetched.</summary>
public static class AssetBundleProviderSettings
{
    static int maxNumberOfConcurrentRequests = 4;

    /// <summary>Tries after the first one. A host that never answered, or that sends too much, isn't asked again.</summary>
    public static int RetryCount { get; set; }

    public static bool IgnoreCrc { get; set; }

    public static IUriBuilder UriBuilder { get; set; } = null!;

    public static int MaxNumberOfConcurrentRequests
    {
        get => maxNumberOfConcurrentRequests;
        // A value below 1 is logged and the former one stays: with 0, Provide would queue each
        // request and none would ever start.
        set
        {
            if (value < 1) Log.Error("MaxNumberOfConcurrentRequests must be positive integer.");
            else maxNumberOfConcurrentRequests = value;
        }
    }
}

/// <summary>Fetches bundles from the cache or the content host, a few at a time.</summary>
public sealed class AssetBundleProvider : ResourceProvider
{
    /// <summary>Bytes of an entry whose size the catalog doesn't tell.</summary>
    const int LargestPlainEntry = 64 * 1024 * 1024;

    static readonly Queue<Action> Waiting = [];
    static int running;

    public override void Provide(ProvideHandle handle)
    {
        if (running < AssetBundleProviderSettings.MaxNumberOfConcurrentRequests) Begin(handle);
        else Waiting.Enqueue(() => Begin(handle));
    }

    static async void Begin(ProvideHandle handle)
    {
        running++;
        string address = AssetBundleProviderSettings.UriBuilder.BuildUri(handle.Location);
        float progress = 0;
        handle.Progress = () => progress;
        int retries = AssetBundleProviderSettings.RetryCount;
        Bundle? bundle = null;
        Exception? failure = null;
        // With a RetryCount of 2 there are at most three tries, numbered 0 to 2. A final failure
        // ends the loop sooner; the last failure is the one reported.
        for (int tries = 0; bundle == null && !IsFinal(failure) && tries <= retries; tries++)
        {
            if (tries > 0) Log.Warning($"Web request {address} failed with error '{failure!.Message}', retrying ({tries}/{retries})...");
            try
            {
                bundle = await LoadAsync(handle.Location, address, share => progress = share);
            }
            catch (Exception e)
            {
                failure = e;
            }
        }
        // The slot is free before the handle completes, so a request made during completion can
        // begin at once. The limit is therefore checked again before a waiting one is taken.
        running--;
        if (bundle != null) handle.Complete(new AssetBundleResource(bundle), isSuccessful: true, null);
        else
        {
            string message = $"RemoteAssetBundleProvider unable to load from url {address}, result='{failure!.Message}'.";
            handle.Complete(null, isSuccessful: false, new IOException(message, failure));
        }
        if (running < AssetBundleProviderSettings.MaxNumberOfConcurrentRequests && Waiting.TryDequeue(out var next)) next();
    }

    /// <summary>
    /// Null isn't final, which lets the first try begin.
    /// </summary>
    static bool IsFinal(Exception? failure) =>
        failure is TimeoutException or HttpRequestException { HttpRequestError: HttpRequestError.ConfigurationLimitExceeded };

    static Task<Bundle> LoadAsync(IResourceLocation location, string address, Action<float> onProgress)
    {
        if (location.Data is not ResourceProviderOptionData data) return LoadPlainAsync(location.InternalId, address);
        uint crc = AssetBundleProviderSettings.IgnoreCrc ? 0 : data.crc;
        return Oxel.BundleCache.LoadAsync(data.path, data.hash, crc, data.size, address, onProgress);
    }

    /// <summary>
    /// Goes past the bundle cache: without option data there is no path, hash or checksum to give
    /// it.
    /// </summary>
    static async Task<Bundle> LoadPlainAsync(string name, string address)
    {
        using var memory = new MemoryStream();
        await Web.DownloadAsync(address, memory, most: LargestPlainEntry);
        return new(name, AssetPack.Read(memory.ToArray()));
    }

    public override void Release(IResourceLocation location, object? asset)
    {
        ArgumentNullException.ThrowIfNull(location);
        if (asset == null)
            Log.Warning($"Releasing null asset bundle from location {location.InternalId}.  This is an indication that the bundle failed to load.");
        else (asset as AssetBundleResource)?.Unload();
    }
}

public sealed class AssetBundleResource(Bundle bundle) : IBundleResource
{
    /// <summary>
    /// Null after Unload, so a second Unload does nothing, and BundledAssetProvider then reports
    /// that the bundle can't be loaded.
    /// </summary>
    Bundle? held = bundle;

    public Bundle? GetAssetBundle() => held;

    /// <summary>The bundle goes with everything that was loaded from it.</summary>
    public void Unload()
    {
        held?.Dispose();
        held = null;
    }
}
