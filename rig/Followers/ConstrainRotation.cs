/*
 * Copies the target's rotation in each late update; without a living target it keeps its own.
 */
namespace Tavit;

/// <summary>Turns like its target.</summary>
public sealed class ConstrainRotation : Follower
{
    [Authored] public Transform? target;

    public override void Apply()
    {
        if (target.Alive() != null) Transform.Rotation = target!.Rotation;
    }
}
