/*
 * Answers the asset system's requests for addresses under "small/" from objects held in memory.
 * Offer replaces the whole table and empties the journal, Locate turns a key into a Location, and
 * Provide looks its address up and completes the request before it returns. There is one Instance,
 * so table and journal are shared state, and a test has to call Offer before it loads anything.
 */
namespace Tests.App.Stage;

/// <summary>Gives assets that a test makes for their addresses, at once; what it doesn't know fails.</summary>
sealed class SmallHost : ResourceProvider, IResourceLocator
{
    public static readonly SmallHost Instance = new();

    readonly Dictionary<string, object> assets = [];

    SmallHost()
    {
        AddressSystem.AddLocator(this);
        AddressSystem.Providers.Add(this);
    }

    /// <summary>Addresses in the order in which they were loaded; a released one has a "-" before it.</summary>
    public List<string> Journal { get; } = [];

    public void Offer(params IEnumerable<(string Address, object Asset)> offered)
    {
        assets.Clear();
        Journal.Clear();
        // When an address is offered twice, the later asset wins.
        foreach (var (address, asset) in offered) assets[address] = asset;
    }

    public string LocatorId => nameof(SmallHost);

    public IEnumerable<object> Keys => assets.Keys;

    public bool Locate(object key, Type? type, out IList<IResourceLocation>? locations)
    {
        locations = [new Location((string)key)];
        // Unknown names under the prefix are claimed too, so "small/missing" gets as far as
        // Provide and fails there.
        return ((string)key).StartsWith("small/", StringComparison.Ordinal);
    }

    public override void Provide(ProvideHandle handle)
    {
        string address = handle.Location.InternalId;
        Journal.Add(address);
        bool isKnown = assets.TryGetValue(address, out object? asset);
        handle.Complete(asset, isKnown, isKnown ? null : new IOException(address, new TimeoutException()));
    }

    public override void Release(IResourceLocation location, object? asset) => Journal.Add("-" + location.InternalId);

    sealed record Location(string InternalId) : IResourceLocation
    {
        public string ProviderId => Instance.ProviderId;
        public IList<IResourceLocation> Dependencies => [];
        public int DependencyHashCode => 0;
        public bool HasDependencies => false;
        public object? Data => null;
        public string PrimaryKey => InternalId;
        public Type? ResourceType => null;
        public int Hash(Type resultType) => InternalId.GetHashCode();
    }
}
