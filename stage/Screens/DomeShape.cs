namespace DALU2.Live;

public enum DomeType { Sphere = 1, Cylinder = 2 }

/// <summary>
/// The shape of a screen all round the stage: cells as wide as they are high, counted from the start of the circle and from the horizon.
/// </summary>
public sealed class DomeShape
{
    [Authored] public DomeType MeshType = DomeType.Sphere;
    /// <summary>Cells of the full circle.</summary>
    [Authored] public int MeshDivision = 24;
    [Authored] public int RowMin = -12, RowMax = 12, ColumnMin, ColumnMax = 24;
    /// <summary>Rows by which all of it lies higher: a half lets an odd number reach as far up as down.</summary>
    [Authored] public float Lift;

    /// <summary>
    /// A dome of radius 1 with its top along z. The whole part of "uv0.xy ÷ uv0.z" names a cell, the rest is a place within it; "uv0.w" rises
    /// from pole to pole.
    /// </summary>
    public Mesh ToMesh()
    {
        // A place exactly on an edge could belong to either cell.
        const float edge = .001f;
        var (positions, places, indices) = (new List<Vector3>(), new List<Vector4>(), new List<int>());
        for (int row = RowMin; row < RowMax; row++)
            for (int column = ColumnMin; column < ColumnMax; column++)
            {
                Vector3 bottomLeft = At(column, row), bottomRight = At(column + 1, row), topLeft = At(column, row + 1), topRight = At(column + 1, row + 1);
                Vector3 a = new(column + edge, row + edge, 0), b = new(column + 1 - edge, row + edge, 0), c = new(column + edge, row + 1 - edge, 0),
                    d = new(column + 1 - edge, row + 1 - edge, 0);
                LiveMeshUtil.ComputeQuadrilateralUV(ref a, ref b, ref c, ref d, bottomLeft, bottomRight, topLeft, topRight);
                float low = Latitude(row) / MathF.PI + .5f, high = Latitude(row + 1) / MathF.PI + .5f;
                int first = positions.Count;
                positions.AddRange([bottomLeft, bottomRight, topLeft, topRight]);
                places.AddRange([new(a, low), new(b, low), new(c, high), new(d, high)]);
                indices.AddRange([first, first + 2, first + 1, first + 1, first + 2, first + 3]);
            }
        var mesh = new Mesh { Name = "Dome", Positions = [.. positions], Uv0 = [.. places], Indices = [.. indices] };
        mesh.Changed();
        return mesh;
    }

    Vector3 At(int column, int row)
    {
        var (sin, cos) = MathF.SinCos(MathF.Tau / MeshDivision * column);
        if (MeshType == DomeType.Cylinder) return new(sin, -cos, MathF.Tau / MeshDivision * (row + Lift));
        var (height, width) = MathF.SinCos(Latitude(row));
        return new(width * sin, -width * cos, height);
    }

    /// <summary>Rows get lower towards the poles, as cells get narrower.</summary>
    float Latitude(int row) => MercatorYToLatitude(MathF.Tau / MeshDivision * (row + Lift));

    public static float MercatorYToLatitude(float y) => 2 * MathF.Atan(MathF.Exp(y)) - MathF.PI / 2;

    public static float LatitudeToMercatorY(float latitude) => MathF.Log(MathF.Tan(latitude / 2 + MathF.PI / 4));
}
