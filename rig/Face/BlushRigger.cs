/*
 * Turns the sideways place of a rig node into the intensity of a BlushController. When the
 * character is assembled, BuildRig makes a chain of three nodes unless a switch is already set,
 * and Initialize links the last of them with the controller. From then on Apply reads the node's
 * local x in the late update, sets the intensity and has the controller write it.
 */
using Tavit.Costumes;

namespace Tavit.Blush;

/// <summary>Gives clips a node whose place says how much he blushes.</summary>
[Runs(Late = LateOrder.FaceDetails)]
public sealed class BlushRigger : Component, IAssembled
{
    public const string BlushRigRootName = "H_3_BlushGrp", BlushSwitchName = "C_3_C_BlushSwitch";

    [Authored] public bool updateAutomatically = true;
    /// <summary>Intensity for each metre along x.</summary>
    [Authored] public float switchScale = -100;
    [Authored] BlushController? blushController;
    /// <summary>Made with the character unless set.</summary>
    [Authored] Transform? blushSwitch;

    public BlushController? Controller { get => blushController; set => blushController = value; }

    protected override void OnStarted() => Initialize(Object, blushSwitch);

    void IAssembled.OnAssembled(SceneObject character)
    {
        if (blushSwitch.Alive() == null) BuildRig(character);
    }

    protected override void OnLateUpdate()
    {
        if (updateAutomatically) Apply();
    }

    /// <summary>Makes the nodes anew. They begin at the world's origin, where clips expect their zero.</summary>
    public void BuildRig(SceneObject? rootObject)
    {
        rootObject ??= Object;
        if (rootObject.FindChildByName(BlushRigRootName) is { } old)
        {
            // Once detached, the old group can't be met by a search below this root, whenever its
            // destruction takes effect.
            old.SetParent(null);
            old.Object.Destroy();
        }
        var parent = rootObject.Transform;
        foreach (string name in (string[])[BlushRigRootName, BlushSwitchName + "_rot", BlushSwitchName])
        {
            var node = new SceneObject(name) { Layer = rootObject.Layer }.Transform;
            node.SetParent(parent);
            // Each node becomes the parent of the next, so after the loop this is the switch
            // itself.
            parent = node;
        }
        Initialize(rootObject, parent);
    }

    public void Initialize(SceneObject? rootObject, Transform? newBlushSwitch)
    {
        blushController = blushController.Alive() ?? Object.Get<BlushController>();
        if (blushController == null)
        {
            Log.Error($"<b>{this}</b> : BlushControllerがありません！");
            return;
        }
        // Both components run at the same late order, so the controller must leave the writing to
        // Apply here, which sets the intensity first.
        blushController.updateAutomatically = false;
        blushSwitch = newBlushSwitch.Alive() ?? (rootObject ?? Object).FindChildByName(BlushSwitchName);
    }

    public void Apply()
    {
        if (blushController.Alive() is not { } controller || blushSwitch.Alive() is not { } place) return;
        // With the scale at -100, x = -.005 gives .5 and x = -.01 gives 1; a positive x gives 0.
        controller.BlushIntensity = Math.Clamp(switchScale * place.LocalPosition.X, 0, 1);
        controller.Apply();
    }
}
