using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>
/// A thing that instructors use. What is held has its origin in the middle of the grip and stands upright, the thumb being above;
/// what lies on the floor has it there. Sizes are those for a man of 1.72 m.
/// </summary>
sealed record Prop(string Name, Func<Piece> Make)
{
    public static readonly Prop[] All =
    [
        new("mat", Mat), new("bottle", Bottle), new("dumbbell", Dumbbell), new("towel", Towel), new("cup", Cup), new("needles", Needles),
        new("winder", Winder), new("sparkler", Sparkler),
    ];

    /// <summary>Clips move the node "GodNull"; the scene that lights the prop gives it its material.</summary>
    public string Template(string mesh) => $"<Object name=\"{Name}\"><Animator /><Object name=\"GodNull\"><Object name=\"{Name}\">"
        + $"<MeshRenderer mesh=\"{mesh}\" /></Object></Object></Object>";

    /// <summary>Rings of a rounded rectangle: side, rim and middle.</summary>
    static Piece Mat()
    {
        const int corners = 32;
        var piece = new Piece();
        (float Inset, float Height, Paint Paint)[] rings = [(0, 0, Paint.FoamEdge), (.3f, .6f, Paint.FoamEdge), (3, .6f, Paint.Foam)];
        foreach (var (inset, height, _) in rings)
            for (int i = 0; i < corners; i++)
            {
                var (sin, cos) = MathF.SinCos((i + .5f) * MathF.Tau / corners);
                float radius = 4 - inset;
                piece.Add(new(MathF.Sign(cos) * 28 + cos * radius, height, MathF.Sign(sin) * 90 + sin * radius),
                    height > 0 ? Vector3.UnitY : new(cos, 0, sin));
            }
        int middle = piece.Add(new(0, .6f, 0), Vector3.UnitY), last = (rings.Length - 1) * corners;
        for (int i = 0; i < corners; i++)
        {
            int next = (i + 1) % corners;
            for (int ring = 0; ring < last; ring += corners)
                piece.AddQuad(ring + i, ring + corners + i, ring + corners + next, ring + next, rings[ring / corners].Paint);
            piece.Triangles.Add(new(last + i, middle, last + next, Paint.Foam));
        }
        return piece;
    }

    static Piece Bottle() => new Piece().AddTurned(20,
        (-10, 0, Paint.Water), (-10, 2.7f, Paint.Water), (-9.4f, 3.2f, Paint.Water), (-3, 3.2f, Paint.Plastic), (-2.6f, 3.0f, Paint.Plastic),
        (2.2f, 3.0f, Paint.Plastic), (2.6f, 3.2f, Paint.Water), (5.2f, 3.2f, Paint.Water), (7.6f, 1.5f, Paint.PlasticCap),
        (7.6f, 1.8f, Paint.PlasticCap), (9.6f, 1.8f, Paint.PlasticCap), (9.6f, 0, Paint.PlasticCap));

    static Piece Dumbbell() => new Piece().AddTurned(18,
        (-10, 0, Paint.Iron), (-10, 3.4f, Paint.Iron), (-9.5f, 3.9f, Paint.Iron), (-6.9f, 3.9f, Paint.Iron), (-6.4f, 3.4f, Paint.Iron),
        (-6.4f, 1.4f, Paint.Grip), (0, 1.6f, Paint.Grip), (6.4f, 1.4f, Paint.Iron), (6.4f, 3.4f, Paint.Iron), (6.9f, 3.9f, Paint.Iron),
        (9.5f, 3.9f, Paint.Iron), (10, 3.4f, Paint.Iron), (10, 0, Paint.Iron));

