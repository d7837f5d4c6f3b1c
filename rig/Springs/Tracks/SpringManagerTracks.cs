namespace Tavit;

/// <summary>A clip that tells the bound object something in every frame that it covers. Each playing timeline has its own copy of the values.</summary>
public abstract class FrameBehaviour<TTarget> : ClipBehaviour where TTarget : class
{
    protected abstract void Apply(TTarget target);

    protected override void OnFrame(in TimelineFrame frame)
    {
        if (frame.Target is TTarget target) Apply(target);
    }
}

public sealed class ResetSpringBonesToAnimationTrack : Track<SpringManager>;

public sealed class ResetSpringBonesToAnimationAsset : ClipAsset
{
    [Authored] public int iterationCount = 5;
    [Authored] public float deltaTime = 1f / 30;

    protected override ClipBehaviour CreateBehaviour() =>
        new ResetSpringBonesToAnimationBehaviour { iterationCount = iterationCount, deltaTime = deltaTime };
}

/// <summary>Puts the springs to rest.</summary>
public sealed class ResetSpringBonesToAnimationBehaviour : FrameBehaviour<SpringManager>
{
    public int iterationCount = 5;
    public float deltaTime = 1f / 60;

    protected override void Apply(SpringManager target) => target.ResetToAnimationThisFrame(iterationCount, deltaTime);
}

public sealed class OverrideSpringManagerTimestepTrack : Track<SpringManager>;

public sealed class OverrideSpringManagerTimestepAsset : ClipAsset
{
    [Authored] public float timestep = 2;

    protected override ClipBehaviour CreateBehaviour() => new OverrideSpringManagerTimestepBehaviour { timestep = timestep };
}

/// <summary>A long step brings hair to where it hangs in the end.</summary>
public sealed class OverrideSpringManagerTimestepBehaviour : FrameBehaviour<SpringManager>
{
    public float timestep = 2;

    protected override void Apply(SpringManager target) => target.OverrideTimestepThisFrame = timestep;
}

public sealed class SpringRemoveRootPositionControlTrack : Track<SpringManager>;

public sealed class SpringRemoveRootPositionControlAsset : ClipAsset
{
    [Authored] public bool removeYAxisOnly;

    protected override ClipBehaviour CreateBehaviour() => new SpringRemoveRootPositionControlBehaviour { removeYAxisOnly = removeYAxisOnly };
}

/// <summary>The springs don't feel the character's way.</summary>
public sealed class SpringRemoveRootPositionControlBehaviour : FrameBehaviour<SpringManager>
{
    public bool removeYAxisOnly;

    protected override void Apply(SpringManager target)
    {
        if (removeYAxisOnly) target.RemoveRootPositionYMovementOneFrame = true; else target.RemoveRootPositionMovementOneFrame = true;
    }
}
