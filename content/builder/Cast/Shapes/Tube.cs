using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>Bands, frames and cables: an oval section swept along a line.</summary>
static class Tube
{
    /// <param name="width">Where the section's width points; it is made square to the line.</param>
    public static Piece AddTube(this Piece piece, Vector3[] line, float halfWidth, float halfHeight, Func<Vector3, Vector3> width, Paint paint,
        bool closed = false, int corners = 8)
    {
        int start = piece.Vertices.Count, last = line.Length - 1;
        for (int i = 0; i <= last; i++)
        {
            Vector3 before = line[i > 0 ? i - 1 : closed ? last - 1 : 0], after = line[i < last ? i + 1 : closed ? 1 : last];
            Vector3 along = Unit(after - before), across = width(line[i]);
            across = Unit(across - along * Vector3.Dot(across, along));
            var up = Vector3.Cross(along, across);
            for (int k = 0; k < corners; k++)
            {
                var (sin, cos) = MathF.SinCos(k * MathF.Tau / corners);
                piece.Add(line[i] + across * (cos * halfWidth) + up * (sin * halfHeight),
                    Unit(across * (cos / halfWidth) + up * (sin / halfHeight)));
            }
        }
        for (int i = 0; i < last; i++)
            for (int k = 0; k < corners; k++)
            {
                int next = (k + 1) % corners, ring = start + i * corners;
                piece.AddQuad(ring + k, ring + next, ring + corners + next, ring + corners + k, paint);
            }
        if (closed) return piece;
        for (int k = 2; k < corners; k++)
        {
            int end = start + last * corners;
            piece.Triangles.Add(new(start, start + k, start + k - 1, paint));
            piece.Triangles.Add(new(end, end + k - 1, end + k, paint));
        }
        return piece;
    }

    public static Piece AddTube(this Piece piece, Vector3[] line, float halfWidth, float halfHeight, Vector3 width, Paint paint,
        bool closed = false, int corners = 8) => piece.AddTube(line, halfWidth, halfHeight, _ => width, paint, closed, corners);
}
