namespace Content.Cast;

/// <summary>From where a figure is seen; angles in degrees, lengths in centimetres.</summary>
sealed record View(int Width, int Height)
{
    public Vector3 Target { get; init; }
    /// <summary>Visible height at the target.</summary>
    public float Span { get; init; } = 190;
    public float Yaw { get; init; }
    public float Pitch { get; init; }
    public float FieldOfView { get; init; } = 16;
}
