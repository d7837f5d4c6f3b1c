using Content.Cast;

namespace Content.Stage;

/// <summary>Collects painted quads in the viewer's space and turns them into a mesh of the game.</summary>
/// <remarks>Alpha of the vertices' colours is the share of a paint that shines by itself.</remarks>
sealed class StageMesh(string name)
{
    readonly List<Vector3> positions = [], normals = [];
    readonly List<uint> colors = [];
    readonly List<Vector4> first = [], second = [];
    readonly List<int> indices = [];

    /// <summary>Corners in a round; texture coordinates run from the first to the third.</summary>
    /// <param name="third">A third coordinate for all of them.</param>
    public StageMesh Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color, Vector2 from = default, Vector2 to = default, float third = 0)
    {
        var normal = Sdf.Unit(Vector3.Cross(c - a, d - b));
        return Corners([(a, from), (b, new(to.X, from.Y)), (c, to), (d, new(from.X, to.Y))], normal, color, third);
    }

    StageMesh Corners(ReadOnlySpan<(Vector3 Place, Vector2 On)> corners, Vector3 normal, Color color, float third)
    {
        foreach (var (place, on) in corners) Add(place, normal, color, new(on, third, 0), default);
        return Join();
    }

    /// <summary>Four corners at once, whose meaning only their shader knows.</summary>
    public StageMesh Special(Vector3 place, Vector3 direction, Color color, Func<int, (Vector4 First, Vector4 Second)> corner)
    {
        for (int i = 0; i < 4; i++)
        {
            var (one, two) = corner(i);
            Add(place, direction, color, one, two);
        }
        return Join();
    }

    void Add(Vector3 place, Vector3 direction, Color color, Vector4 one, Vector4 two)
    {
        positions.Add(new(-place.X, place.Y, place.Z));
        normals.Add(new(-direction.X, direction.Y, direction.Z));
        colors.Add(color.Packed);
        first.Add(one);
        second.Add(two);
    }

    StageMesh Join()
    {
        int start = positions.Count - 4;
        indices.AddRange([start, start + 1, start + 2, start, start + 2, start + 3]);
        return this;
    }

    /// <summary>A box standing on its bottom centre, without underside.</summary>
    public StageMesh Box(Vector3 foot, Vector3 size, Color color)
    {
        Vector3 P(float x, float y, float z) => foot + new Vector3(x * size.X / 2, y * size.Y, z * size.Z / 2);
        Quad(P(-1, 0, 1), P(1, 0, 1), P(1, 1, 1), P(-1, 1, 1), color);
        Quad(P(1, 0, 1), P(1, 0, -1), P(1, 1, -1), P(1, 1, 1), color);
        Quad(P(-1, 0, -1), P(-1, 0, 1), P(-1, 1, 1), P(-1, 1, -1), color);
        return Quad(P(-1, 1, 1), P(1, 1, 1), P(1, 1, -1), P(-1, 1, -1), color);
    }

    /// <summary>Eight corners, facing the viewer.</summary>
    public void Disc(Vector3 centre, float radius, Color color)
    {
        Vector3 P(int corner)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * (corner + .5f) / 8);
            return centre + new Vector3(cos, sin, 0) * radius;
        }
        for (int i = 0; i < 8; i += 2) Quad(centre, P(i), P(i + 1), P(i + 2), color);
    }

    public Mesh Finish()
    {
        var mesh = new Mesh
        {
            Name = name, Positions = [.. positions], Normals = [.. normals], Colors = [.. colors], Uv0 = [.. first], Uv1 = [.. second],
            Indices = [.. indices],
        };
        mesh.Changed();
        return mesh;
    }
}
