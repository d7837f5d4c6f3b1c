/*
 * Simplifies a triangle mesh by collapsing its cheapest edges first. The constructor sums the
 * planes around each vertex into a quadric, adds walls along borders and queues the edges by cost.
 * Run takes them from the queue, refuses those that would harm the surface and hands the others to
 * Collapse, which queues the survivor's edges anew. Reduce changes the piece it is given and lets
 * vertices move to better places, while Coarser works on a copy and merges into one of the two
 * ends, so that its triangles can index the caller's vertices.
 */
using System.Runtime.InteropServices;

namespace Content.Cast;

/// <summary>
/// Takes away the edges whose loss changes the surface least (quadric error), until a wanted number of triangles is left.
/// Flat areas become coarse, outlines stay fine, and borders between paints are kept like creases.
/// </summary>
sealed class Simplifier
{
    /// <summary>
    /// BorderWeight is multiplied by the squared length of a border edge, the other two by that of
    /// the edge to collapse, so the same difference costs more across a long edge.
    /// </summary>
    const double BorderWeight = 6, NormalWeight = .15, DetailWeight = 4;
    /// <summary>A sleeve is straight here and bent in the game: an edge between two bones is worth more than it looks.</summary>
    const double JointWeight = .4;
    /// <summary>Where vertices can't slide along a border, it needs more of them to stay round.</summary>
    const double FixedBorderWeight = 100;
    /// <summary>How near to the edge of a strand its line is drawn, in centimetres.</summary>
    const float LineWidth = .15f;
    const int ManyOwners = -1;

    readonly Piece piece;
    /// <summary>
    /// The current positions while Run works; those in piece.Vertices are out of date until Run
    /// writes them back.
    /// </summary>
    readonly Vector3[] places;
    /// <summary>Where vertices may not move: which of the first ones each stands for now.</summary>
    readonly int[]? originals;
    readonly Func<int, VertexWeights>? weights;
    readonly Quadric[] quadrics;
    /// <summary>
    /// Indices into piece.Triangles, valid because dead triangles stay in the list until the
    /// collapsing is over. Empty for a vertex that was merged away.
    /// </summary>
    readonly List<int>[] trianglesAt;
    readonly int[] versions, marks;
    readonly bool[] dead;
    /// <summary>
    /// An edge can be queued more than once; an entry counts if both versions still match those of
    /// its ends.
    /// </summary>
    readonly PriorityQueue<(int A, int B, int VersionA, int VersionB), double> queue;
    int mark;

    public static Piece Reduce(Piece piece, int wantedTriangles)
    {
        if (piece.Triangles.Count > wantedTriangles) new Simplifier(piece).Run(wantedTriangles);
        return piece.Compact();
    }

    /// <summary>Nearly the same surface with fewer triangles, between some of the vertices that the piece has.</summary>
    /// <param name="weights">The bones that move each vertex, if any do.</param>
    public static List<Triangle> Coarser(Piece piece, int wantedTriangles, Func<int, VertexWeights>? weights)
    {
        // Run overwrites vertices and triangles, so it gets copies. The copy has no Solid, so Run
        // leaves out the new normals.
        var copy = new Piece { Vertices = [.. piece.Vertices], Triangles = [.. piece.Triangles] };
        var simplifier = new Simplifier(copy, keepsVertices: true, weights);
        simplifier.Run(wantedTriangles);
        int[] originals = simplifier.originals!;
        // A survivor takes over the original of the end it moved to, so no two survivors stand for
        // the same vertex.
        return copy.Triangles.ConvertAll(t => new Triangle(originals[t.A], originals[t.B], originals[t.C], t.Paint));
    }

