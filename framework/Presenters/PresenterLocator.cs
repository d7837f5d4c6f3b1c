using System.Collections;

namespace DaluFramework;

/// <summary>Names a presenter to open: its class, a name for messages, and the parameters of its load. Copies share the parameters.</summary>
public readonly struct PresenterLocator
{
    PresenterLocator(string name) : this(FrameworkClass(name), name, null) { }

    public PresenterLocator(Type? type, string? name, Dictionary<string, object?>? parameters) =>
        (Type, Name, Parameters) = (type, name, parameters ?? []);

    public PresenterLocator(Type type, Dictionary<string, object?>? parameters = null) : this(type, type.Name, parameters) { }

    /// <summary>The empty locator, which names nothing.</summary>
    public static PresenterLocator DefaultLocator => default;

    public string? Name { get; }

    /// <summary>Missing only on the empty locator.</summary>
    public Dictionary<string, object?>? Parameters { get; }

    public Type? Type { get; }

    public static PresenterLocator OfType<T>(Dictionary<string, object?>? parameters = null) => new(typeof(T), parameters);

    /// <summary>Accepts a boxed locator, or a dictionary with a "name" of a framework presenter and, if it has any, "parameters".</summary>
    public static bool TryConvert(object? source, out PresenterLocator result)
    {
        result = default;
        if (source is PresenterLocator locator)
        {
            result = locator;
            return true;
        }
        if (source is not IDictionary dictionary || !dictionary.Contains("name") || dictionary["name"] is not string name) return false;
        result = new(name);
        if (!dictionary.Contains("parameters") || dictionary["parameters"] is not IDictionary parameters) return true;
        foreach (DictionaryEntry entry in parameters)
            if (entry.Key is string key) result.Parameters![key] = entry.Value;
        return true;
    }

    static Type? FrameworkClass(string name) => typeof(PresenterLocator).Assembly.GetType("DaluFramework." + name);

    public override string ToString() => Name ?? "(nothing)";
}
