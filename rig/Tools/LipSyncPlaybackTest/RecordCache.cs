namespace Tavit.LipSyncPlaybackTest;

/// <summary>Records in the order of their list, and by name: letter case doesn't count, and of equal names the last is found.</summary>
sealed class RecordCache<T>(IEnumerable<T> records, Func<T, string> name) where T : class
{
    readonly T[] records = [.. records];
    readonly Dictionary<string, T> map = new(records.Select(record => KeyValuePair.Create(name(record), record)).Reverse().DistinctBy(pair => pair.Key, StringComparer.OrdinalIgnoreCase),
        StringComparer.OrdinalIgnoreCase);

    public int Count => records.Length;

    public T? Get(int index) => (uint)index < records.Length ? records[index] : null;

    public T? Get(string wanted) => map.GetValueOrDefault(wanted);

    public string GetName(int index) => Get(index) is { } record ? name(record) : "";
}
