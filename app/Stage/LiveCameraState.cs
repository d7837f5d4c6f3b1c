namespace Vemlo;

/// <summary>
/// Where the stage camera stands, what it looks at, and how wide it sees (vertically, in degrees). Also used for differences.
/// </summary>
public struct LiveCameraState
{
    [Authored] public Vector3 Position;
    [Authored] public Vector3 LookAtPosition;
    [Authored] public float FieldOfView;

    /// <summary>As far to the right as this is to the left.</summary>
    public readonly LiveCameraState Mirrored => this with
    {
        Position = Position with { X = -Position.X }, LookAtPosition = LookAtPosition with { X = -LookAtPosition.X },
    };

    public static LiveCameraState operator +(LiveCameraState a, LiveCameraState b) => new()
    {
        Position = a.Position + b.Position,
        LookAtPosition = a.LookAtPosition + b.LookAtPosition,
        FieldOfView = a.FieldOfView + b.FieldOfView,
    };

    public static LiveCameraState operator *(LiveCameraState a, float share) => new()
    {
        Position = a.Position * share,
        LookAtPosition = a.LookAtPosition * share,
        FieldOfView = a.FieldOfView * share,
    };

    /// <param name="rate">0 gives the first, 1 the second.</param>
    public static LiveCameraState Lerp(LiveCameraState a, LiveCameraState b, float rate) => a * (1 - rate) + b * rate;
}
