using Tavit.BoneCollisionReactions;
using Tavit.Costumes;
using Tavit.SpringBoneJobs;

namespace Tavit;

/// <summary>
/// Runs a character's rig in a fixed order after the animation: constraints, driven keys, springs, reactions to touch. Each of them is
/// optional and sits on the same object.
/// </summary>
[Runs(Late = LateOrder.Rig)]
public sealed class CharaAnimator : Component, IAssembled
{
    /// <summary>Around the head bone, in metres, to find out whether the head is in sight.</summary>
    public const float HeadRadius = .2f;

    ConstraintController? constraintController;
    SpringManager? springManager;
    DrivenKeyController? drivenKeyController;
    BoneCollisionReactorBehaviour? boneCollisionReactor;
    IReadOnlyList<Renderer> renderers = [];

    /// <summary>Parts of the scene that keep a list of all characters, such as drop shadows and silhouettes.</summary>
    public static List<ICharacterRegistry> Registries { get; } = [];

    /// <summary>To be called after rig components came or went.</summary>
    public void CacheComponents()
    {
        constraintController = Object.Get<ConstraintController>();
        springManager = Object.Get<SpringManager>();
        drivenKeyController = Object.Get<DrivenKeyController>();
        boneCollisionReactor = Object.Get<BoneCollisionReactorBehaviour>();
        if (springManager != null) springManager.automaticUpdates = false;
    }

    /// <summary>Makes the rig ready in the character's present pose, which has to be the bind pose.</summary>
    public void InitializeComponents()
    {
        CacheComponents();
        constraintController?.InitializeConstraints(forceReinitialize: false);
        springManager?.Initialize();
        drivenKeyController?.InitializeKeys();
    }

    protected override void OnCreated() => CacheComponents();

    void IAssembled.OnAssembled(SceneObject character) => CacheComponents();

    protected override void OnStarted()
    {
        InitializeComponents();
        renderers = Object.FindAll<Renderer>(inactive: true);
        foreach (var registry in Registries) registry.RegisterCharacter(Object, renderers, HeadRadius);
    }

    protected override void OnLateUpdate()
    {
        if (constraintController is { Enabled: true }) constraintController.UpdateConstraints();
        if (drivenKeyController is { Enabled: true }) drivenKeyController.Apply();
        if (springManager is not { Enabled: true } || SpringBoneJobManager.IsInCharge) return;
        springManager.UpdateDynamics();
        if (boneCollisionReactor == null) return;
        boneCollisionReactor.updateAutomatically = false;
        boneCollisionReactor.Apply(Time.Delta);
    }

    protected override void OnDestroyed()
    {
        foreach (var registry in Registries) registry.UnregisterCharacter(Object, renderers);
    }
}

/// <summary>Keeps a list of the scene's characters.</summary>
public interface ICharacterRegistry
{
    /// <param name="renderers">Everything that draws the character, switched off things included.</param>
    void RegisterCharacter(SceneObject rootObject, IReadOnlyList<Renderer> renderers, float headRadius);

    void UnregisterCharacter(SceneObject rootObject, IReadOnlyList<Renderer> renderers);
}
