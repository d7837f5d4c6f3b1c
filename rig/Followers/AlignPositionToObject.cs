/*
 * Copies the target's position in each late update; without a living target it stays put.
 */
namespace Tavit;

/// <summary>Stands where its target stands.</summary>
public sealed class AlignPositionToObject : Follower
{
    [Authored] public Transform? target;

    public override void Apply()
    {
        if (target.Alive() != null) Transform.Position = target!.Position;
    }
}
