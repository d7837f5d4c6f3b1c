namespace Engine;

/// <summary>A simple shape that rays can meet. Its sizes are those of its object's own space, so they follow the object's scale.</summary>
public abstract class Collider : Component
{
    static readonly List<Collider> Present = [];

    [Authored] public Vector3 Center { get; set; }

    /// <summary>The first shape that a ray enters; those that it begins in don't count.</summary>
    /// <param name="layers">A mask of the layers whose objects count.</param>
    public static Collider? Meet(Vector3 origin, Vector3 direction, uint layers = Layers.All)
    {
        var (nearest, found) = (float.PositiveInfinity, (Collider?)null);
        foreach (var shape in Present)
        {
            if ((layers >> shape.Object.Layer & 1) == 0) continue;
            float distance = shape.Enter(shape.Transform.ToLocalPoint(origin) - shape.Center, shape.Transform.ToLocalVector(direction));
            if (distance < nearest && distance >= 0) (nearest, found) = (distance, shape);
        }
        return found;
    }

    protected internal override void OnEnabled() => Present.Add(this);

    protected internal override void OnDisabled() => Present.Remove(this);

    /// <summary>How many directions after its origin the ray enters the shape around zero; NaN when it never does.</summary>
    protected abstract float Enter(Vector3 origin, Vector3 direction);

    protected static float EnterBall(Vector3 origin, Vector3 direction, float radius)
    {
        float a = direction.LengthSquared(), b = Vector3.Dot(origin, direction), c = origin.LengthSquared() - radius * radius;
        return (-b - MathF.Sqrt(b * b - a * c)) / a;
    }
}

public sealed class SphereCollider : Collider
{
    [Authored] public float Radius { get; set; } = .5f;

    protected override float Enter(Vector3 origin, Vector3 direction) => EnterBall(origin, direction, Radius);
}

public sealed class BoxCollider : Collider
{
    [Authored] public Vector3 Size { get; set; } = Vector3.One;

    protected override float Enter(Vector3 origin, Vector3 direction)
    {
        Vector3 a = (-Size / 2 - origin) / direction, b = (Size / 2 - origin) / direction, first = Vector3.Min(a, b), last = Vector3.Max(a, b);
        float enter = MathF.Max(first.X, MathF.Max(first.Y, first.Z)), leave = MathF.Min(last.X, MathF.Min(last.Y, last.Z));
        return enter <= leave ? enter : float.NaN;
    }
}

/// <summary>Stands upright; its height includes the round ends.</summary>
public sealed class CapsuleCollider : Collider
{
    [Authored] public float Radius { get; set; } = .5f;
    [Authored] public float Height { get; set; } = 1;

    protected override float Enter(Vector3 origin, Vector3 direction)
    {
        float half = MathF.Max(0, Height / 2 - Radius);
        // A ray that meets the endless pipe outside the middle part can only enter through the nearer end.
        var flat = new Vector3(1, 0, 1);
        float pipe = EnterBall(origin * flat, direction * flat, Radius), height = origin.Y + pipe * direction.Y;
        if (MathF.Abs(height) <= half) return pipe;
        float end = float.IsFinite(pipe) ? MathF.CopySign(half, height) : -MathF.CopySign(half, direction.Y);
        return EnterBall(origin - new Vector3(0, end, 0), direction, Radius);
    }
}
