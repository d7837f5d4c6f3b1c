namespace Tavit;

public sealed class ResetSpringBonesToAnimationTrack : Track<SpringManager>;

/// <summary>Puts the springs to rest.</summary>
public sealed class ResetSpringBonesToAnimationAsset : TellingClip<SpringManager>
{
    [Authored] public int iterationCount = 5;
    [Authored] public float deltaTime = 1f / 30;

    protected override void Tell(SpringManager target, in TimelineFrame frame) => target.ResetToAnimationThisFrame(iterationCount, deltaTime);
}

public sealed class OverrideSpringManagerTimestepTrack : Track<SpringManager>;

/// <summary>A long step brings hair to where it hangs in the end.</summary>
public sealed class OverrideSpringManagerTimestepAsset : TellingClip<SpringManager>
{
    [Authored] public float timestep = 2;

    protected override void Tell(SpringManager target, in TimelineFrame frame) => target.OverrideTimestepThisFrame = timestep;
}

public sealed class SpringRemoveRootPositionControlTrack : Track<SpringManager>;

/// <summary>The springs don't feel the character's way.</summary>
public sealed class SpringRemoveRootPositionControlAsset : TellingClip<SpringManager>
{
    [Authored] public bool removeYAxisOnly;

    protected override void Tell(SpringManager target, in TimelineFrame frame)
    {
        if (removeYAxisOnly) target.RemoveRootPositionYMovementOneFrame = true; else target.RemoveRootPositionMovementOneFrame = true;
    }
}