    Simplifier(Piece piece, bool keepsVertices = false, Func<int, VertexWeights>? weights = null)
    {
        (this.piece, this.weights) = (piece, weights);
        int count = piece.Vertices.Count;
        if (keepsVertices) originals = [.. Enumerable.Range(0, count)];
        places = [.. piece.Vertices.Select(v => v.Position)];
        (quadrics, trianglesAt) = (new Quadric[count], new List<int>[count]);
        (versions, marks, dead) = (new int[count], new int[count], new bool[piece.Triangles.Count]);
        for (int i = 0; i < count; i++) trianglesAt[i] = new(8);
        var owners = new Dictionary<(int, int), int>(piece.Triangles.Count * 3 / 2);
        for (int i = 0; i < piece.Triangles.Count; i++)
        {
            var t = piece.Triangles[i];
            var normal = Facing(t.A, t.B, t.C);
            // The cross product is twice as long as the area, so a plane weighs as much as its
            // triangle: perpendicular sides of 2 and 3 give 6 / 2 = 3. A triangle without area
            // adds nothing.
            var plane = new Quadric(Sdf.Unit(normal), places[t.A], normal.Length() / 2);
            Learn(t.A);
            Learn(t.B);
            Learn(t.C);
            Own(t.A, t.B);
            Own(t.B, t.C);
            Own(t.C, t.A);

            void Learn(int v)
            {
                quadrics[v].Add(plane);
                trianglesAt[v].Add(i);
            }

            void Own(int a, int b)
            {
                ref int owner = ref CollectionsMarshal.GetValueRefOrAddDefault(owners, a < b ? (a, b) : (b, a), out bool second);
                // One triangle, or two with different paints, leave an index here, which makes the
                // edge a border; a second one with the same paint turns it into ManyOwners.
                owner = second && owner != ManyOwners && piece.Triangles[owner].Paint == t.Paint ? ManyOwners : i;
            }
        }
        foreach (var ((a, b), owner) in owners)
            if (owner != ManyOwners) ProtectBorder(a, b, piece.Triangles[owner]);
        queue = new(owners.Keys.Select(e => ((e.Item1, e.Item2, 0, 0), BestPlace(e.Item1, e.Item2).Cost)));
    }

    Vector3 Facing(int a, int b, int c) => Vector3.Cross(places[b] - places[a], places[c] - places[a]);

    /// <summary>A wall along the edge: leaving the border becomes expensive, sliding along it does not.</summary>
    void ProtectBorder(int a, int b, Triangle t)
    {
        // The wall contains the edge and stands upright on the triangle. An edge of length .5
        // gives it a weight of .25 * 6 = 1.5, or 25 when vertices are fixed.
        var edge = places[b] - places[a];
        var wall = new Quadric(Sdf.Unit(Vector3.Cross(edge, Facing(t.A, t.B, t.C))), places[a], edge.LengthSquared() * (originals == null ? BorderWeight : FixedBorderWeight));
        quadrics[a].Add(wall);
        quadrics[b].Add(wall);
    }

    (Vector3 Place, double Cost) BestPlace(int a, int b)
    {
        var sum = quadrics[a];
        sum.Add(quadrics[b]);
        // With fixed vertices the two ends are the only candidates; Collapse and WouldBeLine rely
        // on that when they compare places exactly.
        Vector3 pa = places[a], pb = places[b], best = originals == null ? (pa + pb) / 2 : pa;
        double cost = sum.Error(best);
        // Planes that are almost parallel can meet far away, so their best point must be nearer to
        // the middle than the edge is long.
        if (originals == null && sum.Minimum() is { } ideal && (ideal - best).LengthSquared() < (pa - pb).LengthSquared())
            (best, cost) = (ideal, sum.Error(ideal));
        if (sum.Error(pa) < cost) (best, cost) = (pa, sum.Error(pa));
        if (sum.Error(pb) < cost) (best, cost) = (pb, sum.Error(pb));
        // Two-tone shading shows the normals, so they count as much as the shape.
        double unlike = NormalWeight * (1 - Vector3.Dot(piece.Vertices[a].Normal, piece.Vertices[b].Normal));
        if (originals != null) unlike += DetailWeight * (piece.Vertices[a].Detail - piece.Vertices[b].Detail).LengthSquared();
        if (weights != null) unlike += JointWeight * weights(originals![a]).Unlike(weights(originals[b]));
        // Rounding can push the error below zero. The 1e-6 lets short edges go first where the
        // surface is flat. Ends 2 apart with perpendicular normals add about .15 * 4 = .6.
        return (best, Math.Max(cost, 0) + (unlike + 1e-6) * (pa - pb).LengthSquared());
    }

