using Tavit.Costumes;

namespace Tavit;

/// <summary>Hides the drawn line of one eye, as long as the thing that covers it is there.</summary>
[Runs(Late = LateOrder.FaceDetails)]
public sealed class EyeLineController : Component, IAssembled
{
    static readonly PropertyId DisableRightSide = "_CharaLineDisableRightSide", DisableLeftSide = "_CharaLineDisableLeftSide";

    [Authored] public bool disableRightEyeLine, disableLeftEyeLine;
    /// <summary>The lines come back while this one is switched off.</summary>
    [Authored] public Renderer? linkedRenderer;

    List<RendererWithMaterialIndex> characterLineRenderers = [];

    protected override void OnStarted()
    {
        if (characterLineRenderers.Count == 0) FindLineRenderers();
    }

    void IAssembled.OnAssembled(SceneObject character)
    {
        // A stiff head's renderers have given way to others that follow a bone.
        linkedRenderer = linkedRenderer?.Object.Get<Renderer>();
        FindLineRenderers(character);
    }

    protected override void OnLateUpdate()
    {
        bool isLinked = linkedRenderer == null || linkedRenderer.IsActive;
        Apply(disableRightEyeLine && isLinked, disableLeftEyeLine && isLinked);
    }

    protected override void OnDisabled() => Apply(disableRightSide: false, disableLeftSide: false);

    /// <summary>Searches the whole character that this belongs to.</summary>
    public void FindLineRenderers()
    {
        var top = Transform;
        while (top.Parent != null) top = top.Parent;
        FindLineRenderers(Object.FindAbove<CharaAnimator>()?.Object ?? Object.FindAbove<Animator>()?.Object ?? top.Object);
    }

    public void FindLineRenderers(SceneObject rootObject) => characterLineRenderers = RendererWithMaterialIndex.FindWhere(
        rootObject.FindAll<Renderer>(inactive: true), static material => material.Has(DisableRightSide) || material.Has(DisableLeftSide));

    public void Apply(bool disableRightSide, bool disableLeftSide)
    {
        foreach (var slot in characterLineRenderers)
        {
            if (slot.Values is not { } values) continue;
            values.Set(DisableRightSide, disableRightSide ? 1 : 0);
            values.Set(DisableLeftSide, disableLeftSide ? 1 : 0);
        }
    }
}
