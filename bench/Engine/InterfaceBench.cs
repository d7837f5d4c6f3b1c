/*
 * Times an interface refresh when nothing, one position or one text has changed. Open builds the
 * screen from a template of 150 images with a text in each, and keeps one image to move and a text
 * from another to change. Its first refresh happens there, so the benchmarks measure only later
 * ones.
 */
namespace Bench.Engine;

/// <summary>A screen of 300 elements, half of them texts, without the graphics card's part.</summary>
[InProcess, MemoryDiagnoser, WarmupCount(3), IterationCount(10)]
public class InterfaceBench
{
    RectTransform moved = null!;
    Text changed = null!;
    int count;

    [GlobalSetup]
    public void Open()
    {
        Loop.Begin();
        string sheet = File.ReadAllText(Content.Repository.PathOf("content/interface/Style.xml"));
        StyleSheet.Current = StyleSheet.Read(sheet, "Style.xml");
        // Fifteen columns and ten rows: element 16 lies at 88,75.
        string elements = string.Concat(Enumerable.Range(0, 150).Select(i => $"""
            <Image at="{i % 15 * 88},{i / 15 * 75} 84x70" sprite="button.yellow"> <Text fill="0" text="{i}回目" fontSize="20" /> </Image>
            """));
        var root = new Template($"""<Box fill="0"><InterfaceLayer />{elements}</Box>""", "Bench.xml").Instantiate();
        moved = (RectTransform)root.Transform.Children[0];
        changed = root.Transform.Children[1].Object.Find<Text>()!;
        Interface.Refresh();
    }

    [GlobalCleanup]
    public void Close()
    {
        Console.WriteLine($"300 elements are {Interface.Cost.Quads} quads in {Interface.Cost.Draws} calls to the graphics card.");
        moved.Object.Scene.Unload();
        Loop.Step();
    }

    [Benchmark]
    public void Nothing_changes() => Interface.Refresh();

    [Benchmark]
    public void One_button_moves()
    {
        // The offset runs through 1 to 9 and 0, so it differs from the one before at each call.
        moved.Offset = new(++count % 10, 0);
        Interface.Refresh();
    }

    [Benchmark]
    public void One_text_changes()
    {
        // Both texts have the same characters in another order: the value changes each time, but
        // not its length.
        changed.Value = ++count % 2 == 0 ? "12回目" : "21回目";
        Interface.Refresh();
    }
}
