using Engine;

namespace Tavit.Costumes;

public static class Hairstyling
{
    /// <summary>Joins a hairstyle to a body; what is left of it is destroyed.</summary>
    public static void ApplyHairstyle(SceneObject bodyRoot, SceneObject hairstyleRoot)
    {
        var renderers = PartMerging.Merge(hairstyleRoot, bodyRoot);
        HierarchyMerging.MergeControllerConstraints(hairstyleRoot, bodyRoot);
        HierarchyMerging.MergeDrivenKeys(hairstyleRoot, bodyRoot);
        Accessorizing.FixRendererRootBones(bodyRoot, renderers);
        Costuming.DestroyDetached(hairstyleRoot);
    }
}

public static class Accessorizing
{
    /// <summary>Joins an accessory to a finished character; what is left of it is destroyed.</summary>
    public static void ApplyAccessory(SceneObject? bodyRoot, SceneObject? accessoryRoot)
    {
        if (bodyRoot.Alive() is not { } body || accessoryRoot.Alive() is not { } accessory) return;
        var renderers = PartMerging.Merge(accessory, body);
        FixRendererRootBones(body, renderers);
        HierarchyMerging.MergeControllerConstraints(accessory, body);
        Costuming.DestroyDetached(accessory);
    }

    public static void FixRendererRootBones(SceneObject rootObject, IEnumerable<SkinnedRenderer> renderers)
    {
        if (Costuming.FindHeadBone(rootObject) is not { } head) return;
        foreach (var renderer in renderers) renderer.Root = head;
    }
}

/// <summary>What hair and accessories have in common.</summary>
static class PartMerging
{
    /// <returns>The part's renderers, which follow the body's bones now.</returns>
    public static List<SkinnedRenderer> Merge(SceneObject part, SceneObject body)
    {
        // Once nodes move, neither would be found in the part any more.
        var renderers = part.FindAll<SkinnedRenderer>(inactive: true);
        var springBones = part.FindAll<SpringBone>(inactive: true);
        foreach (var renderer in renderers) renderer.Bones = [.. renderer.Bones];
        HierarchyMerging.MergeEngineConstraints(part, body);
        HierarchyMerging.MergeHierarchy(part, body);
        HierarchyMerging.FixUpBones(renderers, part, body);
        HierarchyMerging.FixUpSpringBones(body, springBones);
        return renderers;
    }
}
