using Tavit.Costumes;

namespace Tavit;

/// <summary>Holds blend shapes at fixed weights, in all meshes of the character that have them.</summary>
[Runs(Late = LateOrder.BlendShapes)]
public sealed class BlendShapeSetter : Component, IAssembled
{
    public sealed class TargetRecord
    {
        [Authored] public string targetName = "";
        /// <summary>0 to 100.</summary>
        [Authored] public float targetWeight;
    }

    readonly record struct CachedTarget(SkinnedRenderer Renderer, int TargetIndex, float Weight);

    [Authored] TargetRecord[] targetRecords = [];

    CachedTarget[] cachedTargets = [];

    public IReadOnlyList<TargetRecord> TargetRecords => targetRecords;

    public void SetTargetRecords(IEnumerable<TargetRecord> newRecords, SceneObject? rootObject)
    {
        targetRecords = [.. newRecords];
        AcquireTargets(rootObject);
    }

    /// <summary>Finds the shapes below a root. Names may carry a prefix that ends in a dot; letter case doesn't count.</summary>
    public void AcquireTargets(SceneObject? rootObject)
    {
        var renderers = targetRecords.Length == 0 ? [] : (rootObject ?? Object).FindAll<SkinnedRenderer>(inactive: true);
        cachedTargets = [.. from target in targetRecords
                            from renderer in renderers
                            let shape = Array.FindIndex(renderer.Mesh?.BlendShapes ?? [], s =>
                                s.Name.AsSpan(s.Name.LastIndexOf('.') + 1).Equals(target.targetName, StringComparison.OrdinalIgnoreCase))
                            where shape >= 0
                            select new CachedTarget(renderer, shape, target.targetWeight)];
    }

    void IAssembled.OnAssembled(SceneObject character) => AcquireTargets(character);

    protected override void OnStarted()
    {
        if (cachedTargets.Length == 0) AcquireTargets(Object);
    }

    protected override void OnLateUpdate()
    {
        foreach (var target in cachedTargets) target.Renderer.SetShapePercent(target.TargetIndex, target.Weight);
    }
}

/// <summary>Keeps some blend shapes of the mesh on its object from going too far.</summary>
[Runs(Late = LateOrder.Teeth)]
public sealed class BlendShapeLimitter : Component
{
    [Authored] public int[] targetIndices = [];
    /// <summary>0 to 100.</summary>
    [Authored] public float maxWeight = 50;

    SkinnedRenderer? blendShapeRenderer;

    protected override void OnStarted()
    {
        blendShapeRenderer = Object.Get<SkinnedRenderer>();
        Apply();
    }

    protected override void OnLateUpdate() => Apply();

    public void Apply()
    {
        if (blendShapeRenderer.Alive() is not { } renderer) return;
        foreach (int shape in targetIndices) renderer.SetShapePercent(shape, MathF.Min(renderer.GetShapePercent(shape), maxWeight));
    }
}
