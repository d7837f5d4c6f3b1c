namespace DALU2;

public interface IAssetRequestHandler
{
    void RequireAsset<T>(string path) where T : class;
}

public interface IAssetMap
{
    bool TryGetAsset<T>(string path, out T? asset) where T : class;

    /// <returns>Null when the asset is missing, failed to load, or is something else.</returns>
    T? GetAsset<T>(string path) where T : class;
}

/// <summary>The pictures of one screen. Views name what they need, the screen waits for it, and all goes with the screen.</summary>
/// <param name="beginLoadRequestsImmediately">Otherwise requests are collected for <see cref="LoadAllRequestsAsync"/>.</param>
public sealed class AssetMap(bool beginLoadRequestsImmediately) : IDisposable, IAssetRequestHandler, IAssetMap
{
    readonly Dictionary<string, Func<Task>> requests = [];
    readonly Dictionary<string, Task> tasks = [];
    readonly Dictionary<string, CancellationTokenSource> cancellations = [];
    readonly Dictionary<string, object?> assets = [];

    public void RequireAsset<T>(string path) where T : class
    {
        if (tasks.ContainsKey(path) || assets.ContainsKey(path)) return;
        if (beginLoadRequestsImmediately) Begin(path, () => Load<T>(path));
        else requests.TryAdd(path, () => Load<T>(path));
    }

    /// <summary>Ends when everything required so far is there or has failed.</summary>
    public async Task LoadAllRequestsAsync()
    {
        foreach (var (path, load) in requests.ToArray())
            if (!tasks.ContainsKey(path) && !assets.ContainsKey(path)) Begin(path, load);
        requests.Clear();
        await Task.WhenAll(tasks.Values.ToArray());
    }

    void Begin(string path, Func<Task> load)
    {
        var task = load();
        if (!task.IsCompleted) tasks[path] = task;
    }

    async Task Load<T>(string path) where T : class
    {
        using var cancellation = cancellations[path] = new();
        T? asset = null;
        try
        {
            asset = await Application.Instance.ResourceLoader.LoadAsync<T>(path, cancellation.Token);
            if (asset == null) Log.Warning($"There is no {typeof(T).Name} \"{path}\".");
        }
        catch (OperationCanceledException) { }
        catch (Exception e)
        {
            Log.Error($"\"{path}\" can't be loaded.", e);
        }
        assets[path] = asset;
        cancellations.Remove(path);
        tasks.Remove(path);
    }

    public bool TryGetAsset<T>(string path, out T? asset) where T : class
    {
        asset = GetAsset<T>(path);
        return asset is not (null or IMortal { IsAlive: false });
    }

    public T? GetAsset<T>(string path) where T : class => assets.GetValueOrDefault(path) as T;

    public void Cancel()
    {
        requests.Clear();
        foreach (var cancellation in cancellations.Values.ToArray()) cancellation.Cancel();
        tasks.Clear();
        cancellations.Clear();
    }

    public void Clear()
    {
        Cancel();
        foreach (object? asset in assets.Values) Application.Instance.ResourceLoader.Release(asset);
        assets.Clear();
    }

    public void Dispose() => Clear();
}
