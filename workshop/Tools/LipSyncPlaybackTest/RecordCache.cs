namespace Tavit.LipSyncPlaybackTest;

/// <summary>Records in the order of their list, and by name: letter case doesn't count, and of equal names the last is found.</summary>
sealed class RecordCache<T> where T : class
{
    readonly T[] records;
    readonly Dictionary<string, T> map = new(StringComparer.OrdinalIgnoreCase);
    readonly Func<T, string> name;

    public RecordCache(IEnumerable<T> records, Func<T, string> name)
    {
        (this.records, this.name) = ([.. records], name);
        foreach (var record in this.records) map[name(record)] = record;
    }

    public int Count => records.Length;

    public T? Get(int index) => (uint)index < records.Length ? records[index] : null;

    public T? Get(string wanted) => map.GetValueOrDefault(wanted);

    public string GetName(int index) => Get(index) is { } record ? name(record) : "";
}