    /// <summary>
    /// Ends at the wanted number or when the queue is empty, so more triangles may remain. An edge
    /// inside the surface takes two with it: 101 becomes 99 when 100 are wanted.
    /// </summary>
    void Run(int wanted)
    {
        int count = piece.Triangles.Count;
        while (count > wanted && queue.TryDequeue(out var edge, out _))
        {
            var (a, b, versionA, versionB) = edge;
            // One end has changed since this was queued; if the edge still exists, Collapse has
            // queued it again at its new cost.
            if (versions[a] != versionA || versions[b] != versionB) continue;
            var place = BestPlace(a, b).Place;
            // A refused edge is dropped, and comes back when a later collapse changes one of its
            // ends.
            if (WouldPinch(a, b) || WouldFlip(a, b, place) || WouldFlip(b, a, place)) continue;
            if (originals != null && (WouldBeLine(a, b, place) || WouldBeLine(b, a, place))) continue;
            count -= Collapse(a, b, place);
        }
        int i = 0;
        // RemoveAll asks in the order of the list, so i is the index of the triangle in question.
        piece.Triangles.RemoveAll(_ => dead[i++]);
        var span = piece.Span;
        for (int v = 0; v < span.Length; v++) span[v].Position = places[v];
        // Fewer corners, but each with the true direction of the surface: the light still runs smoothly over it.
        if (piece.Solid is { } solid)
            Parallel.For(0, places.Length, v =>
            {
                if (trianglesAt[v].Count > 0)
                    piece.Vertices[v] = piece.Vertices[v] with { Normal = Sdf.Unit(Sdf.Gradient(solid, places[v], .22f)) };
            });
    }

    /// <summary>Two ends may only meet when their common neighbours are exactly the tips of the triangles between them.</summary>
    bool WouldPinch(int a, int b)
    {
        // Counts the triangles on the edge (shared) and the vertices joined to both ends (common).
        // Inside a surface both are usually 2; a third common neighbour has no triangle on the
        // edge, and the collapse would pinch the surface there.
        int shared = 0, common = 0;
        mark++;
        foreach (int i in trianglesAt[a])
        {
            var t = piece.Triangles[i];
            if (t.A == b || t.B == b || t.C == b) shared++;
            marks[t.A] = marks[t.B] = marks[t.C] = mark;
        }
        // Neighbours of a now carry the value of around. The ends get the next mark so that they
        // don't count, and so does each vertex once seen, so that none counts twice.
        int around = mark++;
        marks[a] = marks[b] = mark;
        foreach (int i in trianglesAt[b])
        {
            var t = piece.Triangles[i];
            Count(t.A);
            Count(t.B);
            Count(t.C);
        }
        return common != shared;

        void Count(int v)
        {
            if (marks[v] == around) common++;
            marks[v] = mark;
        }
    }

    bool WouldFlip(int moved, int partner, Vector3 target)
    {
        foreach (int i in trianglesAt[moved])
        {
            var t = piece.Triangles[i];
            if (t.A == partner || t.B == partner || t.C == partner) continue;
            // Turned but not reversed, so both cross products follow the triangle's own winding.
            var (b, c) = t.A == moved ? (t.B, t.C) : t.B == moved ? (t.C, t.A) : (t.A, t.B);
            Vector3 before = Facing(moved, b, c), after = Vector3.Cross(places[b] - target, places[c] - target);
            // Refuses a turn of more than about 73 degrees, whose cosine is .3. Without area
            // before or after, both sides are 0 and the triangle passes.
            if (Vector3.Dot(before, after) < .3f * before.Length() * after.Length()) return true;
        }
        return false;
    }

    /// <summary>A triangle with all corners on drawn lines would be filled with their colour.</summary>
    bool WouldBeLine(int moved, int partner, Vector3 target)
    {
        // An end that stays, or is on a line already, adds no new corner to a line. Where Detail.X
        // is 0 everywhere, nothing is refused.
        if (target == places[moved] || !IsOnLine(partner) || IsOnLine(moved)) return false;
        foreach (int i in trianglesAt[moved])
        {
            var t = piece.Triangles[i];
            if (t.A == partner || t.B == partner || t.C == partner) continue;
            var (b, c) = t.A == moved ? (t.B, t.C) : t.B == moved ? (t.C, t.A) : (t.A, t.B);
            if (IsOnLine(b) && IsOnLine(c)) return true;
        }
        return false;
    }

    bool IsOnLine(int v) => piece.Vertices[v].Detail.X < LineWidth;

