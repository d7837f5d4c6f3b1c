namespace DALU2;

/// <summary>Loads assets by address instead of from the shipped resources, and keeps them until they are released or it is disposed.</summary>
public sealed class AddressResourceLoader : IResourceLoader, IDisposable
{
    /// <summary>An asset that was asked for twice is held twice.</summary>
    readonly Dictionary<object, Stack<IDisposable>> handles = new(ReferenceEqualityComparer.Instance);

    async Task<T?> IResourceLoader.LoadAsync<T>(string path, CancellationToken token) where T : class => await LoadAsync<T>(path, token);

    /// <exception cref="FileNotFoundException">It can't be had; the message names it and says why.</exception>
    public async Task<T> LoadAsync<T>(string path, CancellationToken token = default) where T : class
    {
        var handle = AddressSystem.Load<T>(path);
        try
        {
            await handle.WaitAsync().WaitAsync(token);
            token.ThrowIfCancellationRequested();
            var asset = await handle;
            if (!handles.TryGetValue(asset, out var held)) handles[asset] = held = [];
            held.Push(handle);
            return asset;
        }
        catch (Exception e)
        {
            handle.Release();
            if (e is OperationCanceledException) throw;
            throw new FileNotFoundException($"\"{path}\" can't be loaded: {e.Message}", e);
        }
    }

    public async Task<Dictionary<string, T?>> LoadAllAsync<T>(IEnumerable<string> paths) where T : class
    {
        string[] all = [.. paths];
        var assets = await Task.WhenAll(all.Select(path => LoadAsync<T>(path)));
        return all.Zip(assets).ToDictionary(p => p.First, p => (T?)p.Second);
    }

    public void Release(object? asset)
    {
        if (asset == null || !handles.TryGetValue(asset, out var held)) return;
        held.Pop().Dispose();
        if (held.Count == 0) handles.Remove(asset);
    }

    public void Dispose()
    {
        foreach (var handle in handles.Values.SelectMany(held => held)) handle.Dispose();
        handles.Clear();
    }
}
