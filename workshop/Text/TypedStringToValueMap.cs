namespace Tavit;

/// <summary>Things that a text calls by name. For a name that nothing has, there is a usual thing, and a line in the log.</summary>
public sealed class TypedStringToValueMap<T>(IReadOnlyDictionary<string, T> map, T defaultValue)
{
    public T this[string key]
    {
        get
        {
            if (map.TryGetValue(key, out var value)) return value;
            Log.Error($"Value not found: {key}");
            return defaultValue;
        }
    }

    /// <summary>"" for a value that nothing here has.</summary>
    public string GetKey(T value) => map.FirstOrDefault(entry => EqualityComparer<T>.Default.Equals(entry.Value, value)).Key ?? "";
}
