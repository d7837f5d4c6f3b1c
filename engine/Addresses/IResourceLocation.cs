namespace Engine;

/// <summary>Says what an address stands for and which provider can load it.</summary>
public interface IResourceLocation
{
    /// <summary>The name by which the provider loads it.</summary>
    string InternalId { get; }
    string? ProviderId { get; }
    IList<IResourceLocation> Dependencies { get; }
    int Hash(Type resultType);
    int DependencyHashCode { get; }
    bool HasDependencies { get; }
    object? Data { get; }
    string PrimaryKey { get; }
    Type? ResourceType { get; }
}

/// <summary>Knows locations by addresses and labels.</summary>
public interface IResourceLocator
{
    string LocatorId { get; }
    IEnumerable<object> Keys { get; }
    bool Locate(object key, Type? type, out IList<IResourceLocation>? locations);
}

/// <summary>A location's data that tells how much is still to be fetched for it.</summary>
public interface ILocationSizeData
{
    long ComputeSize(IResourceLocation location);
}

/// <summary>What the loading of a bundle gives.</summary>
public interface IBundleResource
{
    Bundle? GetAssetBundle();
}

/// <summary>Loads what some locations stand for.</summary>
public abstract class ResourceProvider
{
    public virtual string ProviderId => GetType().FullName!;

    /// <summary>Begins to load, and completes the handle when that has ended.</summary>
    public abstract void Provide(ProvideHandle handle);

    public virtual void Release(IResourceLocation location, object? asset) { }
}

/// <summary>One load that a provider was asked for.</summary>
public sealed class ProvideHandle(IResourceLocation location, Type type, IReadOnlyList<object?> dependencies, Action<object?, bool, Exception?> complete)
{
    public IResourceLocation Location { get; } = location;

    /// <summary>What the result should be; an array or list asks for several assets.</summary>
    public Type Type { get; } = type;

    /// <summary>What was loaded for the location's dependencies, in their order.</summary>
    public IReadOnlyList<object?> Dependencies { get; } = dependencies;

    public Func<float> Progress { get; set; } = static () => 0;

    public void Complete(object? result, bool isSuccessful, Exception? error) => complete(result, isSuccessful, error);
}
