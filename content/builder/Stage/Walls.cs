using static Content.Stage.Measures;

namespace Content.Stage;

/// <summary>Surfaces for pictures: u and v run from 0 to 1 as the viewer reads.</summary>
static class Walls
{
    /// <summary>Beside the arch.</summary>
    /// <param name="side">-1 is the viewer's left, 1 his right.</param>
    public static StageMesh BesideArch(string name, int side)
    {
        Vector3 inner = new(side * WallInner, 0, -WallInnerDistance), outer = new(side * WallOuter, 0, -WallOuterDistance);
        var (left, right) = side < 0 ? (outer, inner) : (inner, outer);
        return new StageMesh(name).Quad(left with { Y = WallBottom }, right with { Y = WallBottom }, right with { Y = WallTop }, left with { Y = WallTop },
            Color.White, Vector2.Zero, Vector2.One);
    }

    /// <summary>1 × 1 m about its middle, seen from where the viewer stands.</summary>
    public static StageMesh Square() =>
        new StageMesh("Square").Quad(new(-.5f, -.5f, 0), new(.5f, -.5f, 0), new(.5f, .5f, 0), new(-.5f, .5f, 0), Color.White, Vector2.Zero, Vector2.One);

    /// <summary>Turns a line round the upright axis: u runs round it, v from its first point to its last.</summary>
    /// <param name="line">Distances from the axis and heights, from below.</param>
    static StageMesh Turned(string name, params (float Radius, float Height)[] line)
    {
        const int parts = 32;
        var mesh = new StageMesh(name);
        for (int i = 0; i < line.Length - 1; i++)
            for (int part = 0; part < parts; part++)
            {
                var (from, to) = (new Vector2((float)part / parts, i / (line.Length - 1f)), new Vector2((part + 1f) / parts, (i + 1) / (line.Length - 1f)));
                mesh.Quad(At(line[i], from.X), At(line[i], to.X), At(line[i + 1], to.X), At(line[i + 1], from.X), Color.White, from, to);
            }
        return mesh;

        static Vector3 At((float Radius, float Height) point, float share) =>
            new(MathF.Sin(share * MathF.Tau) * point.Radius, point.Height, -MathF.Cos(share * MathF.Tau) * point.Radius);
    }

    /// <summary>Round the viewer, 1 m away.</summary>
    public static StageMesh Globe() =>
        Turned("Globe", [.. Enumerable.Range(0, 17).Select(i => (MathF.Sin(MathF.PI * i / 16), -MathF.Cos(MathF.PI * i / 16)))]);

    /// <summary>1 m wide and high, standing.</summary>
    public static StageMesh Pillar() => Turned("Pillar", (.5f, 0), (.5f, 1));

    /// <summary>1 × 1 × 1 m, standing.</summary>
    public static StageMesh Block() => new StageMesh("Block").Box(Vector3.Zero, Vector3.One, Color.White);

    /// <summary>
    /// Thin arches that repeat the large one, farther and farther away. u runs along each; v from 0 to 1 through all of them, a quarter for each.
    /// </summary>
    public static StageMesh Tunnel()
    {
        const int arches = 4, steps = 28;
        const float radius = 4.1f;
        var mesh = new StageMesh("Tunnel");
        for (int n = 0; n < arches; n++)
        {
            float distance = 21 + 6.5f * n, half = .26f + .06f * n;
            var path = Enumerable.Range(0, steps + 1).Select(i => MathF.SinCos(MathF.PI * (1 - i / (float)steps)))
                .Select(turn => (Place: new Vector2(turn.Cos * radius, ArchCentreHeight + turn.Sin * radius), Out: new Vector2(turn.Cos, turn.Sin)))
                .Prepend((new(-radius, 0), -Vector2.UnitX)).Append((new(radius, 0), Vector2.UnitX)).ToArray();
            for (int i = 0; i + 1 < path.Length; i++)
            {
                Vector3 At(int at, float side) => new(path[at].Place + path[at].Out * (half * side), -distance);
                mesh.Quad(At(i, -1), At(i + 1, -1), At(i + 1, 1), At(i, 1), Color.White,
                    new(i / (path.Length - 1f), n / (float)arches), new((i + 1) / (path.Length - 1f), (n + 1) / (float)arches));
            }
        }
        return mesh;
    }
}
