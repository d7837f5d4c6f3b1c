using DALU2;

namespace Gallery;

/// <summary>All pictures that ship with the game, for views without an application that loads them.</summary>
sealed class ShippedPictures : IAssetMap
{
    public bool TryGetAsset<T>(string path, out T? asset) where T : class => (asset = GetAsset<T>(path)) != null;

    public T? GetAsset<T>(string path) where T : class => Resources.Load<T>(path);
}
