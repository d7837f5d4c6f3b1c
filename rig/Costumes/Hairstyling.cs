namespace Tavit.Costumes;

public static class Hairstyling
{
    static CostumeHairMap? costumeHairMapInstance;

    /// <summary>The hairstyle that goes with a costume. What making or copying objects has added to their names doesn't count.</summary>
    public static Template? LoadHairstyleResource(string charaName, string costumeName)
    {
        (charaName, costumeName) = (CleanName(charaName), CleanName(costumeName));
        if ((costumeHairMapInstance ??= CostumeHairMap.LoadDefaultMap()) is not { } map)
        {
            Log.Error("CostumeHairMapを読み込めませんでした");
            return null;
        }
        if (map.GetHairstyleForCostume(charaName, costumeName) is not { } hairstyle) return null;
        string path = GetHairstyleResourcePath(charaName, hairstyle);
        var template = GameAssets.Load<Template>(path);
        if (template == null) Log.Error($"髪型の読み込みに失敗: {path}");
        return template;
    }

    public static string GetHairstyleResourcePath(string charaName, string hairstyleName) =>
        new CostumePartLocation(charaName, "Hair", hairstyleName).ToViewerResourcePath();

    public static string GetHairstyleAssetPath(string charaName, string hairstyleName) =>
        new CostumePartLocation(charaName, "Hair", hairstyleName).ToViewerAssetPath();

    public static void RebuildDefaultMap() => costumeHairMapInstance = CostumeHairMap.LoadDefaultMap();

    static string CleanName(string name)
    {
        foreach (string suffix in (string[])["(clone)", "(instance)"]) name = name.Replace(suffix, "", StringComparison.OrdinalIgnoreCase).TrimEnd();
        return name;
    }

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
