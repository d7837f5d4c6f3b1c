namespace Engine;

/// <summary>
/// Loads assets by address. What several users want is loaded once and given up when the last one has released it; a bundle stays as
/// long as anything from it is in use.
/// </summary>
public static class AddressSystem
{
    static readonly List<IResourceLocator> Locators = [];
    /// <summary>Bundles may name their assets alike.</summary>
    static readonly Dictionary<(string? Provider, string Id, int Dependencies, Type Type), Operation> Operations = [];

    /// <summary>Asked in this order; the first whose id a location names loads it.</summary>
    public static List<ResourceProvider> Providers { get; } = [];

    public static void AddLocator(IResourceLocator locator)
    {
        if (!Locators.Contains(locator)) Locators.Add(locator);
    }

    /// <summary>All locations behind an address or label.</summary>
    public static IList<IResourceLocation> Locate(object key, Type? type = null)
    {
        foreach (var locator in Locators)
            if (locator.Locate(key, type, out var locations)) return locations!;
        return [];
    }

    /// <summary>The one asset behind an address.</summary>
    public static AddressHandle<T> Load<T>(object key) where T : class => Start<T>(key, null, single: true);

    /// <summary>Everything behind an address or label.</summary>
    /// <param name="onLoaded">Called for each asset as it arrives, before the handle completes.</param>
    public static AddressHandle<T> LoadAll<T>(object key, Action<T>? onLoaded = null) where T : class => Start(key, onLoaded, single: false);

    /// <summary>Brings what lies behind addresses into the cache, and keeps nothing in memory.</summary>
    /// <param name="progress">From 0 to 1.</param>
    public static async Task FetchAsync(IEnumerable<object> keys, IProgress<float>? progress = null)
    {
        var bundles = keys.SelectMany(key => Locate(key)).Where(location => location.HasDependencies).SelectMany(location => location.Dependencies);
        Operation[] operations = [.. bundles.Distinct().Select(bundle => Acquire(bundle, typeof(IBundleResource)))];
        try
        {
            for (int done = 0; done < operations.Length; done++)
            {
                await operations[done].Task;
                progress?.Report((done + 1f) / operations.Length);
            }
        }
        finally
        {
            foreach (var operation in operations) Release(operation);
        }
    }

    /// <summary>For tests and tools: everything is loaded anew from now on.</summary>
    public static void Reload() => Operations.Clear();

    static AddressHandle<T> Start<T>(object key, Action<T>? onLoaded, bool single) where T : class
    {
        var locations = Locate(key, typeof(T));
        if (locations.Count == 0) return new([], Task.FromException<IReadOnlyList<T>>(new KeyNotFoundException($"Nothing has the address \"{key}\".")));
        Operation[] operations = [.. (single ? locations.Take(1) : locations).Select(l => Acquire(l, typeof(T)))];
        return new(operations, Collect(operations, onLoaded));
    }

    static async Task<IReadOnlyList<T>> Collect<T>(Operation[] operations, Action<T>? onLoaded) where T : class
    {
        var results = new List<T>();
        foreach (var operation in operations)
        {
            var result = (T)(await operation.Task)!;
            results.Add(result);
            onLoaded?.Invoke(result);
        }
        return results;
    }

    internal static Operation Acquire(IResourceLocation location, Type type)
    {
        if (!Operations.TryGetValue((location.ProviderId, location.InternalId, location.DependencyHashCode, type), out var operation))
        {
            operation = new(location, type);
            Operations[operation.Key] = operation;
            operation.Begin(FindProvider(location));
        }
        operation.Users++;
        return operation;
    }

    internal static void Release(Operation operation)
    {
        if (--operation.Users > 0) return;
        Forget(operation);
        operation.End();
    }

    /// <summary>Requests from now on get a new load.</summary>
    static void Forget(Operation operation)
    {
        if (Operations.GetValueOrDefault(operation.Key) == operation) Operations.Remove(operation.Key);
    }

    static ResourceProvider? FindProvider(IResourceLocation location)
    {
        foreach (var provider in Providers)
            if (provider.ProviderId == location.ProviderId) return provider;
        return null;
    }

    /// <summary>One location being loaded, or loaded, for its users.</summary>
    internal sealed class Operation(IResourceLocation location, Type type)
    {
        readonly TaskCompletionSource<object?> completion = new();
        Operation[] dependencies = [];
        ResourceProvider? provider;
        ProvideHandle? handle;

        public (string? Provider, string Id, int Dependencies, Type Type) Key { get; } =
            (location.ProviderId, location.InternalId, location.DependencyHashCode, type);

        public int Users;

        public Task<object?> Task => completion.Task;

        public float Progress => Task.IsCompleted ? 1 : handle?.Progress() ?? 0;

        public async void Begin(ResourceProvider? by)
        {
            provider = by;
            try
            {
                if (by == null) throw new InvalidOperationException($"Nobody provides \"{location.InternalId}\" ({location.ProviderId}).");
                if (location.HasDependencies) dependencies = [.. location.Dependencies.Select(d => Acquire(d, typeof(IBundleResource)))];
                var results = await System.Threading.Tasks.Task.WhenAll(dependencies.Select(d => d.Task));
                handle = new(location, type, results, Complete);
                by.Provide(handle);
            }
            catch (Exception e)
            {
                Fail(e);
            }
        }

        void Complete(object? result, bool isSuccessful, Exception? error)
        {
            if (isSuccessful) completion.TrySetResult(result);
            else Fail(error ?? new InvalidDataException($"\"{location.InternalId}\" holds no {type.Name}."));
        }

        /// <summary>A failure is not shared: the next request tries again.</summary>
        void Fail(Exception error)
        {
            Forget(this);
            completion.TrySetException(error);
        }

        public async void End()
        {
            try
            {
                // A load under way is waited for: its bundle must not go while something is read from it.
                provider?.Release(location, await Task);
            }
            catch (Exception)
            {
                // Its users have heard of the failure; there is nothing to give back.
            }
            foreach (var dependency in dependencies) AddressSystem.Release(dependency);
        }
    }
}
