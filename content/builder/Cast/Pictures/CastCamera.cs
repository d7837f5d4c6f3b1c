using static Content.Cast.Sdf;

namespace Content.Cast;

/// <summary>Where points of a figure lie in a picture with this view.</summary>
sealed class CastCamera
{
    public readonly Vector3 Eye, Forward, Right, Up;
    readonly float scale;
    readonly Vector2 middle;

    public CastCamera(View view, int width, int height)
    {
        var (sinYaw, cosYaw) = MathF.SinCos(view.Yaw * Degree);
        var (sinPitch, cosPitch) = MathF.SinCos(view.Pitch * Degree);
        float focal = 1 / MathF.Tan(view.FieldOfView * Degree / 2);
        Forward = -new Vector3(sinYaw * cosPitch, sinPitch, cosYaw * cosPitch);
        Right = Unit(Vector3.Cross(Forward, Vector3.UnitY));
        Up = Vector3.Cross(Right, Forward);
        Eye = view.Target - Forward * (view.Span / 2 * focal);
        (scale, middle) = (focal * height / 2, new Vector2(width, height) / 2);
    }

    /// <summary>Pixels from the upper left; z is larger for what is nearer.</summary>
    /// <param name="nearer">Centimetres by which it is drawn nearer than it is.</param>
    public Vector3 Project(Vector3 p, float nearer = 0)
    {
        p -= Eye;
        float depth = Vector3.Dot(p, Forward);
        return new(middle.X + Vector3.Dot(p, Right) / depth * scale, middle.Y - Vector3.Dot(p, Up) / depth * scale, 1 / (depth - nearer));
    }
}
