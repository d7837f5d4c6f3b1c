/*
 * Offers a power of two and a ball made by splitting an icosahedron. CreateIcoSphere empties the
 * three lists, fills in 12 corners and 20 faces, and lets Subdivide refine them level by level.
 * Edges are gathered only at the end, from the finished faces.
 */
namespace DALU2.Live;

public static class LiveMathUtil
{
    /// <summary>2 to this power.</summary>
    public static float Exp2(float x) => MathF.Exp(x * .6931472f);

    /// <summary>A ball of triangles of nearly the same size.</summary>
    /// <param name="edges">Pairs of points, the lower number first.</param>
    /// <param name="subdivisionLevel">Each level makes four triangles of one.</param>
    public static void CreateIcoSphere(List<Vector3> vertices, List<(int, int)> edges, List<(int, int, int)> faces, int subdivisionLevel)
    {
        const float a = .5257311f, b = .8506508f;
        vertices.Clear();
        edges.Clear();
        faces.Clear();
        vertices.AddRange([new(0, a, b), new(0, a, -b), new(0, -a, b), new(0, -a, -b), new(a, b, 0), new(a, -b, 0), new(-a, b, 0), new(-a, -b, 0),
            new(b, 0, a), new(-b, 0, a), new(b, 0, -a), new(-b, 0, -a)]);
        faces.AddRange([(0, 4, 6), (1, 4, 6), (2, 5, 7), (3, 5, 7), (4, 8, 10), (5, 8, 10), (6, 9, 11), (7, 9, 11), (8, 0, 2), (9, 0, 2),
            (10, 1, 3), (11, 1, 3), (0, 4, 8), (0, 6, 9), (1, 4, 10), (1, 6, 11), (2, 5, 8), (2, 7, 9), (3, 5, 10), (3, 7, 11)]);
        for (int level = 0; level < subdivisionLevel; level++) Subdivide(vertices, faces);
        // Two faces meet at each edge, so it turns up twice and the set lets it through once.
        // Level 0 gives 30 edges, level 1 gives 120.
        var known = new HashSet<(int, int)>();
        foreach (var (x, y, z) in faces)
            foreach (var edge in new[] { Ordered(x, y), Ordered(y, z), Ordered(z, x) })
                if (known.Add(edge)) edges.Add(edge);
    }

    static (int, int) Ordered(int x, int y) => (Math.Min(x, y), Math.Max(x, y));

    static void Subdivide(List<Vector3> vertices, List<(int, int, int)> faces)
    {
        var middles = new Dictionary<(int, int), int>();
        // Walks through a copy, because adding to the list during its own foreach would throw.
        foreach (var (x, y, z) in faces.ToArray())
        {
            int a = Middle(x, y), b = Middle(y, z), c = Middle(z, x);
            faces.AddRange([(x, a, c), (y, b, a), (z, c, b), (a, b, c)]);
        }
        // The old faces stand in front of four times as many new ones, so they are a fifth: of
        // 100, the first 20 go.
        faces.RemoveRange(0, faces.Count / 5);

        int Middle(int x, int y)
        {
            // Neighbouring faces thus share one point: at level 1, faces (0, 4, 6) and (1, 4, 6)
            // both get point 13.
            if (middles.TryGetValue(Ordered(x, y), out int middle)) return middle;
            vertices.Add(Vector3.Normalize(vertices[x] + vertices[y]));
            return middles[Ordered(x, y)] = vertices.Count - 1;
        }
    }
}
