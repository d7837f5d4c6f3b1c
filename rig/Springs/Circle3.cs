namespace Tavit;

/// <summary>A circle in space; two spheres that touch have one in common.</summary>
public readonly struct Circle3(Vector3 origin, Vector3 upVector, float radius)
{
    const float Tiny = 1e-10f;

    public readonly Vector3 origin = origin, upVector = upVector;
    public readonly float radius = radius;

    /// <returns>False when the spheres don't cross.</returns>
    public static bool ComputeIntersection(Vector3 originA, float radiusA, Vector3 originB, float radiusB, out Circle3 circle)
    {
        circle = default;
        var way = originB - originA;
        float squared = way.LengthSquared();
        if (squared <= Tiny) return false;
        float k = squared + radiusA * radiusA - radiusB * radiusB, rest = 4 * squared * radiusA * radiusA - k * k;
        if (rest <= 1e-5f) return false;
        float length = MathF.Sqrt(squared);
        var up = way / length;
        circle = new(originA + up * (k / (2 * length)), up, MathF.Sqrt(rest) / (2 * length));
        return true;
    }

    /// <summary>The circle's point nearest to the tail; the tail itself when it lies on the axis.</summary>
    public Vector3 ComputeNewTailPosition(Vector3 tail)
    {
        var side = tail - origin;
        side -= upVector * Vector3.Dot(side, upVector);
        return side.LengthSquared() > Tiny ? origin + side * (radius / side.Length()) : tail;
    }
}
