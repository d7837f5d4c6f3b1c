namespace Gallery;

/// <summary>Meshes made of numbers alone.</summary>
public static class Solids
{
    /// <summary>A ball, or a pillar with round ends when it is higher than wide.</summary>
    public static Mesh Ball(float radius = .5f, float height = 0)
    {
        const int Rings = 16, Sides = 32;
        var middle = new Vector3(0, MathF.Max(height / 2 - radius, 0), 0);
        // The ring in the middle is there twice, so that a pillar's ends can lie apart.
        var mesh = new Mesh { Name = "Ball" };
        mesh.Normals = [.. Enumerable.Range(0, (Rings + 2) * Sides).Select(i =>
        {
            int ring = i / Sides > Rings / 2 ? i / Sides - 1 : i / Sides;
            return Vector3.Transform(-Vector3.UnitY, Turn.FromAngles(ring * -180f / Rings, i % Sides * 360f / Sides, 0));
        })];
        mesh.Positions = [.. mesh.Normals.Select((n, i) => n * radius + (i / Sides > Rings / 2 ? middle : -middle))];
        mesh.Indices = Grid(Sides, Rings + 1);
        mesh.Changed();
        return mesh;
    }

    public static Mesh Box(Vector3 size)
    {
        var mesh = new Mesh { Name = "Box" };
        Quaternion[] sides = [.. Enumerable.Range(0, 4).Select(i => Turn.FromAngles(0, i * 90, 0)), Turn.FromAngles(90, 0, 0), Turn.FromAngles(-90, 0, 0)];
        Vector3[] corners = [new(-.5f, -.5f, -.5f), new(-.5f, .5f, -.5f), new(.5f, .5f, -.5f), new(.5f, -.5f, -.5f)];
        mesh.Positions = [.. sides.SelectMany(side => corners.Select(corner => Vector3.Transform(corner, side) * size))];
        mesh.Normals = [.. sides.SelectMany(side => Enumerable.Repeat(Vector3.Transform(-Vector3.UnitZ, side), 4))];
        mesh.Indices = [.. Enumerable.Range(0, 6).SelectMany(side => ((int[])[0, 1, 2, 0, 2, 3]).Select(corner => side * 4 + corner))];
        mesh.Changed();
        return mesh;
    }

    /// <summary>A sheet without normals, from its middle so far to both sides.</summary>
    public static Mesh Sheet(Vector3 right, Vector3 up)
    {
        var mesh = new Mesh { Name = "Sheet", Positions = [-right - up, up - right, right + up, right - up], Indices = [0, 1, 2, 0, 2, 3] };
        mesh.Changed();
        return mesh;
    }

    /// <summary>Joins rows of points that go round, the lowest row first, to a surface that is seen from outside.</summary>
    public static int[] Grid(int around, int rows) => [.. Enumerable.Range(0, rows * around).SelectMany(i =>
    {
        int next = i / around * around + (i + 1) % around;
        return (int[])[i, next, i + around, next, next + around, i + around];
    })];
}
