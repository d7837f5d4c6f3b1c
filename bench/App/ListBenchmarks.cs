using BenchmarkDotNet.Attributes;
using DaluFramework;
using Engine;
using Vemlo;

namespace Bench.App;

/// <summary>The long lists of the records while they scroll: a whole frame without the graphics card's part.</summary>
[InProcess, MemoryDiagnoser, WarmupCount(3), IterationCount(10)]
public class ListBenchmarks
{
    readonly string folder = Directory.CreateTempSubdirectory("vemlo").FullName;
    ScrollArea list = null!;

    /// <summary>Medals, or rows of text.</summary>
    [Params(true, false)]
    public bool Awards { get; set; }

    [GlobalSetup]
    public void Open()
    {
        DataFolder.MoveTo(folder);
        ShippedContent.Open();
        MasterManager.Instance.Initialize();
        Loop.Begin();
        list = (Awards ? OpenAwards() : OpenStatus()).Object.Find<ScrollArea>()!;
        Loop.Step();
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
        foreach (var (label, value) in RecordStatusPresenter.Rows().Concat(RecordStatusPresenter.Rows())) view.AddRow(label, value);
        return view;
    }
}
