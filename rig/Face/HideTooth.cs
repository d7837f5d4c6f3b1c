namespace Tavit;

/// <summary>Makes a blend shape of the mesh on its object a switch that hides teeth by cutting every pixel away.</summary>
[Runs(Late = LateOrder.Teeth)]
public sealed class HideTooth : Component
{
    const float CutAll = 2, CutUsual = .5f;
    static readonly PropertyId Cutoff = "_Cutoff";

    /// <summary>The slot of the teeth.</summary>
    [Authored] public int materialIndex;
    [Authored] public int blendShapeIndex;
    /// <summary>0 to 100: from here on the teeth are hidden.</summary>
    [Authored] public float onOffWeight = 50;

    SkinnedRenderer? blendShapeRenderer;

    protected override void OnStarted() => blendShapeRenderer = Object.Get<SkinnedRenderer>();

    protected override void OnLateUpdate() => Apply();

    public void Apply()
    {
        if (blendShapeRenderer.Alive() is not { } renderer) return;
        bool isHidden = renderer.GetShapePercent(blendShapeIndex) >= onOffWeight;
        renderer.SlotValues(materialIndex).Set(Cutoff, isHidden ? CutAll : CutUsual);
        // Below the switch the shape must not bend the teeth.
        if (!isHidden) renderer.SetShape(blendShapeIndex, 0);
    }
}
