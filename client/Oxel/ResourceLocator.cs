namespace Oxel;

/// <summary>
/// All imported catalogs as one index of addresses and labels. An import works on a copy and replaces the index when it is complete, so
/// that a lookup meanwhile sees one state or the other.
/// </summary>
public sealed class ResourceLocator : IResourceLocator
{
    /// <summary>An asset needs its bundle, and that perhaps another one.</summary>
    const int MostLevels = 100;

    Index index = new();

    public string LocatorId => "OxelResourceLocator";

    public IEnumerable<object> Keys => [.. index.ByAddress.Keys, .. index.ByLabel.Keys];

    sealed class Index
    {
        public readonly Dictionary<string, IResourceLocation> ByAddress = [];
        public readonly Dictionary<string, List<IResourceLocation>> ByLabel = [];
        public readonly Dictionary<string, List<string>> LabelsOf = [];

        public Index() { }

        public Index(Index other)
        {
            ByAddress = new(other.ByAddress);
            ByLabel = other.ByLabel.ToDictionary(l => l.Key, l => l.Value.ToList());
            LabelsOf = new(other.LabelsOf);
        }
    }

    /// <summary>Adds a catalog; an address that was known already leads to the new location from now on.</summary>
    /// <exception cref="ArgumentException">An entry has no address, or needs others without end.</exception>
    public void Import(CatalogData catalogData) => Import([.. catalogData.items], new(index));

    /// <summary>Makes these catalogs the only ones. When one of them can't be used, all stays as it was.</summary>
    /// <inheritdoc cref="Import(CatalogData)"/>
    public void Replace(IEnumerable<CatalogData> catalogs) => Import([.. catalogs.SelectMany(catalog => catalog.items)], new());

    void Import(CatalogItemData[] items, Index next)
    {
        foreach (var item in items)
        {
            var location = item.resourceLocation;
            string address = string.IsNullOrEmpty(location.Address) ? item.address : location.Address;
            if (string.IsNullOrEmpty(address)) throw new ArgumentException($"\"{location.InternalId}\" has no address.");
            location.resourceLocator = this;
            if (next.LabelsOf.Remove(address, out var old))
                foreach (string label in old) next.ByLabel[label].Remove(next.ByAddress[address]);
            next.ByAddress[address] = location;
            if (item.labels == null) continue;
            next.LabelsOf[address] = item.labels;
            foreach (string label in item.labels)
            {
                if (!next.ByLabel.TryGetValue(label, out var locations)) next.ByLabel[label] = locations = [];
                locations.Add(location);
            }
        }
        var before = index;
        index = next;
        try
        {
            foreach (var item in items) item.resourceLocation.ComputeDependencyHash();
            var depths = new Dictionary<IResourceLocation, int>(ReferenceEqualityComparer.Instance);
            foreach (var item in items) DepthOf(item.resourceLocation, depths, 0);
        }
        catch
        {
            index = before;
            throw;
        }
    }

    /// <summary>Loads follow these steps one within the other: a damaged catalog must not lead them down for ever.</summary>
    static int DepthOf(IResourceLocation location, Dictionary<IResourceLocation, int> known, int level)
    {
        if (known.TryGetValue(location, out int depth)) return depth;
        // Locations that need each other in a circle are no deeper for it.
        known[location] = 0;
        if (location.HasDependencies && level <= MostLevels)
            foreach (var dependency in location.Dependencies) depth = Math.Max(depth, 1 + DepthOf(dependency, known, level + 1));
        if (Math.Max(depth, level) > MostLevels) throw new ArgumentException($"\"{location.InternalId}\" needs too many others in a row.");
        return known[location] = depth;
    }

    public bool Locate(object key, Type? type, out IList<IResourceLocation>? locations)
    {
        locations = null;
        var now = index;
        if (key is not string name) return false;
        if (now.ByAddress.TryGetValue(name, out var location)) locations = [location];
        else if (now.ByLabel.TryGetValue(name, out var labelled) && labelled.Count > 0) locations = labelled;
        return locations != null;
    }

    public void Clear() => index = new();

    /// <summary>Every location with all that it depends on, each once.</summary>
    public HashSet<IResourceLocation> GetAllLocations()
    {
        var all = new HashSet<IResourceLocation>(ReferenceEqualityComparer.Instance);
        foreach (var location in index.ByAddress.Values) Add(location);
        return all;

        void Add(IResourceLocation location)
        {
            if (!all.Add(location) || !location.HasDependencies) return;
            foreach (var dependency in location.Dependencies) Add(dependency);
        }
    }
}
