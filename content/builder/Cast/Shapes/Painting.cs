namespace Content.Cast;

/// <summary>
/// Colours without textures: triangles are cut along the line where a function is zero, then get a paint, so that borders are as
/// crisp as vector graphics at any distance. The functions must be continuous.
/// </summary>
static class Painting
{
    /// <summary>Paints where <paramref name="region"/> is negative.</summary>
    /// <param name="over">Only what has this paint so far.</param>
    public static Piece Fill(this Piece piece, Func<Vector3, float> region, Paint paint, Paint? over = null)
    {
        CutAlong(piece, region);
        return Assign(piece, region, paint, over);
    }

    /// <summary>Paints a band around the line where <paramref name="line"/> is zero; it may be thinner than a triangle.</summary>
    public static Piece Band(this Piece piece, Func<Vector3, float> line, float halfWidth, Paint paint, Paint? over = null)
    {
        CutAlong(piece, p => line(p) - halfWidth);
        CutAlong(piece, p => line(p) + halfWidth);
        return Assign(piece, p => MathF.Abs(line(p)) - halfWidth, paint, over);
    }

    static Piece Assign(Piece piece, Func<Vector3, float> region, Paint paint, Paint? over)
    {
        var (triangles, vertices) = (piece.Triangles, piece.Vertices);
        Parallel.For(0, triangles.Count, i =>
        {
            var t = triangles[i];
            if (over is { } only && t.Paint != only) return;
            // New corners lie on the border itself; the middle tells the side.
            if (region((vertices[t.A].Position + vertices[t.B].Position + vertices[t.C].Position) / 3) < 0)
                triangles[i] = t with { Paint = paint };
        });
        return piece;
    }

    /// <summary>Cuts triangles of every paint: leaving some whole would tear the surface open when it is simplified.</summary>
    public static void CutAlong(Piece piece, Func<Vector3, float> line)
    {
        var values = new float[piece.Vertices.Count];
        Parallel.For(0, values.Length, i => values[i] = line(piece.Vertices[i].Position));
        var result = new List<Triangle>(piece.Triangles.Count);
        var cuts = new Dictionary<(int, int), int>();
        foreach (var t in piece.Triangles)
        {
            bool a = values[t.A] < 0, b = values[t.B] < 0, c = values[t.C] < 0;
            if (a == b && b == c)
            {
                result.Add(t);
                continue;
            }
            // Turned until the corner that is alone on its side comes first.
            var (lone, next, last) = b == c ? (t.A, t.B, t.C) : a == c ? (t.B, t.C, t.A) : (t.C, t.A, t.B);
            int first = CutEdge(lone, next), second = CutEdge(lone, last);
            Keep(lone, first, second);
            if (first == lone)
            {
                Keep(lone, next, second);
                Keep(next, last, second);
            }
            else
            {
                Keep(first, next, last);
                Keep(first, last, second);
            }

            void Keep(int x, int y, int z)
            {
                if (x != y && y != z && z != x) result.Add(new(x, y, z, t.Paint));
            }
        }
        piece.Triangles = result;

        // Where the surface bends, the middle of an edge lies beside it, and the border would wobble.
        Vertex OnSurface(Vertex v)
        {
            if (piece.Solid is not { } solid) return v;
            var gradient = Sdf.Gradient(solid, v.Position);
            var way = gradient * (solid(v.Position) / MathF.Max(gradient.LengthSquared(), .3f));
            return way.Length() < .4f ? v with { Position = v.Position - way } : v;
        }

        int CutEdge(int from, int to)
        {
            var edge = from < to ? (from, to) : (to, from);
            if (cuts.TryGetValue(edge, out int known)) return known;
            var (u, v) = edge;
            float t = values[u] / (values[u] - values[v]);
            // A cut close to a corner would leave a sliver; the corner itself is near enough.
            return cuts[edge] = t < .04f ? u : t > .96f ? v : piece.Add(OnSurface(Vertex.Between(piece.Vertices[u], piece.Vertices[v], t)));
        }
    }

    static int Add(this Piece piece, Vertex vertex)
    {
        piece.Vertices.Add(vertex);
        return piece.Vertices.Count - 1;
    }
}
