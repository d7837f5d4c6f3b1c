using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>The tools of a hairdresser: a cap on the scalp, falling locks, combed strands, tufts and curls.</summary>
sealed class HairBuilder(HeadShape head, int seed)
{
    /// <summary>In the head's space.</summary>
    public readonly Piece Piece = new() { Outline = .9f };
    /// <summary>One for each vertex.</summary>
    public readonly List<VertexWeights> Weights = [];
    readonly Dice dice = new(seed);

    public float Jitter(float size) => dice.Throw(size);

    /// <summary>Hair close to the head, so that no skin shows between the locks.</summary>
    /// <param name="hairline">The height above which hair grows at a place.</param>
    public void Cap(Func<Vector3, float> hairline, float thickness, Paint paint, Paint? crown = null)
    {
        var cap = SurfaceNets.Build(p => Cut(head.Skull(p) - thickness, hairline(p) - p.Y, .7f),
            new(-11, 0, -13), new(11, 25 + thickness, 11), .8f, paint);
        if (crown is { } top) cap.Fill(p => MathF.Max(15.5f - p.Y, 2 - p.Z), top);
        AddSolid(Simplifier.Reduce(cap, 1000));
    }

    /// <summary>Something without locks, which stays with the head.</summary>
    public void AddSolid(Piece solid)
    {
        // Far from any edge, so that no dark line is drawn.
        foreach (ref var v in solid.Span) v.Detail = new(3, .95f, 0);
        Piece.Append(solid);
        Weigh(solid.Vertices.Count, _ => VertexWeights.Only(HairBones.Head));
    }

    void Weigh(int count, Func<int, VertexWeights> weights)
    {
        for (int i = 0; i < count; i++) Weights.Add(weights(i));
    }

    /// <summary>High over the forehead, round the ears, low at the nape.</summary>
    public static Func<Vector3, float> Hairline(float nape, float forehead = 18) => p =>
    {
        float front = forehead - .05f * p.X * p.X, back = nape + 1.3f * MathF.Abs(MathF.Sin(p.X * 1.15f));
        if (p.Z > 5) return front;
        return p.Z > -1 ? Mix(10.2f, front, Ramp(-1, 5, p.Z)) : Mix(back, 10.2f, Ramp(-4.2f, -1, p.Z));
    };

    /// <summary>How a lock leaves the crown and where it ends. Angles in degrees, heights and lifts in centimetres.</summary>
    public sealed record Fall(float FromAzimuth, float FromPolar, float ToAzimuth, float TipHeight)
    {
        public float RootLift { get; init; } = .6f;
        public float Bulge { get; init; } = .8f;
        public float TipLift { get; init; } = .3f;
        public float Bend { get; init; }
        public float Clearance { get; init; } = .4f;
        /// <summary>Above 1 it first falls straight and turns late.</summary>
        public float TurnPower { get; init; } = 1;
    }

    public void Lock(Strand strand, Fall fall)
    {
        float tipPolar = Scalp.PolarOf(fall.TipHeight);
        Span<Vector3> line = stackalloc Vector3[strand.Steps + 1];
        for (int i = 0; i < line.Length; i++)
        {
            float t = i / (float)strand.Steps;
            float azimuth = Mix(fall.FromAzimuth, fall.ToAzimuth, MathF.Pow(t, fall.TurnPower)) + fall.Bend * MathF.Sin(t * MathF.PI) * t;
            float lift = Mix(fall.RootLift, fall.TipLift, t * t * t) + fall.Bulge * MathF.Sin(MathF.Min(1, t * 1.05f) * MathF.PI);
            line[i] = PushOut(Scalp.AtPolar(azimuth, Mix(fall.FromPolar, tipPolar, t), lift),
                fall.Clearance + strand.Thickness * .35f * (1 - t));
        }
        Add(strand, line, fall.ToAzimuth);
    }

    /// <summary>A strand through any points.</summary>
    /// <param name="hugScalp">Keeps its height over the scalp even where the line would cut through it.</param>
    /// <param name="heldPart">1: it never swings.</param>
    /// <param name="isTail">It swings with the tail instead of its side of the head.</param>
    public void Free(Strand strand, Vector3[] points, float azimuth, bool hugScalp = false, float heldPart = 0, float clearance = .45f,
        bool isTail = false)
    {
        Span<Vector3> line = stackalloc Vector3[strand.Steps + 1];
        Vector3[] shells = [.. points.Select(q => new Vector3(Scalp.Shell(q), 0, 0))];
        for (int i = 0; i < line.Length; i++)
        {
            float t = i / (float)strand.Steps;
            var p = Spline.At(points, t);
            float found = Scalp.Shell(p);
            if (hugScalp && found > .3f)
            {
                var middle = Scalp.Centre with { Y = MathF.Min(p.Y, Scalp.Centre.Y) };
                p = middle + (p - middle) * (Spline.At(shells, t).X / found);
            }
            // Roots stay inside the cap, so that the hairline is a line and no row of teeth.
            line[i] = PushOut(p, clearance * Ramp(0, .2f, t));
        }
        Add(strand, line, azimuth, heldPart, isTail);
    }

