namespace Engine;

/// <summary>Keywords that are on; a shader has a variant for each combination of those it knows.</summary>
public sealed class KeywordSet
{
    readonly HashSet<string> names = [];

    public bool this[string name]
    {
        get => names.Contains(name);
        set
        {
            if (value) names.Add(name); else names.Remove(name);
        }
    }

    public IReadOnlyCollection<string> Names => names;

    /// <summary>These and no others.</summary>
    public void Replace(params IEnumerable<string> others)
    {
        string[] wanted = [.. others];
        names.Clear();
        names.UnionWith(wanted);
    }
}
