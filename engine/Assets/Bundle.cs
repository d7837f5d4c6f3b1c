namespace Engine;

/// <summary>A pack of assets that is loaded and given up as a whole. Each asset is decoded once and shared.</summary>
public sealed class Bundle(string name, AssetPack pack) : IAssetSource, IDisposable
{
    readonly Dictionary<(string, Type), object> loaded = [];

    public string Name { get; } = name;

    public AssetPack Pack { get; } = pack;

    /// <summary>Markup inside the bundle finds its neighbours first, then what the game ships.</summary>
    public object? Load(string asset, Type type) => Find(asset, type) ?? Resources.Load(asset, type);

    public T? Load<T>(string asset) where T : class => (T?)Find(asset, typeof(T));

    /// <summary>All assets whose type fits, in the order of their names.</summary>
    public List<object> LoadAll(string asset, Type type)
    {
        var stored = Resources.StoredAs(type);
        return [.. Pack.Entries.Where(e => e.Type == stored && (e.Name == asset || e.Name.StartsWith(asset + "/", StringComparison.Ordinal)))
            .Select(e => e.Name).Order(StringComparer.Ordinal).Select(name => Find(name, type)).OfType<object>()];
    }

    /// <summary>The asset of exactly this name in the bundle itself.</summary>
    public object? Find(string asset, Type type)
    {
        if (loaded.TryGetValue((asset, type), out object? known)) return known;
        if (!Pack.TryGet(asset, Resources.StoredAs(type), out var data)) return null;
        return loaded[(asset, type)] = Resources.Decode(type, data, asset, this);
    }

    /// <summary>Frees what its assets hold on the graphics card and elsewhere.</summary>
    public void Dispose()
    {
        foreach (object asset in loaded.Values) (asset as IDisposable)?.Dispose();
        loaded.Clear();
    }
}
