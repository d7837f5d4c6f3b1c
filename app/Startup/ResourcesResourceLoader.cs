/*
 * Wraps the static Resources in an instance loader, for code that takes an IResourceLoader, and in
 * static helpers that return the asset directly; none of them keeps what it loads.
 */
namespace Vemlo;

/// <summary>Loads what ships with the game.</summary>
public sealed class ResourcesResourceLoader : IResourceLoader
{
    public Task<T?> LoadAsync<T>(string path, CancellationToken token = default) where T : class => Resources.LoadAsync<T>(path, token);

    public async Task<Dictionary<string, T?>> LoadAllAsync<T>(IEnumerable<string> paths) where T : class
    {
        // Copied once, because the paths are gone through twice below.
        string[] all = [.. paths];
        var assets = await Task.WhenAll(all.Select(path => LoadAsync<T>(path)));
        var result = new Dictionary<string, T?>();
        // WhenAll keeps the order of its tasks, so assets[i] belongs to all[i]; a path given twice
        // makes Add throw.
        for (int i = 0; i < all.Length; i++) result.Add(all[i], assets[i]);
        return result;
    }

    /// <summary>
    /// Does nothing, so null or a repeated call has no effect.
    /// </summary>
    public void Release(object? asset) { }
}

public static class VemloResourceLoader
{
    /// <summary>At once, in this frame.</summary>
    public static T? Load<T>(string path) where T : class => Resources.Load<T>(path);
}

/// <summary>Shipped assets that are needed at once, by what they are.</summary>
public static class ResourceManager
{
    /// <summary>
    /// Id 12 loads "UI/Images/CharacterSelect/12".
    /// </summary>
    public static Sprite? LoadCharacterSelect(long characterId) => Resources.Load<Sprite>($"UI/Images/CharacterSelect/{characterId}");

    public static LiveCostumeSet? LoadLiveCostumeSet(string path) => Resources.Load<LiveCostumeSet>(path);
}
