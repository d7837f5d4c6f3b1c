namespace Content.Cast;

/// <summary>Building blocks of solids: functions that are negative inside, positive outside and measure centimetres near the surface.</summary>
static class Sdf
{
    public const float Degree = MathF.PI / 180;

    /// <summary>Both solids, with a joint rounded over a width of <paramref name="k"/>.</summary>
    public static float Join(float a, float b, float k)
    {
        float overlap = MathF.Max(k - MathF.Abs(a - b), 0) / k;
        return MathF.Min(a, b) - overlap * overlap * k * .25f;
    }

    /// <summary>What both solids share, with a rounded edge.</summary>
    public static float Cut(float a, float b, float k) => -Join(-a, -b, k);

    /// <summary>A limb: a line between two points with a radius that changes along it.</summary>
    public static float Cone(Vector3 p, Vector3 from, Vector3 to, float fromRadius, float toRadius)
    {
        var axis = to - from;
        float t = Math.Clamp(Vector3.Dot(p - from, axis) / axis.LengthSquared(), 0, 1);
        return (p - from - axis * t).Length() - Mix(fromRadius, toRadius, t);
    }

    public static float Ellipsoid(Vector3 p, Vector3 centre, Vector3 radii)
    {
        p -= centre;
        float scaled = (p / radii).Length(), slope = (p / (radii * radii)).Length();
        return slope < 1e-5f ? -MathF.Min(radii.X, MathF.Min(radii.Y, radii.Z)) : scaled * (scaled - 1) / slope;
    }

    /// <summary>0 at <paramref name="from"/>, 1 at <paramref name="to"/> and smooth between them, in either direction.</summary>
    public static float Ramp(float from, float to, float x)
    {
        x = Math.Clamp((x - from) / (to - from), 0, 1);
        return x * x * (3 - 2 * x);
    }

    public static float Mix(float a, float b, float t) => a + (b - a) * t;

    /// <summary>A bell curve of height 1 around 0.</summary>
    public static float Bell(float x, float width) => MathF.Exp(-x * x / (2 * width * width));

    public static Vector3 Gradient(Func<Vector3, float> solid, Vector3 p, float step = .06f)
    {
        Vector3 x = new(step, 0, 0), y = new(0, step, 0), z = new(0, 0, step);
        return new Vector3(solid(p + x) - solid(p - x), solid(p + y) - solid(p - y), solid(p + z) - solid(p - z)) / (2 * step);
    }

    /// <summary>The direction of a vector; up, when it has none.</summary>
    public static Vector3 Unit(Vector3 v)
    {
        float length = v.Length();
        return length < 1e-9f ? Vector3.UnitY : v / length;
    }

    /// <summary>Bodies are symmetric, so most shapes are described for his left side (x > 0) only.</summary>
    public static Vector3 LeftSide(Vector3 p) => new(MathF.Abs(p.X), p.Y, p.Z);

    /// <summary>How far ahead (or behind) of the middle a solid reaches at a place seen from the front.</summary>
    public static float DepthAt(Func<Vector3, float> solid, float x, float y, int facing = 1)
    {
        float inside = -2, outside = 22 * facing;
        for (int i = 0; i < 14; i++)
        {
            float middle = (inside + outside) / 2;
            if (solid(new(x, y, middle)) < 0) inside = middle;
            else outside = middle;
        }
        return inside;
    }
}
