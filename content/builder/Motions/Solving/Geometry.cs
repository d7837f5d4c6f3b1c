namespace Content.Motions;

/// <summary>Small tools for directions and turns, in degrees.</summary>
static class Geometry
{
    public const float Degree = MathF.PI / 180;

    /// <param name="axis">Of length 1.</param>
    public static Quaternion About(Vector3 axis, float degrees) => Quaternion.CreateFromAxisAngle(axis, degrees * Degree);

    public static Vector3 Unit(Vector3 v) => v.LengthSquared() < 1e-12f ? Vector3.UnitY : Vector3.Normalize(v);

    /// <summary>The part of a vector across a direction.</summary>
    public static Vector3 Across(Vector3 v, Vector3 direction) => v - direction * Vector3.Dot(v, direction);

    public static float Smooth(float from, float to, float x)
    {
        x = Math.Clamp((x - from) / (to - from), 0, 1);
        return x * x * (3 - 2 * x);
    }

    public static float Angle(Vector3 a, Vector3 b) => MathF.Acos(Math.Clamp(Vector3.Dot(Unit(a), Unit(b)), -1, 1)) / Degree;

    public static float Angle(Quaternion a, Quaternion b)
    {
        var difference = Quaternion.Conjugate(a) * b;
        return 2 * MathF.Atan2(new Vector3(difference.X, difference.Y, difference.Z).Length(), MathF.Abs(difference.W)) / Degree;
    }

    /// <summary>The rotation that turns x to a direction and y to a hinge across it.</summary>
    public static Quaternion Frame(Vector3 direction, Vector3 hinge)
    {
        Vector3 x = Unit(direction), y = Across(hinge, x);
        y = y.LengthSquared() < 1e-8f ? Unit(Across(MathF.Abs(x.Y) < .9f ? Vector3.UnitY : Vector3.UnitX, x)) : Vector3.Normalize(y);
        var z = Vector3.Cross(x, y);
        return Quaternion.Normalize(Quaternion.CreateFromRotationMatrix(
            new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1)));
    }

    /// <summary>
    /// Two bones from a to b, the middle joint towards the pole. The hinge comes from the pole too, so that it stays steady when the limb
    /// is straight. Shortly before that it keeps a rest of its bend, and misses b by a millimetre: otherwise the joint would snap.
    /// </summary>
    public static void Reach(Vector3 a, Vector3 b, float first, float second, Vector3 pole, out Vector3 upper, out Vector3 lower,
        out Vector3 hinge)
    {
        const float nearlyStraight = .006f;
        float distance = MathF.Max(Vector3.Distance(a, b), MathF.Abs(first - second) + .01f), full = first + second, soft = full * nearlyStraight;
        if (distance > full - soft) distance = full - soft * MathF.Exp((full - soft - distance) / soft);
        Vector3 toTarget = Unit(b - a), bend = Unit(Across(pole, toTarget));
        float along = (first * first - second * second + distance * distance) / (2 * distance);
        float aside = MathF.Sqrt(MathF.Max(0, first * first - along * along));
        upper = Vector3.Normalize(toTarget * along + bend * aside);
        lower = Vector3.Normalize(toTarget * distance - upper * first);
        hinge = Vector3.Cross(bend, toTarget);
    }

    /// <summary>Distance between the ends of two bones with a given bend between them.</summary>
    public static float Span(float first, float second, float bend) =>
        MathF.Sqrt(first * first + second * second + 2 * first * second * MathF.Cos(bend * Degree));

    /// <summary>A share of the turn that a rotation makes about an axis, the short way.</summary>
    public static Quaternion Twist(Quaternion rotation, Vector3 axis, float share)
    {
        float along = Vector3.Dot(new(rotation.X, rotation.Y, rotation.Z), axis);
        float angle = 2 * MathF.Atan2(along, rotation.W);
        if (MathF.Abs(angle) > MathF.PI) angle -= MathF.Tau * MathF.Sign(angle);
        return Quaternion.CreateFromAxisAngle(axis, angle * share);
    }

    /// <summary>
    /// A bell-shaped average over neighbours. Loops wrap around, other motions go on standing still beyond their ends.
    /// </summary>
    public static float[] Soften(float[] values, int reach, bool loops)
    {
        var result = new float[values.Length];
        for (int i = 0; i < values.Length; i++)
        {
            float sum = 0, total = 0;
            for (int k = -reach; k <= reach; k++)
            {
                float weight = 1 + MathF.Cos(MathF.PI * k / (reach + 1));
                sum += values[Neighbour(i + k, values.Length, loops)] * weight;
                total += weight;
            }
            result[i] = sum / total;
        }
        return result;
    }

    public static int Neighbour(int index, int count, bool loops) =>
        loops ? (index % count + count) % count : Math.Clamp(index, 0, count - 1);
}
