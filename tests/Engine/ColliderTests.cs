namespace Tests.Engine;

public sealed class ColliderTests : WorldTest
{
    /// <summary>Around (0, 1, 0) all shapes reach half a metre aside; pillar and box are two metres high. Rays go along z or straight down.</summary>
    [Theory]
    [InlineData(0, 1, -3, "ball pillar box")]
    [InlineData(.45f, 1.9f, -3, "box")]
    [InlineData(.2f, 1.9f, -3, "pillar box")]
    [InlineData(.45f, 1.4f, -3, "pillar box")]
    [InlineData(.6f, 1, -3, "")]
    [InlineData(0, 2.1f, -3, "")]
    [InlineData(0, 1, 3, "")]
    [InlineData(.2f, 5, 0, "ball pillar box")]
    [InlineData(.6f, 5, 0, "")]
    [InlineData(0, 1, 0, "")]
    public void Rays_meet_what_lies_before_them(float x, float y, float z, string expected)
    {
        var met = new List<string>();
        foreach (var (name, shape) in new (string, Collider)[]
        {
            ("ball", new SphereCollider()),
            ("pillar", new CapsuleCollider { Height = 2 }),
            ("box", new BoxCollider { Size = new(1, 2, 1) }),
        })
        {
            var thing = new SceneObject(name);
            shape.Center = Vector3.UnitY;
            thing.Add(shape);
            if (Collider.Meet(new(x, y, z), y == 5 ? -Vector3.UnitY : Vector3.UnitZ)?.Object == thing) met.Add(name);
            thing.DestroyNow();
        }
        Assert.Equal(expected, string.Join(' ', met));
    }

    [Fact]
    public void Shapes_turn_and_grow_with_their_objects()
    {
        var thing = new SceneObject("Log") { Transform = { LocalAngles = new(0, 0, 90), LocalScale = new(2, 2, 2) } };
        thing.Add(new CapsuleCollider { Height = 2 });
        Assert.NotNull(Collider.Meet(new(1.8f, 0, -5), Vector3.UnitZ));
        Assert.Null(Collider.Meet(new(0, 1.8f, -5), Vector3.UnitZ));
        thing.Active = false;
        Assert.Null(Collider.Meet(new(1.8f, 0, -5), Vector3.UnitZ));
    }
}
