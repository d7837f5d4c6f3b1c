namespace Tavit;

/// <summary>Loads assets by path: from the maps that were added, then from what the game ships.</summary>
public static class GameAssets
{
    static readonly List<GameAssetMap> AssetMaps = [];

    public static void AddAssetMap(GameAssetMap? map)
    {
        if (map != null && !AssetMaps.Contains(map)) AssetMaps.Add(map);
    }

    public static void RemoveAssetMap(GameAssetMap map) => AssetMaps.Remove(map);

    /// <param name="path">As the game ships it, or a file's path through a folder "Resources".</param>
    public static T? Load<T>(string path) where T : class
    {
        if (string.IsNullOrWhiteSpace(path)) return null;
        if (Path.IsPathRooted(path)) path = path.ToAssetPath();
        return Find<T>(path) ?? (path.ContainsResourcePath() ? Find<T>(path.ToResourcePath()) : null);
    }

    static T? Find<T>(string path) where T : class
    {
        foreach (var map in AssetMaps)
            if (map.FindAsset(path) is T found) return found;
        return Resources.Load<T>(path);
    }
}

/// <summary>Gives assets other paths than those under which they are stored. Letter case doesn't count.</summary>
public sealed class GameAssetMap : DataAsset
{
    public sealed class AssetRecord
    {
        [Authored] public string key = "";
        public object? asset;

        // Markup has to know what kind of asset a path means.
        [Authored] Template? Template { get => asset as Template; set => asset = value; }
        [Authored] TextureSet? TextureSet { get => asset as TextureSet; set => asset = value; }
        [Authored] Material? Material { get => asset as Material; set => asset = value; }
        /// <summary>Tables and all other data: their markup says what they are.</summary>
        [Authored] DataAsset? DataAsset { get => asset as DataAsset; set => asset = value; }
    }

    [Authored] AssetRecord[] records = [];
    Dictionary<string, object?>? assetMap;

    public IReadOnlyList<AssetRecord> Records => records;

    public void SetRecords(IEnumerable<AssetRecord>? newRecords) => (records, assetMap) = ([.. newRecords ?? []], null);

    public object? FindAsset(string key)
    {
        if (assetMap == null)
        {
            assetMap = new(StringComparer.OrdinalIgnoreCase);
            foreach (var record in records) assetMap[record.key] = record.asset;
        }
        return assetMap.GetValueOrDefault(key);
    }
}

/// <summary>Materials by keys, and one for all other keys. Letter case doesn't count.</summary>
public sealed class MaterialMap : DataAsset
{
    public sealed class MaterialRecord
    {
        [Authored] public string key = "";
        [Authored] public Material? material;
    }

    [Authored] Material? defaultMaterial;
    [Authored] MaterialRecord[] records = [];

    Dictionary<string, Material>? map;

    public Material? DefaultMaterial => defaultMaterial;

    public IReadOnlyList<MaterialRecord> Records => records;

    public bool TryGetValue(string key, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out Material? material)
    {
        if (map == null)
        {
            map = new(StringComparer.OrdinalIgnoreCase);
            foreach (var record in records)
                if (!string.IsNullOrWhiteSpace(record.key) && record.material != null) map[record.key] = record.material;
        }
        return map.TryGetValue(key, out material);
    }

    public Material? GetMatchOrDefault(string key) => TryGetValue(key, out var material) ? material : defaultMaterial;

    public void Clear() => (records, map) = ([], null);

    /// <summary>New records go behind the old ones and replace those of the same key.</summary>
    public void UpdateRecords(IReadOnlyCollection<MaterialRecord> newRecords)
    {
        var keys = newRecords.Select(r => r.key).ToHashSet(StringComparer.OrdinalIgnoreCase);
        (records, map) = ([.. records.Where(r => !keys.Contains(r.key)), .. newRecords], null);
    }
}
