using DALU2;
using Tests.Framework;

namespace Tests.Client;

public sealed class AssetMapTests : WorldTest
{
    readonly SlowLoader loader = new();

    public AssetMapTests() => TestApplication.Start().ResourceLoader = loader;

    [Fact]
    public void A_screen_gets_what_its_views_asked_for_and_gives_all_of_it_back()
    {
        var map = new AssetMap(beginLoadRequestsImmediately: false);
        map.RequireAsset<string>("a");
        map.RequireAsset<string>("a");
        map.RequireAsset<string>("missing");
        map.RequireAsset<string>("broken");
        Assert.Empty(loader.Asked);
        var all = map.LoadAllRequestsAsync();
        Assert.False(all.IsCompleted);
        loader.Finish();
        Loop.Wait(all);
        // What failed is not tried again, and of another type it is nothing.
        map.RequireAsset<string>("missing");
        Assert.Equal(["a", "missing", "broken"], loader.Asked);
        Assert.Equal(
            ("A", null, null, null),
            (map.GetAsset<string>("a"), map.GetAsset<string>("missing"), map.GetAsset<string>("broken"), map.GetAsset<Mesh>("a")));
        Assert.True(map.TryGetAsset<string>("a", out _));
        Assert.False(map.TryGetAsset<string>("missing", out _));

        map.RequireAsset<string>("late");
        var late = map.LoadAllRequestsAsync();
        map.Dispose();
        loader.Finish();
        Loop.Wait(late);
        Assert.Equal(["A"], loader.Released);
        Assert.Null(map.GetAsset<string>("late"));
    }

    sealed class SlowLoader : IResourceLoader
    {
        TaskCompletionSource gate = new();

        public List<string> Asked { get; } = [];

        public List<object> Released { get; } = [];

        public void Finish()
        {
            var before = gate;
            gate = new();
            before.SetResult();
        }

        public async Task<T?> LoadAsync<T>(string path, CancellationToken token = default) where T : class
        {
            Asked.Add(path);
            await gate.Task;
            token.ThrowIfCancellationRequested();
            return path == "missing" ? null : path == "broken" ? throw new InvalidDataException(path) : path.ToUpperInvariant() as T;
        }

        public Task<Dictionary<string, T?>> LoadAllAsync<T>(IEnumerable<string> paths) where T : class => throw new NotSupportedException();

        public void Release(object? asset)
        {
            if (asset != null) Released.Add(asset);
        }
    }
}
