namespace Tavit;

/// <summary>Named things that come and go together.</summary>
public interface IAssetSet<out T>
{
    string GetName();

    int GetAssetCount();

    string GetAssetName(int index);

    T GetAsset(int index);
}

/// <summary>Finds things by their names in all sets that are loaded. Where two have one name, the set that came later counts.</summary>
public sealed class AssetSetDatabase<T> where T : class
{
    readonly List<IAssetSet<T>> setList = [];
    readonly Dictionary<string, T> assetMap = [];

    public IReadOnlyList<IAssetSet<T>> Sets => setList;

    /// <returns>False when there is a set of that name already.</returns>
    public bool AddSet(IAssetSet<T> newSet)
    {
        if (FindSet(newSet.GetName()) != null)
        {
            Log.Error($"Set already exists: {newSet.GetName()}");
            return false;
        }
        setList.Add(newSet);
        AddAssets(newSet);
        return true;
    }

    /// <returns>The set that was removed.</returns>
    public IAssetSet<T>? RemoveSet(string setName)
    {
        if (FindSet(setName) is not { } removed) return null;
        setList.Remove(removed);
        assetMap.Clear();
        setList.ForEach(AddAssets);
        return removed;
    }

    /// <returns>Null when there aren't as many.</returns>
    public IAssetSet<T>? GetSet(int setIndex) => setList.ElementAtOrDefault(setIndex);

    public List<string> GetSetNames() => setList.ConvertAll(set => set.GetName());

    public bool HasSet(IAssetSet<T> set) => setList.Contains(set);

    public IAssetSet<T>? FindSet(string setName) => setList.Find(set => set.GetName() == setName);

    public T? FindAsset(string assetName) => assetMap.GetValueOrDefault(assetName);

    void AddAssets(IAssetSet<T> set)
    {
        for (int i = 0; i < set.GetAssetCount(); i++) assetMap[set.GetAssetName(i)] = set.GetAsset(i);
    }
}
