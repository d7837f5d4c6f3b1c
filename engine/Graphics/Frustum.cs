namespace Engine;

/// <summary>What a camera can see: the space between six planes that face inwards.</summary>
public readonly struct Frustum
{
    readonly Vector4 left, right, bottom, top, near, far;

    public Frustum(in Matrix4x4 viewProjection)
    {
        var columns = Matrix4x4.Transpose(viewProjection);
        Vector4 x = Row(columns.M11, columns.M12, columns.M13, columns.M14), y = Row(columns.M21, columns.M22, columns.M23, columns.M24),
            z = Row(columns.M31, columns.M32, columns.M33, columns.M34), w = Row(columns.M41, columns.M42, columns.M43, columns.M44);
        (left, right, bottom, top, near, far) = (w + x, w - x, w + y, w - y, w + z, w - z);

        static Vector4 Row(float a, float b, float c, float d) => new(a, b, c, d);
    }

    /// <summary>
    /// Normal and distance: a point p is inside where dot(normal, p) + distance ≥ 0. Left, right, bottom, top, near, far.
    /// </summary>
    public Plane this[int index]
    {
        get
        {
            var plane = index switch { 0 => left, 1 => right, 2 => bottom, 3 => top, 4 => near, _ => far };
            return Plane.Normalize(new(plane));
        }
    }

    /// <summary>False when the box is surely out of sight.</summary>
    public bool Touches(Bounds box)
    {
        var (center, half) = (box.Center, box.Size / 2);
        return Reaches(left, center, half) && Reaches(right, center, half) && Reaches(bottom, center, half) && Reaches(top, center, half)
            && Reaches(near, center, half) && Reaches(far, center, half);
    }

    /// <summary>The shares of a way between which it can be seen, each plane taken alone.</summary>
    /// <returns>False when all of it is out of sight.</returns>
    public bool TryClip(Vector3 from, Vector3 to, out float start, out float end)
    {
        (start, end) = (0, 1);
        for (int i = 0; i < 6; i++)
        {
            var plane = this[i];
            float first = Plane.DotCoordinate(plane, Vector3.Lerp(from, to, start)), last = Plane.DotCoordinate(plane, Vector3.Lerp(from, to, end));
            if (first <= 0 && last <= 0) return false;
            if (first > 0 == last > 0) continue;
            float share = start + first / (first - last) * (end - start);
            if (first <= 0) start = share; else end = share;
        }
        return true;
    }

    static bool Reaches(Vector4 plane, Vector3 center, Vector3 half)
    {
        var normal = new Vector3(plane.X, plane.Y, plane.Z);
        return Vector3.Dot(normal, center) + plane.W + Vector3.Dot(Vector3.Abs(normal), half) >= 0;
    }
}
