namespace Tavit;

/// <summary>A soft spot that lies under a figure's hips and follows them; its object carries what is drawn.</summary>
[Runs(Late = LateOrder.BlobShadows)]
public sealed class BlobShadow : Component
{
    /// <summary>For figures whose hips aren't called as usual.</summary>
    const string OtherPivotName = "Character1_Hip";

    [Authored] public SceneObject? rootObject;
    [Authored] public string pivotName = "Hips";
    Transform? pivotTransform;
    Renderer? renderer;
    int lastRootChildCount;
    float originalHeight;

    protected override void OnCreated()
    {
        renderer = Object.Get<Renderer>();
        if (renderer != null) renderer.Enabled = false;
    }

    /// <summary>A figure may come later than its root, and leave with it.</summary>
    protected override void OnUpdate()
    {
        var root = rootObject.Alive();
        int childCount = root?.Transform.Children.Count ?? 0;
        if (childCount == lastRootChildCount && pivotTransform is not { IsAlive: false }) return;
        lastRootChildCount = childCount;
        pivotTransform = root?.FindChildByName(pivotName) ?? root?.FindChildByName(OtherPivotName);
        originalHeight = Transform.Position.Y;
        if (renderer != null) renderer.Enabled = pivotTransform != null;
    }

    protected override void OnLateUpdate()
    {
        if (pivotTransform is { IsAlive: true } pivot) Transform.Position = pivot.Position with { Y = originalHeight };
    }
}
