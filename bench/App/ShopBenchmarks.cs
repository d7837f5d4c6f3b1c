/*
 * Times one frame of the shop while its list scrolls. Open loads the shipped content, fills the
 * shop with a hundred cards and keeps its ScrollArea; each Scroll moves that and runs a frame with
 * an interface refresh.
 */
using BenchmarkDotNet.Attributes;
using DALU2;
using DaluFramework;
using Engine;
using Vemlo;

namespace Bench.App;

/// <summary>A shop with a hundred songs while its list scrolls: a whole frame without the graphics card's part.</summary>
[InProcess, MemoryDiagnoser, WarmupCount(3), IterationCount(10)]
public class ShopBenchmarks
{
    readonly string folder = Directory.CreateTempSubdirectory("vemlo").FullName;
    ScrollArea list = null!;

    [GlobalSetup]
    public void Open()
    {
        DataFolder.MoveTo(folder);
        ShippedContent.Open();
        MasterManager.Instance.Initialize();
        Loop.Begin();
        var shop = Loop.Wait(RootView.InstantiateWithSceneAsync<ShopRootView>())!.ShopView;
        var songs = MasterManager.Instance.Database.MusicTable.All;
        // The available songs repeat in order until there are a hundred, so the length of the list
        // does not depend on how many there are.
        Loop.Wait(shop.Initialize([.. Enumerable.Range(0, 100).Select(i => songs[i % songs.Count])], [], new Pictures()));
        list = shop.Object.Find<ScrollArea>()!;
        // A second or so of frames passes unmeasured, to let the opening settle.
        for (int i = 0; i < 60; i++) Loop.Step();
        Interface.Refresh();
    }

    [GlobalCleanup]
    public void Close()
    {
        list.Object.Scene.Unload();
        Loop.Step();
        Directory.Delete(folder, recursive: true);
    }

    [Benchmark]
    public void Scroll()
    {
        // The remainder takes the list back to the top after its end, so any number of calls keeps
        // scrolling.
        list.Position = list.Position with { Y = (list.Position.Y + 7) % list.MaxPosition.Y };
        Loop.Step();
        Interface.Refresh();
    }

    sealed class Pictures : IAssetMap
    {
        public T? GetAsset<T>(string path) where T : class => Resources.Load<T>(path);

        public bool TryGetAsset<T>(string path, out T? asset) where T : class => (asset = GetAsset<T>(path)) != null;
    }
}
