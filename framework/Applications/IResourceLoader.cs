namespace DaluFramework;

/// <summary>Loads assets for screens.</summary>
public interface IResourceLoader
{
    /// <returns>Null when there is no such asset.</returns>
    Task<T?> LoadAsync<T>(string path, CancellationToken token = default) where T : class;

    /// <exception cref="ArgumentException">A path stands there twice.</exception>
    Task<Dictionary<string, T?>> LoadAllAsync<T>(IEnumerable<string> paths) where T : class;

    void Release(object? asset);
}
