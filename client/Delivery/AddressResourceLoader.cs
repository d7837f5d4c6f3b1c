using DaluFramework;
using Engine;

namespace DALU2;

/// <summary>Loads a screen's assets by address instead of from the shipped resources.</summary>
public sealed class AddressResourceLoader : IResourceLoader
{
    /// <summary>An asset that was asked for twice is held twice.</summary>
    readonly Dictionary<object, Stack<IDisposable>> handles = new(ReferenceEqualityComparer.Instance);

    public async Task<T?> LoadAsync<T>(string path, CancellationToken token = default) where T : class
    {
        var handle = AddressSystem.Load<T>(path);
        try
        {
            var asset = await handle;
            token.ThrowIfCancellationRequested();
            if (!handles.TryGetValue(asset, out var held)) handles[asset] = held = [];
            held.Push(handle);
            return asset;
        }
        catch
        {
            handle.Release();
            throw;
        }
    }

    public async Task<Dictionary<string, T?>> LoadAllAsync<T>(IEnumerable<string> paths) where T : class
    {
        string[] all = [.. paths];
        var assets = await Task.WhenAll(all.Select(path => LoadAsync<T>(path)));
        return all.Zip(assets).ToDictionary(p => p.First, p => p.Second);
    }

    public void Release(object? asset)
    {
        if (asset == null || !handles.TryGetValue(asset, out var held)) return;
        held.Pop().Dispose();
        if (held.Count == 0) handles.Remove(asset);
    }
}
