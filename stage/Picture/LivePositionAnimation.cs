namespace DALU2.Live;

/// <summary>A way through space, one curve for each axis.</summary>
public sealed class LivePositionAnimation
{
    [Authored] Curve _positionX = new(), _positionY = new(), _positionZ = new();

    public Curve PositionX => _positionX;

    public Curve PositionY => _positionY;

    public Curve PositionZ => _positionZ;

    public Vector3 GetPosition(float time) => new(PositionX.Evaluate(time), PositionY.Evaluate(time), PositionZ.Evaluate(time));
}