    /// <summary>Held in the middle, both ends hanging.</summary>
    static Piece Towel()
    {
        static float Cloth(Vector3 p)
        {
            float spread = Mix(1.2f, 7.5f, Ramp(1, -16, p.Y)), wave = .8f * MathF.Sin(p.X * .9f) * Ramp(-2, -12, p.Y);
            float front = MathF.Abs(p.Z - 1.1f - wave) - .45f, back = MathF.Abs(p.Z + 1.1f - wave) - .45f;
            float ends = Cut(MathF.Min(front, back), MathF.Max(MathF.Abs(p.X) - spread, MathF.Max(p.Y, -32 - p.Y)), .6f);
            return Join(ends, Cone(p, new(-1, 0, 0), new(1, 0, 0), 1.8f, 1.8f), 1.2f);
        }
        var piece = SurfaceNets.Build(Cloth, new(-9, -34, -5), new(9, 4, 5), .65f, Paint.Towel);
        foreach (float y in (float[])[-27, -29]) piece.Band(p => p.Y - y, .5f, Paint.Accent);
        return Simplifier.Reduce(piece, 900);
    }

    /// <summary>Whoever drinks shows its foot, which is unglazed.</summary>
    static Piece Cup()
    {
        var piece = new Piece().AddTurned(22,
            (-4.2f, 0, Paint.China), (-4.2f, 1.8f, Paint.Wood), (-4.2f, 2.3f, Paint.Wood), (-3.9f, 2.5f, Paint.China), (0, 3.5f, Paint.China),
            (3.6f, 3.9f, Paint.China), (3.9f, 3.7f, Paint.China), (2.8f, 3.5f, Paint.Tea), (2.8f, 0, Paint.Tea));
        var handle = Spline.Smooth(12, new(3.6f, 2.2f, 0), new(5.9f, 2, 0), new(6.1f, -.6f, 0), new(3.2f, -1.6f, 0));
        return piece.AddTube(handle, .45f, .35f, Vector3.UnitZ, Paint.China, corners: 6);
    }

    /// <summary>Two needles with a small scarf that is not going to stay small.</summary>
    static Piece Needles()
    {
        var piece = new Piece();
        foreach (int side in (int[])[1, -1])
        {
            Vector3 end = new(side * 9, -2.5f, 0), point = new(-side * 4, 7, side * .4f);
            piece.AddTube([end, point], .28f, .28f, Vector3.UnitZ, Paint.Wood, corners: 6);
            piece.Append(Simplifier.Reduce(SurfaceNets.Around(end, 1.5f, p => (p - end).Length() - .7f, .3f, Paint.PlasticCap), 60));
        }
        static float Scarf(Vector3 p) => Cut(Cut(MathF.Abs(p.Z - .35f * MathF.Sin(p.Y * 2.4f)) - .55f, MathF.Abs(p.X) - 3.6f, .5f),
            MathF.Max(p.Y - 3.6f, -15 - p.Y), .5f);
        var scarf = SurfaceNets.Build(Scarf, new(-5, -17, -2), new(5, 5, 2), .45f, Paint.Wool);
        for (int i = 0; i < 4; i++)
        {
            float y = -13 + i * 4.2f;
            scarf.Band(p => p.Y - y, .7f, Paint.Accent);
        }
        return piece.Append(Simplifier.Reduce(scarf, 900));
    }

    /// <summary>The spool of a kite, with its string going up to where the kite must be.</summary>
    static Piece Winder() => new Piece().AddTurned(16,
            (-6, 0, Paint.Wood), (-6, 1.1f, Paint.Wood), (-2, 1.1f, Paint.Wood), (-2, 2.6f, Paint.PlasticCap), (-1.4f, 2.6f, Paint.PlasticCap),
            (-1.4f, 1.9f, Paint.Trim), (1.4f, 1.9f, Paint.Trim), (1.4f, 2.6f, Paint.PlasticCap), (2, 2.6f, Paint.PlasticCap),
            (2, 1.1f, Paint.Wood), (6, 1.1f, Paint.Wood), (6, 0, Paint.Wood))
        .AddTube([new(1.9f, 0, 0), new(60, 300, 150)], .12f, .12f, Vector3.UnitX, Paint.Trim, corners: 4);

    /// <summary>A wire with a grip; its upper half burns.</summary>
    static Piece Sparkler() => new Piece().AddTurned(10,
        (-7, 0, Paint.Grip), (-7, .7f, Paint.Grip), (6, .7f, Paint.Grip), (6.2f, .25f, Paint.Iron), (18, .25f, Paint.Iron), (18.2f, .5f, Paint.Water), (34, .5f, Paint.Water),
        (34, 0, Paint.Water));
}
