using static Content.Stage.Measures;

namespace Content.Stage;

/// <summary>
/// The arch behind the instructor. Its front is one long screen: u runs along it in metres from the left foot over the top to the right
/// foot, v across it from the inner to the outer edge.
/// </summary>
static class LightArch
{
    const int BendSteps = 56;
    const float Rim = .07f;

    public static readonly float Length = 2 * ArchCentreHeight + MathF.PI * (ArchInnerRadius + ArchWidth / 2);

    readonly record struct Station(Vector2 Centre, Vector2 Outwards, float Along)
    {
        public Vector3 At(float across, float forwards = 0) =>
            new(Centre + Outwards * (ArchInnerRadius + ArchWidth * across), forwards - ArchDistance);
    }

    static readonly Station[] Path =
    [
        new(Vector2.Zero, -Vector2.UnitX, 0),
        .. Enumerable.Range(0, BendSteps + 1).Select(i =>
        {
            var (sin, cos) = MathF.SinCos(MathF.PI * (1 - i / (float)BendSteps));
            return new Station(new(0, ArchCentreHeight), new(cos, sin), ArchCentreHeight + (Length - 2 * ArchCentreHeight) * i / BendSteps);
        }),
        new(Vector2.Zero, Vector2.UnitX, Length),
    ];

    public static StageMesh Screen()
    {
        var mesh = new StageMesh("Arch");
        foreach (var (a, b) in Path.Zip(Path.Skip(1)))
            mesh.Quad(a.At(0), b.At(0), b.At(1), a.At(1), Color.White, new(a.Along, 0), new(b.Along, 1));
        return mesh;
    }

    /// <summary>The white box around the screen.</summary>
    public static void AddCasing(StageMesh mesh)
    {
        var white = Color.Parse("F4F8FF").WithAlpha(0);
        foreach (var (a, b) in Path.Zip(Path.Skip(1)))
            foreach (var (inner, outer, side) in ((float, float, float)[])[(1, 1 + Rim, 1 + Rim), (-Rim, 0, -Rim)])
            {
                mesh.Quad(a.At(inner, .02f), b.At(inner, .02f), b.At(outer, .02f), a.At(outer, .02f), white);
                mesh.Quad(a.At(side, .02f), b.At(side, .02f), b.At(side, -ArchDepth), a.At(side, -ArchDepth), white);
            }
    }

    /// <summary>Along both edges of the screen, a little wider than the casing; v runs from -1 to 1 across each.</summary>
    public static StageMesh Tubes()
    {
        const float half = Rim / 2 + .04f, before = .05f;
        var mesh = new StageMesh("ArchTubes");
        foreach (float middle in (float[])[-Rim / 2, 1 + Rim / 2])
            foreach (var (a, b) in Path.Zip(Path.Skip(1)))
                mesh.Quad(a.At(middle - half, before), b.At(middle - half, before), b.At(middle + half, before), a.At(middle + half, before),
                    Color.White, new(a.Along, -1), new(b.Along, 1));
        return mesh;
    }

    /// <summary>Where lamps sit on the outer edge; 0 = left foot, 1 = right foot.</summary>
    public static Vector3 LampPlace(float share)
    {
        var (sin, cos) = MathF.SinCos(MathF.PI * (1 - share));
        float radius = ArchInnerRadius + ArchWidth + .22f;
        return new(cos * radius, ArchCentreHeight + sin * radius, -ArchDistance);
    }
}
