using Engine;
using Tavit;

namespace DALU2.Live.Character;

/// <summary>What swings on a performer or a prop. Without springs nothing happens.</summary>
public sealed class PerformerRig(SceneObject figure)
{
    readonly SpringManager? springs = figure.Get<SpringManager>();

    public bool IsPaused
    {
        set
        {
            if (springs.Alive() != null) springs!.isPaused = value;
        }
    }

    /// <summary>How much the springs feel of the figure's way through space, for each direction.</summary>
    public Vector3 RootPositionMovementMultiplier
    {
        set
        {
            if (springs.Alive() != null) springs!.rootPositionMovementMultiplier = value;
        }
    }

    /// <summary>Whatever way the figure makes in the next frame, nothing swings from it.</summary>
    public void RemoveRootPositionMovementOneFrame()
    {
        if (springs.Alive() != null) springs!.RemoveRootPositionMovementOneFrame = true;
    }

    /// <summary>The next frame begins at rest in the animated pose: for cuts.</summary>
    public void Reset() => springs.Alive()?.ResetToAnimationThisFrame(1);

    /// <summary>Lets everything come to rest at once.</summary>
    public void WarmUp(int steps)
    {
        if (springs.Alive() == null) return;
        springs!.ResetToAnimationThisFrame(5, .05f);
        for (int i = 0; i < steps; i++) springs.UpdateDynamics();
    }
}
