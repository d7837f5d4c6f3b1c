namespace Vemlo;

/// <summary>What a master row names by address. It is loaded and released as a whole.</summary>
public abstract class RowAssets : IDisposable
{
    public abstract IReadOnlyList<string> AssetAddresses { get; }

    /// <summary>Why the last load failed.</summary>
    public abstract Exception? Error { get; }

    /// <summary>Starts whatever is missing.</summary>
    /// <returns>The loads to wait for; none when everything is here.</returns>
    public abstract IReadOnlyList<IAddressHandle> Load();

    /// <summary>Releases everything; it may be loaded again.</summary>
    public abstract void Dispose();
}

/// <param name="addresses">One asset each.</param>
public abstract class RowAssets<T>(params string[] addresses) : RowAssets where T : class
{
    readonly T?[] assets = new T?[addresses.Length];
    readonly List<IAddressHandle> handles = [];

    public override IReadOnlyList<string> AssetAddresses => addresses;

    public override Exception? Error => handles.Find(h => h.Error != null)?.Error;

    /// <summary>What lies at an address, in their order; null until it has come.</summary>
    protected T? this[int index] => assets[index];

    public override IReadOnlyList<IAddressHandle> Load()
    {
        if (!assets.Contains(null)) return [];
        // A caller that asks while it is still coming waits for the same load.
        if (handles.Exists(h => h.Status == AddressStatus.Loading) && Error == null) return handles;
        Dispose();
        for (int i = 0; i < addresses.Length; i++)
        {
            int place = i;
            IAddressHandle? handle = null;
            handle = AddressSystem.LoadAll<T>(addresses[i], asset =>
            {
                // What was given up while it came isn't ours any more.
                if (handle == null || handles.Contains(handle)) assets[place] = asset;
            });
            handles.Add(handle);
        }
        return handles;
    }

    public override void Dispose()
    {
        foreach (var handle in handles) handle.Release();
        handles.Clear();
        Array.Clear(assets);
        GC.SuppressFinalize(this);
    }
}