    int Collapse(int a, int b, Vector3 place)
    {
        var edge = places[b] - places[a];
        // The place may lie beside the edge, so the other values are blended at the nearest point
        // on it. The lower limit avoids a division by zero when both ends coincide.
        float t = Math.Clamp(Vector3.Dot(place - places[a], edge) / MathF.Max(edge.LengthSquared(), 1e-9f), 0, 1);
        piece.Vertices[a] = Vertex.Between(piece.Vertices[a], piece.Vertices[b], t);
        if (originals != null && place == places[b]) originals[a] = originals[b];
        places[a] = place;
        quadrics[a].Add(quadrics[b]);
        versions[a]++;
        versions[b]++;
        int removed = 0;
        foreach (int i in trianglesAt[b])
        {
            var old = piece.Triangles[i];
            if (old.A == a || old.B == a || old.C == a)
            {
                dead[i] = true;
                removed++;
                // The list of b is being walked here and must not change; it is cleared after the
                // loop.
                if (old.A != b) trianglesAt[old.A].Remove(i);
                if (old.B != b) trianglesAt[old.B].Remove(i);
                if (old.C != b) trianglesAt[old.C].Remove(i);
                continue;
            }
            piece.Triangles[i] = new(old.A == b ? a : old.A, old.B == b ? a : old.B, old.C == b ? a : old.C, old.Paint);
            trianglesAt[a].Add(i);
        }
        trianglesAt[b].Clear();
        // Marks a as seen, so that it is not paired with itself and each neighbour is queued once.
        marks[a] = ++mark;
        foreach (int i in trianglesAt[a])
        {
            var t2 = piece.Triangles[i];
            Enqueue(t2.A);
            Enqueue(t2.B);
            Enqueue(t2.C);
        }
        return removed;

        void Enqueue(int v)
        {
            if (marks[v] == mark) return;
            marks[v] = mark;
            queue.Enqueue((a, v, versions[a], versions[v]), BestPlace(a, v).Cost);
        }
    }

    /// <summary>The sum of squared distances to a set of planes.</summary>
    struct Quadric
    {
        /// <summary>
        /// One half of a symmetric 4 x 4 matrix; w stands for the plane's offset, the rest for its
        /// normal.
        /// </summary>
        double xx, xy, xz, xw, yy, yz, yw, zz, zw, ww;

        public Quadric(Vector3 n, Vector3 point, double weight)
        {
            double w = -Vector3.Dot(n, point);
            (xx, xy, xz, xw) = (weight * n.X * n.X, weight * n.X * n.Y, weight * n.X * n.Z, weight * n.X * w);
            (yy, yz, yw) = (weight * n.Y * n.Y, weight * n.Y * n.Z, weight * n.Y * w);
            (zz, zw, ww) = (weight * n.Z * n.Z, weight * n.Z * w, weight * w * w);
        }

        public void Add(in Quadric q)
        {
            xx += q.xx;
            xy += q.xy;
            xz += q.xz;
            xw += q.xw;
            yy += q.yy;
            yz += q.yz;
            yw += q.yw;
            zz += q.zz;
            zw += q.zw;
            ww += q.ww;
        }

        /// <summary>
        /// Sums weight * (n . p + w)^2 over the planes. The plane y = 2 with weight 3 has yy = 3,
        /// yw = -6 and ww = 12; at y = 4 that makes 48 + 12 - 48 = 12, which is 3 * 2^2.
        /// </summary>
        public readonly double Error(Vector3 p) =>
            xx * p.X * p.X + yy * p.Y * p.Y + zz * p.Z * p.Z + ww
            + 2 * (xy * p.X * p.Y + xz * p.X * p.Z + yz * p.Y * p.Z + xw * p.X + yw * p.Y + zw * p.Z);

        /// <summary>None when the planes are nearly parallel.</summary>
        public readonly Vector3? Minimum()
        {
            double a = yy * zz - yz * yz, b = xz * yz - xy * zz, c = xy * yz - xz * yy;
            double determinant = xx * a + xy * b + xz * c, size = xx + yy + zz;
            // Measured against the cube of the trace, so the scale of the weights doesn't matter:
            // three perpendicular planes of weight 1 give 1 against .0027, a single plane gives 0.
            // If all sums are 0 the result is NaN, which fails the distance test in BestPlace.
            if (Math.Abs(determinant) < 1e-4 * size * size * size) return null;
            double d = xx * zz - xz * xz, e = xy * xz - xx * yz, f = xx * yy - xy * xy;
            return new Vector3((float)(-(a * xw + b * yw + c * zw) / determinant),
                (float)(-(b * xw + d * yw + e * zw) / determinant), (float)(-(c * xw + e * yw + f * zw) / determinant));
        }
    }
}
