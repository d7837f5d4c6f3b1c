namespace Tests.Engine;

public sealed class TransformTests : WorldTest
{
    static void Near(Vector3 expected, Vector3 actual, float tolerance = 1e-4f) =>
        Assert.True(Vector3.Distance(expected, actual) < tolerance, $"expected {expected}, was {actual}");

    [Theory]
    [InlineData(0, 90, 0, 1, 0, 0)]
    [InlineData(90, 0, 0, 0, -1, 0)]
    [InlineData(90, 90, 0, 0, -1, 0)]
    [InlineData(0, 90, 90, 1, 0, 0)]
    [InlineData(30, 90, 0, .8660254f, -.5f, 0)]
    public void Angles_turn_about_z_then_x_then_y(float x, float y, float z, float toX, float toY, float toZ) =>
        Near(new(toX, toY, toZ), Vector3.Transform(Vector3.UnitZ, Turn.FromAngles(x, y, z)));

    [Theory]
    [InlineData(10, 20, 30)]
    [InlineData(300, 350, 5)]
    [InlineData(89, 180, 270)]
    [InlineData(90, 40, 0)]
    public void Angles_are_read_back_from_0_to_360(float x, float y, float z) =>
        Near(new(x, y, z), Turn.ToAngles(Turn.FromAngles(x, y, z)), .05f);

    [Fact]
    public void Turns_are_total()
    {
        Vector3[] directions = [default, Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ, new(1e-6f)];
        foreach (var a in directions)
            foreach (var b in directions)
            {
                var between = Turn.Between(a, b);
                Assert.False(float.IsNaN(between.LengthSquared()), $"{a} to {b}");
                if (a.Normal() != default && b.Normal() != default) Near(b, Vector3.Transform(a, between));
                Assert.False(float.IsNaN(Turn.Look(a, b).LengthSquared()), $"look {a}, up {b}");
                if (a.Normal() != default) Near(a, Vector3.Transform(Vector3.UnitZ, Turn.Look(a, b)));
            }
    }

    [Fact]
    public void A_child_is_right_the_moment_its_parent_moved()
    {
        var parent = new SceneObject("parent").Transform;
        var child = new SceneObject("child", parent).Transform;
        child.LocalPosition = new(1, 0, 0);
        Near(new(1, 0, 0), child.Position);
        parent.LocalPosition = new(0, 5, 0);
        parent.LocalAngles = new(0, 90, 0);
        parent.LocalScale = new(2);
        Near(new(0, 5, -2), child.Position);
    }

    [Fact]
    public void A_new_parent_keeps_the_place_in_the_world_or_the_local_one()
    {
        var parent = new SceneObject("parent").Transform;
        parent.LocalPosition = new(1, 2, 3);
        parent.LocalAngles = new(20, 40, 60);
        parent.LocalScale = new(2);
        var child = new SceneObject("child").Transform;
        child.LocalPosition = new(4, 5, 6);
        child.SetParent(parent);
        Near(new(4, 5, 6), child.Position);
        Near(new(.5f), child.LocalScale);
        child.SetParent(null);
        Near(new(4, 5, 6), child.Position);
        Near(Vector3.One, child.LocalScale);
        child.SetParent(parent, keepWorld: false);
        Near(new(4, 5, 6), child.LocalPosition);
        Assert.Throws<ArgumentException>(() => parent.SetParent(child));
    }
}
