/*
 * Evaluates Catmull-Rom curves: At finds the segment that t falls into, and Blend mixes the four
 * points around it. Segments get equal shares of t, however long they are.
 */
namespace Content.Cast;

/// <summary>Smooth lines through points; t runs from 0 to 1.</summary>
static class Spline
{
    public static Vector3 At(ReadOnlySpan<Vector3> points, float t)
    {
        float x = Math.Clamp(t, 0, 1) * (points.Length - 1);
        // Keeps t = 1 in the last segment: with 5 points x is 4, i is 3 and the remainder 1, which
        // gives the last point.
        int i = Math.Min((int)x, points.Length - 2);
        Vector3 b = points[i], c = points[i + 1];
        // A missing neighbour is mirrored from the other side, so two points give a straight line.
        Vector3 a = i > 0 ? points[i - 1] : 2 * b - c, d = i + 2 < points.Length ? points[i + 2] : 2 * c - b;
        return Blend(a, b, c, d, x - i);
    }

    /// <summary>In the plane; the ends keep their own direction instead of going on straight.</summary>
    public static Vector2 At(ReadOnlySpan<Vector2> points, float t)
    {
        float x = Math.Clamp(t, 0, 1) * (points.Length - 1);
        int i = Math.Min((int)x, points.Length - 2);
        Vector3 Knot(ReadOnlySpan<Vector2> all, int k) => new(all[Math.Clamp(k, 0, all.Length - 1)], 0);
        var p = Blend(Knot(points, i - 1), Knot(points, i), Knot(points, i + 1), Knot(points, i + 2), x - i);
        return new(p.X, p.Y);
    }

    public static Vector3[] Smooth(int steps, params Vector3[] points)
    {
        var line = new Vector3[steps + 1];
        for (int i = 0; i <= steps; i++) line[i] = At(points, i / (float)steps);
        return line;
    }

    /// <summary>
    /// Runs from b to c with slopes (c - a) / 2 and (d - b) / 2, so neighbouring segments join
    /// without a kink.
    /// </summary>
    static Vector3 Blend(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) =>
        .5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - a - 3 * c + d) * (t * t * t));
}
