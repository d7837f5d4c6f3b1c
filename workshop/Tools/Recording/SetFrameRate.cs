namespace Tavit;

/// <summary>Shows how things move on a slower machine.</summary>
public sealed class SetFrameRate : Component
{
    [Authored] public int targetFrameRate = Time.FrameRate;

    protected override void OnUpdate() => Game.TargetFrameRate = targetFrameRate;
}
