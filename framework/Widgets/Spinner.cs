namespace DaluFramework;

/// <summary>Turns its object clockwise: something is at work.</summary>
public sealed class Spinner : Component
{
    [Authored] float _secondsPerTurn = .9f;

    protected override void OnUpdate() => Transform.LocalAngles = new(0, 0, (float)(-360 * (Time.Now / _secondsPerTurn % 1)));
}
