/*
 * Holds what the formatter read about one location and resolves its dependencies through the
 * ResourceLocator that imported it. Import sets resourceLocator first, then makes the new index
 * current and calls ComputeDependencyHash, which needs both.
 */
namespace Oxel;

/// <summary>One entry of a catalog. Dependencies are found by their ids when they are asked for.</summary>
public sealed class ResourceLocationData(string internalId) : IResourceLocation
{
    internal ResourceLocator? resourceLocator;
    int hashCode;
    string? providerId;
    List<string>? dependentInternalIds;

    public string InternalId { get; } = internalId;

    public string? ProviderId
    {
        get => providerId;
        set
        {
            providerId = value;
            // InternalId never changes, so the hash is renewed only here; until a provider is set
            // it is 0. String hashes differ between runs, so don't store it.
            hashCode = unchecked(InternalId.GetHashCode() * 31 + (value?.GetHashCode() ?? 0));
        }
    }

    public object? Data { get; set; }

    public string? Address { get; set; }

    public Type? ResourceType { get; set; }

    public string PrimaryKey => InternalId;

    public int DependencyHashCode { get; private set; }

    public bool HasDependencies => dependentInternalIds is { Count: > 0 };

    public void SetDependentInternalIds(List<string> ids) => dependentInternalIds = ids;

    public int Hash(Type resultType) => unchecked(hashCode * 31 + resultType.GetHashCode());

    /// <exception cref="KeyNotFoundException">A dependency is in no imported catalog.</exception>
    public IList<IResourceLocation> Dependencies => [.. (dependentInternalIds ?? []).Select(id =>
        resourceLocator!.Locate(id, null, out var found) ? found![0]
            : throw new KeyNotFoundException($"\"{InternalId}\" needs \"{id}\", which no catalog lists."))];

    internal void ComputeDependencyHash()
    {
        if (!HasDependencies) return;
        int hash = 17;
        // Uses the dependencies' own hashes, not their DependencyHashCode, so the order in which
        // Import visits the items doesn't matter.
        foreach (var dependency in Dependencies) hash = unchecked(hash * 31 + dependency.Hash(typeof(object)));
        DependencyHashCode = hash;
    }
}
