namespace Engine;

/// <summary>An upright box.</summary>
public readonly record struct Bounds(Vector3 Min, Vector3 Max)
{
    public Vector3 Center => (Min + Max) / 2;

    public Vector3 Size => Max - Min;

    public static Bounds Around(ReadOnlySpan<Vector3> points)
    {
        if (points.Length == 0) return default;
        Vector3 min = points[0], max = points[0];
        foreach (var point in points) (min, max) = (Vector3.Min(min, point), Vector3.Max(max, point));
        return new(min, max);
    }

    /// <summary>The upright box around this one after it was moved and turned.</summary>
    public Bounds Transform(in Matrix4x4 matrix)
    {
        var center = Vector3.Transform(Center, matrix);
        var half = Size / 2;
        var reach = half.X * Vector3.Abs(new(matrix.M11, matrix.M12, matrix.M13)) + half.Y * Vector3.Abs(new(matrix.M21, matrix.M22, matrix.M23))
            + half.Z * Vector3.Abs(new(matrix.M31, matrix.M32, matrix.M33));
        return new(center - reach, center + reach);
    }

    public Bounds Join(Bounds other) => new(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));
}
