using Tavit.BoneCollisionReactions;

namespace Tavit.SpringBoneJobs;

/// <summary>
/// Moves the springs of a whole crowd at once, each character's on a processor that is free. While it is in the scene and switched on,
/// no character moves its own. It takes one step a frame for all, and a frame that is too long counts as a shorter one.
/// </summary>
[Runs(Late = LateOrder.SpringJobs)]
public sealed class SpringBoneJobManager : Component
{
    /// <summary>All characters', so that a manager that comes late finds them.</summary>
    static readonly List<SpringManager> springManagers = [];
    static SpringBoneJobManager? instance;

    [Authored] public TimeStepper timeStepper = new();
    /// <summary>Longer steps would make springs tremble.</summary>
    [Authored] public float minSimulationFrameRate = 45;

    readonly Crew crew;
    float timeStep;

    public SpringBoneJobManager() => crew = new(i => springManagers[i].Simulate(timeStep));

    public static bool IsInCharge => instance is { IsActive: true };

    public static void RegisterSpringManager(SpringManager manager)
    {
        if (!springManagers.Contains(manager)) springManagers.Add(manager);
    }

    public static void UnregisterSpringManager(SpringManager manager) => springManagers.Remove(manager);

    protected override void OnCreated()
    {
        if (instance == null) instance = this; else Log.Error("Multiple SpringJobManagers found");
    }

    protected override void OnDestroyed()
    {
        if (instance == this) instance = null;
    }

    protected override void OnLateUpdate()
    {
        if (instance != this || springManagers.Count == 0) return;
        timeStep = MathF.Min(timeStepper.ComputeTimeStep(), 1 / minSimulationFrameRate);

        // Places are worked out when they are asked for. What several characters will ask for has to be known before they part.
        foreach (var manager in springManagers) manager.RecordRootMovement();
        foreach (var provider in ForceProviderManager.GetInstance().ForceProviders) _ = provider.Transform.World;
        SpringBoneSceneColliders.CachePerFrameData();
        crew.Run(springManagers.Count);

        foreach (var manager in springManagers)
        {
            if (manager.Object.Get<BoneCollisionReactorBehaviour>() is not { } reactor) continue;
            reactor.updateAutomatically = false;
            reactor.Apply(Time.Delta);
        }
    }
}
