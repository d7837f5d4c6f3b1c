namespace Engine;

/// <summary>An upright rectangle. Whether y grows up or down is its user's matter; <paramref name="Y"/> is the smaller edge.</summary>
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public static Rect FromEdges(float left, float lower, float right, float upper) => new(left, lower, right - left, upper - lower);

    public float Right => X + Width;

    public float Upper => Y + Height;

    public Vector2 Min => new(X, Y);

    public Vector2 Size => new(Width, Height);

    public Vector2 Center => new(X + Width / 2, Y + Height / 2);

    public bool Contains(Vector2 point) => point.X >= X && point.Y >= Y && point.X < Right && point.Y < Upper;

    /// <summary>The common part; without area when there is none.</summary>
    public Rect Cut(Rect other)
    {
        float left = Math.Max(X, other.X), lower = Math.Max(Y, other.Y);
        return new(left, lower, Math.Max(0, Math.Min(Right, other.Right) - left), Math.Max(0, Math.Min(Upper, other.Upper) - lower));
    }
}
