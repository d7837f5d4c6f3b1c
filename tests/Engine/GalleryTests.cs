using Gallery;
using Tests.Engine.Graphics;

namespace Tests.Engine;

public sealed class GalleryTests : GraphicsTest
{
    public static TheoryData<string> Names => [.. Exhibit.All.OfType<EngineExhibit>().Select(exhibit => exhibit.Name)];

    [Theory]
    [MemberData(nameof(Names))]
    public void What_the_engine_can_do_is_shown_without_a_fault(string name)
    {
        global::Tests.Content.ShipBuilt();
        var faults = new List<string>();
        Log.Written += faults.Add;
        Loop.Wait(Exhibit.Find(name)!.Open());
        for (int i = 0; i < 150; i++) Loop.Step();
        Log.Written -= faults.Add;
        Assert.Empty(faults);
    }
}
