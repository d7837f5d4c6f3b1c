using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>What the light sees. Whatever lies behind something near lies in its shadow.</summary>
sealed class ShadowMap
{
    const int Size = 1280;
    /// <summary>Only near things throw shadows: one of the chest on the shin would look like a stain.</summary>
    const float Bias = .3f, Reach = 34;
    readonly Raster raster = new(Size, Size);
    readonly Vector3 target, light, right, up;
    readonly float scale;

    public ShadowMap(View view, Vector3 light, IEnumerable<(PosedMesh Mesh, Func<int, bool> Casts)> meshes)
    {
        (target, this.light) = (view.Target, light);
        right = Unit(Vector3.Cross(Vector3.UnitY, light));
        up = Vector3.Cross(light, right);
        scale = Size / (1.24f * view.Span * MathF.Max(1, view.Width / (float)view.Height));
        var all = meshes.Select(m => (m.Mesh, m.Casts, Points: (Vector3[])[.. m.Mesh.Positions.Select(ToMap)])).ToArray();
        raster.InBands((first, end) =>
        {
            foreach (var (mesh, casts, points) in all)
                for (int t = 0; t < mesh.Slots.Length; t++)
                {
                    if (!casts(t)) continue;
                    var corners = mesh.Source.Indices.AsSpan(t * 3, 3);
                    raster.Fill(points[corners[0]], points[corners[1]], points[corners[2]], t, first, end);
                }
        });
    }

    /// <summary>Depths begin far behind everything, so that they are always above 0.</summary>
    Vector3 ToMap(Vector3 p)
    {
        p -= target;
        return new(Vector3.Dot(p, right) * scale + Size / 2, Vector3.Dot(p, up) * scale + Size / 2, Vector3.Dot(p, light) + 1000);
    }

    /// <summary>1 in the light, 0 in shadow, with a narrow soft edge.</summary>
    public float Light(Vector3 p, Vector3 normal)
    {
        var q = ToMap(p + normal * Bias);
        int x = (int)q.X, y = (int)q.Y;
        if (x < 1 || y < 1 || x >= Size - 2 || y >= Size - 2) return 1;
        float limit = q.Z + Bias * .6f;
        float One(int column, int row) => raster.Depth[row * Size + column] - limit is > 0 and < Reach ? 0 : 1;
        float upper = Mix(One(x, y), One(x + 1, y), q.X - x), lower = Mix(One(x, y + 1), One(x + 1, y + 1), q.X - x);
        return Ramp(.35f, .65f, Mix(upper, lower, q.Y - y));
    }
}
