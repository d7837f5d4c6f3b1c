using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>
/// Ribbed borders at neck and arms. Where cloth ends on skin, two coarse surfaces meet at a flat angle and fray; a round band on that
/// line hides it and looks like a real collar.
/// </summary>
static class Piping
{
    const int Points = 56;

    public static void AddNeck(Piece piece, Func<Vector3, float> cloth, Func<Vector3, float> opening, float width, float depth, Paint paint) =>
        Add(piece, cloth, opening, width, paint, turn =>
        {
            var (sin, cos) = MathF.SinCos(turn);
            // High over the shoulders, lower behind, lowest in front: beginning outside the cloth leads to its outer side.
            return new(7.5f * sin, 140 + 6 * sin * sin - depth * MathF.Max(0, cos), (cos > 0 ? 8 + .6f * depth : 8.5f) * cos - 4.2f);
        });

    public static void AddArmHoles(Piece piece, Func<Vector3, float> cloth, Func<Vector3, float> opening, float shoulder, float width,
        Paint paint)
    {
        foreach (int side in (int[])[1, -1])
            Add(piece, cloth, opening, width, paint, turn =>
            {
                var (sin, cos) = MathF.SinCos(turn);
                return new((shoulder - 4.5f - 1.5f * cos) * side, 131.5f + 11 * cos, 8 * sin - 3);
            });
    }

    /// <summary>A round band where a plane cuts a limb.</summary>
    /// <param name="height">Half its thickness.</param>
    public static Piece AddRing(this Piece piece, Func<Vector3, float> limb, Vector3 centre, Vector3 axis, float halfWidth, float height,
        Paint paint, int corners = 8)
    {
        const int points = 28;
        Vector3 side = Unit(Vector3.Cross(axis, Vector3.UnitZ)), up = Vector3.Cross(side, axis);
        var line = new Vector3[points + 1];
        for (int i = 0; i <= points; i++)
        {
            var (sin, cos) = MathF.SinCos(i % points * MathF.Tau / points);
            Vector3 outwards = side * cos + up * sin;
            float inside = 0, outside = 14;
            for (int step = 0; step < 14; step++)
            {
                float middle = (inside + outside) / 2;
                if (limb(centre + outwards * middle) < 0) inside = middle;
                else outside = middle;
            }
            line[i] = centre + outwards * inside;
        }
        return piece.AddTube(line, halfWidth, height, axis, paint, closed: true, corners);
    }

    static void Add(Piece piece, Func<Vector3, float> cloth, Func<Vector3, float> opening, float width, Paint paint, Func<float, Vector3> guess)
    {
        var line = new Vector3[Points + 1];
        for (int i = 0; i < Points; i++)
        {
            var p = guess(i * MathF.Tau / Points);
            // Hopping between the two surfaces ends on the line that belongs to both.
            for (int step = 0; step < 14; step++) p = Towards(Towards(p, opening), cloth);
            line[i] = p;
        }
        line[Points] = line[0];
        piece.AddTube(line, width, .4f, p => Unit(Gradient(opening, p)), paint, closed: true);
    }

    static Vector3 Towards(Vector3 p, Func<Vector3, float> surface)
    {
        var gradient = Gradient(surface, p);
        var step = gradient * (surface(p) / MathF.Max(gradient.LengthSquared(), .1f));
        return step.Length() > 2 ? p - Unit(step) * 2 : p - step;
    }
}
