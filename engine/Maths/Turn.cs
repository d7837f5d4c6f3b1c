namespace Engine;

/// <summary>
/// Rotations in our left-handed space. <c>a * b</c> applies b first. A positive turn about y carries forward to the right, one about x
/// tips forward down. Every function is total: no input gives NaN.
/// </summary>
public static class Turn
{
    const float Degree = MathF.PI / 180;

    /// <summary>Degrees about z, then x, then y.</summary>
    public static Quaternion FromAngles(Vector3 degrees) => Quaternion.CreateFromYawPitchRoll(degrees.Y * Degree, degrees.X * Degree, degrees.Z * Degree);

    public static Quaternion FromAngles(float x, float y, float z) => FromAngles(new Vector3(x, y, z));

    /// <summary>The angles of <see cref="FromAngles(Vector3)"/>, each from 0 to 360.</summary>
    public static Vector3 ToAngles(Quaternion q)
    {
        float sinX = 2 * (q.X * q.W - q.Y * q.Z), x, y, z;
        if (MathF.Abs(sinX) > .999999f)
        {
            // Looking straight up or down, y and z turn about the same axis: y takes it all.
            x = MathF.CopySign(MathF.PI / 2, sinX);
            y = 2 * MathF.Atan2(q.Y, q.W);
            z = 0;
        }
        else
        {
            x = MathF.Asin(sinX);
            y = MathF.Atan2(2 * (q.X * q.Z + q.Y * q.W), 1 - 2 * (q.X * q.X + q.Y * q.Y));
            z = MathF.Atan2(2 * (q.X * q.Y + q.Z * q.W), 1 - 2 * (q.X * q.X + q.Z * q.Z));
        }
        return new(Positive(x), Positive(y), Positive(z));

        static float Positive(float radians)
        {
            float degrees = radians / Degree;
            if (MathF.Abs(degrees) < 1e-5f) return 0;
            return degrees < 0 ? degrees + 360 : degrees;
        }
    }

    public static Quaternion About(Vector3 axis, float degrees) => Quaternion.CreateFromAxisAngle(axis.Normal(), degrees * Degree);

    /// <summary>The shortest turn from one direction to another; about a steady axis when they are opposite.</summary>
    public static Quaternion Between(Vector3 from, Vector3 to)
    {
        (from, to) = (from.Normal(), to.Normal());
        if (from == default || to == default) return Quaternion.Identity;
        float cosine = Vector3.Dot(from, to);
        if (cosine < -.99999f)
        {
            var side = Vector3.Cross(from, Vector3.UnitX);
            if (side.LengthSquared() < 1e-4f) side = Vector3.Cross(from, Vector3.UnitY);
            return Quaternion.CreateFromAxisAngle(Vector3.Normalize(side), MathF.PI);
        }
        var axis = Vector3.Cross(from, to);
        return Quaternion.Normalize(new(axis, 1 + cosine));
    }

    /// <summary>Turns +z to a direction, with +y as near to <paramref name="up"/> as can be.</summary>
    public static Quaternion Look(Vector3 forward, Vector3? up = null)
    {
        forward = forward.Normal();
        if (forward == default) return Quaternion.Identity;
        var right = Vector3.Cross(up ?? Vector3.UnitY, forward).Normal();
        if (right == default) return Between(Vector3.UnitZ, forward);
        var top = Vector3.Cross(forward, right);
        return Quaternion.Normalize(Quaternion.CreateFromRotationMatrix(new(
            right.X, right.Y, right.Z, 0, top.X, top.Y, top.Z, 0, forward.X, forward.Y, forward.Z, 0, 0, 0, 0, 1)));
    }

    /// <summary>Straight blend on the shorter way; the share is held between 0 and 1.</summary>
    public static Quaternion Blend(Quaternion from, Quaternion to, float share) => Quaternion.Lerp(from, to, Math.Clamp(share, 0, 1));

    /// <summary>Length 1, or the zero vector when the length is at most 0.00001.</summary>
    public static Vector3 Normal(this Vector3 vector)
    {
        float length = vector.Length();
        return length > 1e-5f ? vector / length : default;
    }
}
