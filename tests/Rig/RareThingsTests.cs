using DALU2.Live.Character;
using Gallery;
using Tests.Engine.Graphics;

namespace Tests.Rig;

/// <summary>What no song, costume or view has yet, on the gallery's scenes.</summary>
public sealed class RareThingsTests : GraphicsTest, IDisposable
{
    readonly List<string> faults = [];

    public RareThingsTests()
    {
        Content.ShipBuilt();
        Log.Written += faults.Add;
    }

    public new void Dispose()
    {
        Log.Written -= faults.Add;
        base.Dispose();
    }

    [Theory]
    [InlineData("statue")]
    [InlineData("lit solids")]
    [InlineData("held things")]
    public void Stones_lamps_and_props_go_together_without_a_fault(string scene)
    {
        Loop.Wait(Exhibit.Find(scene)!.Build());
        for (int i = 0; i < 16; i++) Loop.Step(.5f);
        Assert.Empty(faults);
    }

    [Fact]
    public void A_timeline_leads_hair_through_a_storm_and_a_head_follows_a_ball()
    {
        Loop.Wait(Exhibit.Find("storm")!.Build());
        var man = LiveCharacterManager.Instance.GetCharacterView(0)!;
        var head = man.CharacterHead;
        var tail = man.GetBodyTransform("Tail3")!.Object.Get<SpringBone>()!;
        var round = Scene.All.SelectMany(scene => scene.FindAll<Director>()).Single(director => director.Object.Name == "Storm");

        Until(2.5);
        var blown = head.ToLocalPoint(tail.tailPos);
        Until(4.9);
        Assert.True(Vector3.Distance(blown, head.ToLocalPoint(tail.tailPos)) > .02f);
        Until(5.5);
        Assert.False(tail.Enabled);
        Until(6.3);
        Assert.True(tail.Enabled);
        // Three seconds later the ball is on his other side.
        float before = head.Forward.X;
        Until(9.3);
        Assert.True(MathF.Abs(before - head.Forward.X) > .1f, $"{before} {head.Forward.X}");
        Assert.Empty(faults);

        void Until(double time)
        {
            while (round.Time < time) Loop.Step(1f / 15);
        }
    }
}
