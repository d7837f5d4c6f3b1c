using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>
/// The egg on which hair lies, in the head's space. Places on it are given by azimuth (0° his face, 90° his left ear), height and lift.
/// </summary>
static class Scalp
{
    public static readonly Vector3 Centre = new(0, 13.8f, -.9f), Radii = new(8.1f, 9.15f, 9.55f);
    /// <summary>Below the widest ring hair hangs straight down; this height then counts as one radian.</summary>
    const float HangPerRadian = 9.5f;

    /// <param name="polar">Radians from the crown.</param>
    public static Vector3 AtPolar(float azimuth, float polar, float lift)
    {
        float ring = MathF.Sin(MathF.Min(polar, MathF.PI / 2)), beyond = polar - MathF.PI / 2;
        float y = beyond < 0 ? Centre.Y + (Radii.Y + lift) * MathF.Cos(polar) : Centre.Y - beyond * HangPerRadian;
        var (sin, cos) = MathF.SinCos(azimuth * Degree);
        return new((Radii.X + lift) * ring * sin, y, Mix(-2.6f, Centre.Z, ring) + (Radii.Z + lift) * ring * cos);
    }

    public static float PolarOf(float height) => height < Centre.Y
        ? MathF.PI / 2 + (Centre.Y - height) / HangPerRadian
        : MathF.Acos(Math.Clamp((height - Centre.Y) / Radii.Y, -1, 1));

    public static Vector3 At(float azimuth, float height, float lift) => AtPolar(azimuth, PolarOf(height), lift);

    /// <summary>The place above a point given by its sides instead of angles, lifted off the scalp.</summary>
    public static Vector3 Above(float x, float height, float z, float lift)
    {
        var p = new Vector3(x, height, z);
        var middle = Centre with { Y = MathF.Min(height, Centre.Y) };
        return middle + (p - middle) * ((1 + lift / 9) / MathF.Max(.2f, Shell(p)));
    }

    public static Vector3 Outwards(Vector3 p) => Unit(new Vector3(p.X, MathF.Max(0, p.Y - Centre.Y), p.Z - Centre.Z) / (Radii * Radii));

    /// <summary>1 on the egg, more outside of it; below its middle only the distance to its axis counts.</summary>
    public static float Shell(Vector3 p) => (new Vector3(p.X, MathF.Max(0, p.Y - Centre.Y), p.Z - Centre.Z) / Radii).Length();

    /// <summary>0 at the crown, about 1 at the widest ring: the light on hair is a ring at one value of it.</summary>
    public static float RingOf(Vector3 p)
    {
        var d = (p - Centre) / Radii;
        return MathF.Atan2(MathF.Sqrt(d.X * d.X + d.Z * d.Z), d.Y) * .49f;
    }
}
