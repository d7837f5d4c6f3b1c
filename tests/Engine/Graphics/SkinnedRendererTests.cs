namespace Tests.Engine.Graphics;

public sealed class SkinnedRendererTests : PictureTest
{
    /// <summary>A small square: its left half hangs on one bone, its right half on another. A shape lifts the right half.</summary>
    public static Mesh Strip(int halves = 2)
    {
        Vector3[] points = [new(-.1f, -.1f, 0), new(-.1f, .1f, 0), new(.1f, .1f, 0), new(.1f, -.1f, 0)];
        var mesh = new Mesh
        {
            Positions = [.. points.Select(p => p - new Vector3(.2f, 0, 0)), .. points.Select(p => p + new Vector3(.2f, 0, 0))],
            Indices = [.. ((int[])[0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7])[..(halves * 6)]],
            BoneIndices = [0, 0, 0, 0, 1, 1, 1, 1],
            BoneWeights = [.. Enumerable.Repeat(Vector4.UnitX, 8)],
            Bones = ["Left", "Right"],
            BindPoses = [Matrix4x4.CreateTranslation(.2f, 0, 0), Matrix4x4.CreateTranslation(-.2f, 0, 0)],
            BlendShapes = [new("face.up", [4, 5, 6, 7], [.. Enumerable.Repeat(new Vector3(0, .3f, 0), 4)])],
        };
        mesh.Changed();
        return mesh;
    }

    [Fact]
    public void A_mesh_follows_bones_that_are_found_by_name_or_assigned_and_changes_its_shape()
    {
        Camera.IsOrthographic = true;
        Camera.OrthographicSize = .5f;
        var figure = new SceneObject("Figure");
        figure.Transform.Position = new(0, 0, 1);
        SceneObject left = new("Left", figure.Transform), right = new("Right", figure.Transform);
        (left.Transform.LocalPosition, right.Transform.LocalPosition) = (new(-.2f, 0, 0), new(.2f, 0, 0));
        var renderer = new SceneObject("Body", figure.Transform).Add<SkinnedRenderer>();
        (renderer.Mesh, renderer.Materials) = (Strip(), [new(Plain)]);
        AssertRows("..", "##", "..");

        left.Transform.LocalPosition += new Vector3(0, .3f, 0);
        AssertRows("#.", ".#", "..");

        renderer.SetShape(renderer.IndexOfShape("up"), 1);
        AssertRows("##", "..", "..");
        renderer.SetShape(0, 0);

        // Both halves on the left bone; the right one is drawn over it.
        renderer.Bones = [left.Transform, left.Transform];
        AssertRows("#.", "..", "..");
        // What hangs on a destroyed bone stays, what lacks one keeps the bind pose.
        renderer.Bones = [left.Transform, null];
        figure.Transform.Position = new(0, -.3f, 1);
        left.DestroyNow();
        AssertRows("..", "#.", ".#");

        renderer.Mesh = Strip(halves: 1);
        AssertRows("..", "#.", "..");
    }

    /// <summary>The left and the right half, 30 cm above the middle, in it and below it. 16 pixels show one metre.</summary>
    void AssertRows(params string[] rows)
    {
        Camera.Render();
        Assert.Equal(rows, ((int[])[3, 8, 12]).Select(y =>
            string.Concat(((int[])[4, 11]).Select(x => Target.ReadPixel(x, y).X > .5f ? '#' : '.'))));
    }
}
