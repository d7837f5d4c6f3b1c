namespace Tavit;

/// <summary>How far a spring bone may swing to either side in one plane of its pivot, measured from the pivot's −x.</summary>
public sealed class AngleLimits
{
    const float Smallest = 1e-4f, Tiny = 1e-8f;

    [Authored] public bool active;
    /// <summary>Degrees: the minimum from −180 to 0, the maximum from 0 to 180.</summary>
    [Authored] public float min, max;

    public float cosMin = 1, cosMax = 1;
    public bool bothLimitsAreZero = true;

    /// <summary>To be called after the limits changed.</summary>
    public void UpdateProperties()
    {
        cosMin = MathF.Cos(float.DegreesToRadians(min));
        cosMax = MathF.Cos(float.DegreesToRadians(max));
        bothLimitsAreZero = max < Smallest && min > -Smallest;
    }

    public static Vector3 GetAngleVector(Vector3 sideVector, Vector3 forwardVector, float degrees)
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(degrees));
        return sideVector * sin + forwardVector * cos;
    }

    /// <summary>Turns a direction back to the limit.</summary>
    /// <param name="a">Along the pivot's x, the plane's first axis.</param>
    /// <param name="b">Along the plane's second axis.</param>
    /// <param name="c">Across the plane.</param>
    /// <returns>False when the direction was allowed.</returns>
    public bool ConstrainVector(ref float a, ref float b, ref float c)
    {
        float length = a * a + b * b;
        if (length < Tiny) return false;
        length = MathF.Sqrt(length);
        float limit = b > 0 ? cosMin : cosMax;
        if (-a / length >= limit) return false;
        if (limit > .9999f)
        {
            float rest = 1 - c * c;
            rest = rest > 1e-6f ? MathF.Sqrt(rest) : 0;
            (a, b) = (bothLimitsAreZero && a > 0 ? rest : -rest, 0);
            return true;
        }
        float side = 1 - limit * limit;
        side = side > .999999f ? 1 : side <= 1e-6f ? 0 : MathF.Sqrt(side);
        (a, b) = (-length * limit, b > 0 ? length * side : -length * side);
        float whole = a * a + b * b + c * c;
        if (whole <= Tiny) return true;
        whole = MathF.Sqrt(whole);
        (a, b, c) = (a / whole, b / whole, c / whole);
        return true;
    }
}
