/*
 * Times one frame of scrolling through a list of awards, status rows or shop cards. Open prepares
 * a temporary data folder and the shipped content, builds the view that Shown asks for and keeps
 * its ScrollArea in list. Scroll then moves that list and runs a frame, and Close removes the
 * scene and the folder.
 */
using DALU2;
using DaluFramework;
using Vemlo;

namespace Bench.App;

/// <summary>The game's longest lists while they scroll: a whole frame without the graphics card's part.</summary>
[InProcess, MemoryDiagnoser, WarmupCount(3), IterationCount(10)]
public class ListBenchmarks
{
    readonly string folder = Directory.CreateTempSubdirectory("vemlo").FullName;
    ScrollArea list = null!;

    /// <summary>Medals, rows of text, or the cards of a hundred songs.</summary>
    public enum Kind { Awards, Status, Shop }

    /// <summary>
    /// Each value is a case of its own, with its own Open and Close.
    /// </summary>
    [ParamsAllValues]
    public Kind Shown { get; set; }

    [GlobalSetup]
    public void Open()
    {
        // This comes before anything is opened, so that the benchmark works in its own folder.
        DataFolder.MoveTo(folder);
        ShippedContent.Open();
        MasterManager.Instance.Initialize();
        Loop.Begin();
        View view = Shown switch { Kind.Awards => OpenAwards(), Kind.Status => OpenStatus(), _ => OpenShop() };
        list = view.Object.Find<ScrollArea>()!;
        // Until what moves in has arrived.
        for (int i = 0; i < 60; i++) Loop.Step();
        Interface.Refresh();
    }

    [GlobalCleanup]
    public void Close()
    {
        // The cases share one process: a scene left behind would add its cost to the frames of the
        // next case.
        list.Object.Scene.Unload();
        Loop.Step();
        Directory.Delete(folder, recursive: true);
    }

    [Benchmark]
    public void Scroll()
    {
        // Seven further each frame, then round again: with a maximum of 1000, 994 is followed by
        // 1. The list has to be longer than its visible part, as the remainder by a maximum of
        // zero is not a number.
        list.Position = list.Position with { Y = (list.Position.Y + 7) % list.MaxPosition.Y };
        Loop.Step();
        Interface.Refresh();
    }

    static RecordNavigatedView OpenAwards()
    {
        var view = Loop.Wait(View.InstantiateWithTemplateAsync<RecordAwardListView>())!;
        var awards = MasterManager.Instance.Database.AwardTable.All;
        Loop.Wait(view.Initialize(awards, [.. awards.Select(award => award.Id)]));
        return view;
    }

    static RecordNavigatedView OpenStatus()
    {
        var view = Loop.Wait(View.InstantiateWithTemplateAsync<RecordStatusView>())!;
        view.ClearRows();
        // The same rows are added twice to make the list longer.
        foreach (var (label, value) in RecordStatusPresenter.Rows().Concat(RecordStatusPresenter.Rows())) view.AddRow(label, value);
        return view;
    }

    static ShopView OpenShop()
    {
        var view = Loop.Wait(RootView.InstantiateWithSceneAsync<ShopRootView>())!.ShopView;
        var songs = MasterManager.Instance.Database.MusicTable.All;
        // Songs repeat until there are a hundred cards: with 22 songs, card 22 shows song 0 again.
        // At least one song is needed for the remainder.
        Loop.Wait(view.Initialize([.. Enumerable.Range(0, 100).Select(i => songs[i % songs.Count])], [], new Pictures()));
        return view;
    }

    sealed class Pictures : IAssetMap
    {
        public T? GetAsset<T>(string path) where T : class => Resources.Load<T>(path);

        public bool TryGetAsset<T>(string path, out T? asset) where T : class => (asset = GetAsset<T>(path)) != null;
    }
}