    /// <summary>Combed hair: strands side by side without gaps, each a soft ridge.</summary>
    /// <param name="surface">The place at a share of the way across and of the way from the roots to the ends.</param>
    /// <param name="freeEnds">Share of the length over which each strand runs out into a tip of its own; 0 when they are gathered.</param>
    public void Sheet(int strands, int rows, Func<float, float, Vector3> surface, float ridge, float freeEnds = 0, float heldPart = 1,
        Paint paint = Paint.Hair)
    {
        const int columns = 6;
        float[] borders = [.. Enumerable.Range(0, strands + 1).Select(i => (i + (i % strands == 0 ? 0 : Jitter(.36f))) / strands)];
        for (int strand = 0; strand < strands; strand++)
        {
            float left = borders[strand], middle = (left + borders[strand + 1]) / 2, half = middle - left;
            float height = ridge * (1 + Jitter(.3f)), length = 1 - freeEnds * (.25f + Jitter(.25f)), fadingLine = .08f + Jitter(.08f);
            int start = Piece.Vertices.Count;
            var end = surface(middle, length);
            for (int row = 0; row <= rows; row++)
                for (int column = 0; column <= columns; column++)
                {
                    float t = row / (float)rows, x = column * 2f / columns - 1, v = t * length;
                    float width = freeEnds > 0 ? 1 - MathF.Pow(Math.Clamp((t - 1 + freeEnds) / freeEnds, 0, 1), 1.6f) : 1;
                    float u = middle + half * x * width;
                    Vector3 p = surface(u, v), across = surface(u + .004f, v) - surface(u - .004f, v);
                    Vector3 along = surface(u, MathF.Min(v + .01f, 1)) - surface(u, MathF.Max(v - .01f, 0));
                    var outwards = Unit(Vector3.Cross(across, along));
                    if (Vector3.Dot(outwards, p - Scalp.Centre) < 0) outwards = -outwards;
                    float halfWidth = across.Length() * half * width / .008f;
                    // Ridges grow out of the hairline and lie down again where the hair is gathered.
                    float raised = height * Ramp(0, .25f, t) * (freeEnds > 0 ? width : Ramp(1.02f, .8f, t));
                    // Some of the lines between strands fade on their way.
                    float toEdge = .04f + fadingLine * MathF.Sin(t * MathF.PI) + MathF.Max(halfWidth, .45f) * (1 - MathF.Abs(x));
                    var normal = Unit(outwards + Unit(across) * (x * .55f * MathF.Min(1, raised * 2)));
                    normal = Unit(Vector3.Lerp(normal, Unit(new(p.X, (p.Y - 12) * .8f, p.Z + 1)), .4f));
                    Piece.Add(p + outwards * (raised * (1 - x * x)), normal, default, new(toEdge, Scalp.RingOf(p), t));
                }
            float azimuth = MathF.Atan2(end.X, end.Z) / Degree;
            Weigh((rows + 1) * (columns + 1), i => HairBones.At(azimuth, i / (columns + 1) / (float)rows * (1 - heldPart)));
            for (int row = 0; row < rows; row++)
                for (int column = 0; column < columns; column++)
                {
                    int a = start + row * (columns + 1) + column, b = a + 1, c = b + columns + 1, d = a + columns + 1;
                    var (pa, pb, pd) = (Piece.Vertices[a].Position, Piece.Vertices[b].Position, Piece.Vertices[d].Position);
                    if (Vector3.Dot(Vector3.Cross(pb - pa, pd - pa), Piece.Vertices[a].Normal) > 0) Piece.AddQuad(a, b, c, d, paint);
                    else Piece.AddQuad(b, a, d, c, paint);
                }
        }
    }

    /// <summary>A tuft that stands away from the head; droop pulls its tip down, sweep turns it around the head.</summary>
    public void Tuft(Strand strand, float azimuth, float polar, float length, float droop, float sweep)
    {
        Vector3 root = Scalp.AtPolar(azimuth, polar, .1f), up = Scalp.Outwards(root);
        var round = Unit(Vector3.Cross(Vector3.UnitY, up + new Vector3(0, 0, .01f)));
        Vector3 middle = root + up * (length * .55f) + round * (sweep * .3f), tip = root + up * length + round * sweep - Vector3.UnitY * droop;
        Free(strand, [root - up * .6f, middle, tip], azimuth, heldPart: .35f, clearance: .2f);
    }

    /// <summary>A C-shaped lock that lies on the hair, opened in any direction.</summary>
    public void Curl(Strand strand, Vector3 centre, Vector3 outwards, float radius, float startAngle, float sweep, float height)
    {
        var across = Unit(Vector3.Cross(Vector3.UnitY, outwards + new Vector3(.01f, 0, 0)));
        var up = Vector3.Cross(outwards, across);
        Span<Vector3> line = stackalloc Vector3[strand.Steps + 1];
        for (int i = 0; i < line.Length; i++)
        {
            float t = i / (float)strand.Steps, size = radius * (1 - .45f * t);
            var (sin, cos) = MathF.SinCos((startAngle + sweep * t) * Degree);
            line[i] = centre + (across * cos + up * sin) * size + outwards * (height * MathF.Sin(t * MathF.PI * .8f));
        }
        Add(strand, line, MathF.Atan2(centre.X, centre.Z) / Degree, .7f);
    }

    void Add(Strand strand, ReadOnlySpan<Vector3> line, float azimuth, float heldPart = 0, bool isTail = false)
    {
        int corners = strand.AddTo(Piece, line), steps = line.Length - 1;
        Weigh(corners * line.Length, i =>
        {
            float along = i / corners / (float)steps * (1 - heldPart);
            return isTail ? HairBones.OnTail(along) : HairBones.At(azimuth, along);
        });
    }

    Vector3 PushOut(Vector3 p, float clearance)
    {
        float distance = head.Skull(p);
        return distance < clearance ? p + Unit(Gradient(head.Skull, p)) * (clearance - distance) : p;
    }
}
