namespace Vemlo;

/// <summary>How the instructor stands on the stage. Turns are angles in degrees.</summary>
public struct LiveCharacterState()
{
    /// <summary>The only instructor for whom it counts, where there is a choice.</summary>
    [Authored] public int TargetCharacterId;
    [Authored] public Vector3 Position;
    [Authored] public Vector3 Rotation;
    /// <summary>A plane that keeps his hair out of the floor.</summary>
    [Authored] public Vector3 HairPanelColliderPosition;
    [Authored] public Vector3 HairPanelColliderRotation;
    /// <summary>How much his hair and clothes feel of his own way through space, for each direction.</summary>
    [Authored] public Vector3 RootPositionMovementMultiplier = Vector3.One;
    [Authored] public float FloorDepthOffset;

    /// <summary>As far to the right as this is to the left, and turned the other way.</summary>
    public readonly LiveCharacterState Mirrored => this with
    {
        Position = Position with { X = -Position.X }, Rotation = Rotation with { Y = -Rotation.Y, Z = -Rotation.Z },
    };

    /// <summary>Adds everything but the multipliers, which multiply.</summary>
    public static LiveCharacterState operator +(LiveCharacterState a, LiveCharacterState b) => a with
    {
        Position = a.Position + b.Position,
        Rotation = a.Rotation + b.Rotation,
        HairPanelColliderPosition = a.HairPanelColliderPosition + b.HairPanelColliderPosition,
        HairPanelColliderRotation = a.HairPanelColliderRotation + b.HairPanelColliderRotation,
        RootPositionMovementMultiplier = a.RootPositionMovementMultiplier * b.RootPositionMovementMultiplier,
        FloorDepthOffset = a.FloorDepthOffset + b.FloorDepthOffset,
    };

    /// <param name="rate">0 gives the first, 1 the second; nothing lies beyond them.</param>
    public static LiveCharacterState Lerp(LiveCharacterState a, LiveCharacterState b, float rate)
    {
        float t = Math.Clamp(rate, 0, 1);
        return a with
        {
            Position = Vector3.Lerp(a.Position, b.Position, t),
            Rotation = Vector3.Lerp(a.Rotation, b.Rotation, t),
            HairPanelColliderPosition = Vector3.Lerp(a.HairPanelColliderPosition, b.HairPanelColliderPosition, t),
            HairPanelColliderRotation = Vector3.Lerp(a.HairPanelColliderRotation, b.HairPanelColliderRotation, t),
            RootPositionMovementMultiplier = Vector3.Lerp(a.RootPositionMovementMultiplier, b.RootPositionMovementMultiplier, t),
            FloorDepthOffset = float.Lerp(a.FloorDepthOffset, b.FloorDepthOffset, t),
        };
    }
}
