using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>One painted lock: a lens-shaped section that runs along a line and ends in a point.</summary>
sealed record Strand(float Width, float Thickness)
{
    /// <summary>Share of the width at the root, and where along it the lock is widest.</summary>
    public float Root { get; init; } = .45f;
    public float Widest { get; init; } = .38f;
    /// <summary>Larger: it stays broad until shortly before the tip.</summary>
    public float Taper { get; init; } = 1.45f;
    /// <summary>Degrees. Turned a little, neighbours overlap like shingles instead of lying flat.</summary>
    public float Twist { get; init; } = 14;
    public int Steps { get; init; } = 10;
    public Paint Paint { get; init; } = Paint.Hair;

    /// <summary>Across and outwards; the last corner is the hidden underside.</summary>
    static readonly Vector2[] Section = [new(-1, 0), new(-.56f, .76f), new(0, 1), new(.56f, .76f), new(1, 0), new(0, -.45f)];
    const float ScalpRadius = 9.5f, FarFromEdge = 3;

    /// <returns>How many vertices each step of the line has got.</returns>
    public int AddTo(Piece hair, ReadOnlySpan<Vector3> line)
    {
        int start = hair.Vertices.Count, last = line.Length - 1;
        for (int i = 0; i <= last; i++)
        {
            float t = i / (float)last, profile = Profile(t);
            Vector3 along = Unit(line[Math.Min(last, i + 1)] - line[Math.Max(0, i - 1)]), outwards = Scalp.Outwards(line[i]);
            outwards = Unit(outwards - along * Vector3.Dot(outwards, along));
            var (sin, cos) = MathF.SinCos(Twist * Degree * (1 - .5f * t));
            outwards = outwards * cos + Vector3.Cross(outwards, along) * sin;
            AddSection(hair, line[i], Vector3.Cross(outwards, along), outwards, Width * profile + .004f,
                Thickness * MathF.Pow(profile, .8f) + .003f, t);
        }
        for (int i = 0; i < last; i++)
            for (int k = 0; k < Section.Length; k++)
            {
                int next = (k + 1) % Section.Length, ring = start + i * Section.Length;
                hair.AddQuad(ring + k, ring + Section.Length + k, ring + Section.Length + next, ring + next, Paint);
            }
        return Section.Length;
    }

    float Profile(float t) => t < Widest
        ? Mix(Root, 1, Ramp(0, Widest, t))
        : MathF.Max(0, 1 - MathF.Pow((t - Widest) / (1 - Widest), Taper));

    static void AddSection(Piece hair, Vector3 centre, Vector3 across, Vector3 outwards, float width, float height, float along)
    {
        foreach (var corner in Section)
        {
            bool underside = corner.Y < 0;
            float x = corner.X * width;
            var p = centre + across * x + outwards * (corner.Y * height - x * x / (2 * ScalpRadius));
            var normal = Unit(across * (corner.X * .75f) + outwards * (underside ? -.8f : .85f));
            // Leaning towards one big egg joins the shadows of many locks.
            if (!underside) normal = Unit(Vector3.Lerp(normal, Unit(new(p.X, (p.Y - 12) * .8f, p.Z + 1)), .4f));
            float toEdge = underside ? FarFromEdge : width * (1 - MathF.Abs(corner.X));
            hair.Add(p, normal, default, new(toEdge, Scalp.RingOf(p), along));
        }
    }
}
