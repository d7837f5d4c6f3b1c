using Content.Cast;

namespace Tests.Cast;

public sealed class PropTests : WorldTest
{
    /// <summary>Clips of props move "GodNull", and the stage places a prop by the first thing below it.</summary>
    [Theory, InlineData("mat", 1.8f), InlineData("bottle", .19f), InlineData("dumbbell", .19f), InlineData("cup", .14f)]
    public void Props_hang_below_the_node_that_clips_move(string name, float diagonal)
    {
        var pack = new AssetPack();
        CastRoom.Jobs().Single(job => job.Name == "props").Make(pack);
        Resources.Replace(pack);

        var prop = Resources.Load<Template>("props/" + name)!.Instantiate();

        var held = prop.Transform.Find("GodNull")!.Children.Single();
        var bounds = held.Object.Components.OfType<MeshRenderer>().Single().Mesh!.Bounds;
        Assert.InRange((bounds.Max - bounds.Min).Length(), diagonal, diagonal * 1.3f);
        Assert.Contains(prop.Components, component => component is Animator);
    }
}
