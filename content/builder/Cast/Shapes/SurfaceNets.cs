/*
 * Meshes the zero surface of a function inside a box. Grid samples the function at its nodes,
 * PlaceVertices puts a vertex into each cell whose corners differ in sign, SnapToSurface moves it
 * and gives it a normal, and Connect joins the vertices with quads. Connect needs those normals to
 * tell outside from inside, so it must come last. The function is called from several threads at
 * once.
 */
using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>Turns a solid into triangles: one vertex for each cell of a grid that the surface crosses, moved onto the surface.</summary>
static class SurfaceNets
{
    /// <summary>
    /// The box should leave at least a cell of room around the solid: a surface that reaches its
    /// edge is left open there.
    /// </summary>
    public static Piece Build(Func<Vector3, float> solid, Vector3 low, Vector3 high, float cell, Paint paint)
    {
        var grid = new Grid(solid, low, high, cell);
        var piece = new Piece { Solid = solid };
        int[] vertexOf = PlaceVertices(piece, grid);
        SnapToSurface(piece, solid, cell);
        Connect(piece, grid, vertexOf, paint);
        return piece;
    }

    /// <summary>A small solid around a point.</summary>
    public static Piece Around(Vector3 middle, float reach, Func<Vector3, float> solid, float cell, Paint paint) =>
        Build(solid, middle - new Vector3(reach), middle + new Vector3(reach), cell, paint);

    sealed class Grid
    {
        const int Block = 4;
        readonly Func<Vector3, float> solid;
        readonly Vector3 low;
        readonly float cell;
        public readonly int Nx, Ny, Nz;
        public readonly float[] Values;

        public Grid(Func<Vector3, float> solid, Vector3 low, Vector3 high, float cell)
        {
            (this.solid, this.low, this.cell) = (solid, low, cell);
            // Rounded down plus 2, so the last node lies past the high end: a length of 10 with
            // cells of 4 gives 4 nodes, at 0, 4, 8 and 12.
            Nx = (int)((high.X - low.X) / cell) + 2;
            Ny = (int)((high.Y - low.Y) / cell) + 2;
            Nz = (int)((high.Z - low.Z) / cell) + 2;
            Values = new float[Nx * Ny * Nz];
            // Each j has rows of its own, so threads write to different values. The division
            // rounds up: 10 rows make 3 blocks.
            Parallel.For(0, (Ny + Block - 1) / Block, j =>
            {
                for (int k = 0; k < Nz; k += Block)
                    for (int i = 0; i < Nx; i += Block) Measure(i, j * Block, k);
            });
        }

        public int Index(int i, int j, int k) => (k * Ny + j) * Nx + i;

        public Vector3 Place(Vector3 node) => low + node * cell;

        /// <summary>A block that is far from the surface gets the value of its middle; most of the work is saved there.</summary>
        void Measure(int i, int j, int k)
        {
            float middle = solid(Place(new Vector3(i, j, k) + new Vector3((Block - 1) / 2f)));
            // (Block + 1) * .87 is about half the diagonal of a cube 5 cells wide; 1.9 leaves room
            // for functions that grow faster than the distance. With cells of .5 the limit is
            // about 4.13.
            bool far = MathF.Abs(middle) > 1.9f * (Block + 1) * .87f * cell;
            for (int z = k; z < Math.Min(k + Block, Nz); z++)
                for (int y = j; y < Math.Min(j + Block, Ny); y++)
                    for (int x = i; x < Math.Min(i + Block, Nx); x++)
                        Values[Index(x, y, z)] = far ? middle : solid(Place(new(x, y, z)));
        }
    }

    /// <summary>
    /// Returns the vertex of each cell, found by the index of the cell's lowest node, or -1 where
    /// the surface doesn't cross it.
    /// </summary>
    static int[] PlaceVertices(Piece piece, Grid grid)
    {
        var vertexOf = new int[grid.Values.Length];
        Array.Fill(vertexOf, -1);
        Span<float> corners = stackalloc float[8];
        for (int k = 0; k < grid.Nz - 1; k++)
            for (int j = 0; j < grid.Ny - 1; j++)
                for (int i = 0; i < grid.Nx - 1; i++)
                {
                    int inside = 0;
                    for (int c = 0; c < 8; c++)
                    {
                        // The bits of c are the steps along x, y and z: corner 5 is (1, 0, 1).
                        corners[c] = grid.Values[grid.Index(i + (c & 1), j + (c >> 1 & 1), k + (c >> 2))];
                        if (corners[c] < 0) inside++;
                    }
                    if (inside is 0 or 8) continue;
                    vertexOf[grid.Index(i, j, k)] = piece.Add(grid.Place(new Vector3(i, j, k) + MeanCrossing(corners)), default);
                }
        return vertexOf;
    }

