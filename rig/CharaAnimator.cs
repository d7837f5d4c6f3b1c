using Engine;
using Tavit.BoneCollisionReactions;

namespace Tavit;

/// <summary>
/// Runs a character's rig in a fixed order after the animation: constraints, driven keys, springs, reactions to touch. Each of them is
/// optional and sits on the same object. It also lets the character throw shadows on himself.
/// </summary>
[Runs(Late = LateOrder.Rig)]
public sealed class CharaAnimator : Component
{
    ConstraintController? constraintController;
    SpringManager? springManager;
    DrivenKeyController? drivenKeyController;
    BoneCollisionReactorBehaviour? boneCollisionReactor;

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
        constraintController?.InitializeConstraints(false);
        springManager?.Initialize();
        drivenKeyController?.InitializeKeys();
    }

    protected override void OnCreated() => CacheComponents();

    protected override void OnStarted()
    {
        InitializeComponents();
        if (OffsetShadowCasters.HasInstance) OffsetShadowCasters.Instance.RegisterCharacter(Object);
    }

    protected override void OnLateUpdate()
    {
        if (constraintController is { Enabled: true }) constraintController.UpdateConstraints();
        if (drivenKeyController is { Enabled: true }) drivenKeyController.Apply();
        if (springManager is not { Enabled: true }) return;
        springManager.UpdateDynamics();
        if (boneCollisionReactor == null) return;
        boneCollisionReactor.updateAutomatically = false;
        boneCollisionReactor.Apply(Time.Delta);
    }

    protected override void OnDestroyed()
    {
        if (OffsetShadowCasters.HasInstance) OffsetShadowCasters.Instance.UnregisterCharacter(Object);
    }
}