    /// <summary>
    /// The mean of the points where the cell's edges cross zero, in parts of a cell. Needs corners
    /// of both signs, or count would be 0.
    /// </summary>
    static Vector3 MeanCrossing(Span<float> corners)
    {
        Vector3 sum = default;
        int count = 0;
        for (int c = 0; c < 8; c++)
            for (int axis = 0; axis < 3; axis++)
            {
                // An edge is visited from its lower end; when the bit is set already, other equals
                // c and is skipped.
                int other = c | 1 << axis;
                if (other == c || corners[c] < 0 == corners[other] < 0) continue;
                var point = new Vector3(c & 1, c >> 1 & 1, c >> 2);
                // Linear between the two corners: -1 and 3 cross at -1 / -4 = .25. As the signs
                // differ, the divisor can't be 0.
                point[axis] = corners[c] / (corners[c] - corners[other]);
                sum += point;
                count++;
            }
        return sum / count;
    }

    /// <summary>Normals come from the solid itself, so a coarse mesh is shaded as smoothly as a fine one.</summary>
    static void SnapToSurface(Piece piece, Func<Vector3, float> solid, float cell) => Parallel.For(0, piece.Vertices.Count, i =>
    {
        // Up to three Newton steps along the gradient, each at most half a cell long, as the
        // function may be a poor measure of distance.
        Vector3 start = piece.Vertices[i].Position, p = start;
        for (int step = 0; step < 3; step++)
        {
            var gradient = Gradient(solid, p);
            if (gradient.LengthSquared() < 1e-6f) break;
            var move = gradient * (solid(p) / gradient.LengthSquared());
            if (move.Length() > cell / 2) move *= cell / 2 / move.Length();
            p -= move;
        }
        // After straying more than a cell, the vertex would tangle with its neighbours, so it goes
        // back to its start.
        if ((p - start).Length() > cell) p = start;
        piece.Vertices[i] = new(p, Unit(Gradient(solid, p, cell * .35f)));
    });

    /// <summary>
    /// Each grid edge whose ends differ in sign gets a quad between the four cells around it. The
    /// loops start at 1 because those cells reach one step back.
    /// </summary>
    static void Connect(Piece piece, Grid grid, int[] vertexOf, Paint paint)
    {
        for (int k = 1; k < grid.Nz - 1; k++)
            for (int j = 1; j < grid.Ny - 1; j++)
                for (int i = 1; i < grid.Nx - 1; i++)
                {
                    bool here = Inside(i, j, k);
                    if (here != Inside(i + 1, j, k)) Quad(At(i, j - 1, k - 1), At(i, j, k - 1), At(i, j, k), At(i, j - 1, k));
                    if (here != Inside(i, j + 1, k)) Quad(At(i - 1, j, k - 1), At(i, j, k - 1), At(i, j, k), At(i - 1, j, k));
                    if (here != Inside(i, j, k + 1)) Quad(At(i - 1, j - 1, k), At(i, j - 1, k), At(i, j, k), At(i - 1, j, k));
                }

        int At(int i, int j, int k) => vertexOf[grid.Index(i, j, k)];
        bool Inside(int i, int j, int k) => grid.Values[grid.Index(i, j, k)] < 0;

        void Quad(int a, int b, int c, int d)
        {
            if (a < 0 || b < 0 || c < 0 || d < 0) return;
            var (va, vb, vc, vd) = (piece.Vertices[a], piece.Vertices[b], piece.Vertices[c], piece.Vertices[d]);
            var diagonal = vc.Position - va.Position;
            var facing = Vector3.Cross(vb.Position - va.Position, diagonal) + Vector3.Cross(diagonal, vd.Position - va.Position);
            // The quads come without regard to which end is inside. Swapping b and d reverses the
            // winding where it disagrees with the normals, and leaves the diagonal from a to c as
            // it is.
            if (Vector3.Dot(facing, va.Normal + vb.Normal + vc.Normal + vd.Normal) < 0) (b, d) = (d, b);
            // The shorter diagonal makes the smoother surface.
            if (diagonal.LengthSquared() < (vb.Position - vd.Position).LengthSquared()) piece.AddQuad(a, b, c, d, paint);
            else piece.AddQuad(b, c, d, a, paint);
        }
    }
}
