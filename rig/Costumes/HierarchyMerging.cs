/*
 * Works in steps that callers must keep in order, because nodes leave the part on the way. Engine
 * constraints are redirected first, while they can still be found below the part; then
 * MergeHierarchy moves nodes, and FixUpBones and FixUpSpringBones repair what pointed into the
 * copied skeleton. Controller constraints and driven keys follow, when the body also has the moved
 * nodes. Hierarchy and bones are matched by path, constraints and driven keys by name alone. All
 * of it must be done before the part is destroyed.
 */
namespace Tavit.Costumes;

/// <summary>
/// Joins a part that was made with a copy of the body's skeleton to the body: what the body lacks moves over, and whatever referred to the
/// copy refers to the body's own bones afterwards. The rest of the part can then be thrown away.
/// </summary>
public static class HierarchyMerging
{
    /// <summary>Moves the topmost nodes that the destination hasn't, with all that hangs below them. They keep their place in the world.</summary>
    public static void MergeHierarchy(SceneObject sourceRoot, SceneObject destinationRoot)
    {
        var destination = TransformPathCacher.BuildPathToTransformMap(destinationRoot.Transform, StringComparer.Ordinal);
        // Listed in full before anything moves, since moving changes the tree that the paths
        // describe. The parent path is what precedes the last slash: "Hips/Spine/Ribbon" gives
        // "Hips/Spine", and "Ribbon" gives "", the path of the root.
        var missing = TransformPathCacher.BuildTransformToPathMap(sourceRoot.Transform)
            .Where(node => node.Key != sourceRoot.Transform && !destination.ContainsKey(node.Value))
            .Select(node => (Node: node.Key, ParentPath: node.Value[..Math.Max(node.Value.LastIndexOf('/'), 0)])).ToArray();
        // The map still shows the body before the move. A node whose parent is missing too
        // therefore finds no parent here and travels along below its own.
        foreach (var (node, parentPath) in missing)
            if (destination.TryGetValue(parentPath, out var parent)) node.SetParent(parent);
    }

    /// <summary>Lets renderers follow the destination's bones of the same paths.</summary>
    public static void FixUpBones(IEnumerable<SkinnedRenderer> renderers, SceneObject sourceRoot, SceneObject destinationRoot)
    {
        // Nodes that MergeHierarchy has moved are no longer below the source, so they are absent
        // here and FindDestinationBone leaves them as they are.
        var paths = TransformPathCacher.BuildTransformToPathMap(sourceRoot.Transform);
        // Built at the first failed search only, then shared by all the renderers.
        Dictionary<string, Transform>? anyCase = null;
        foreach (var renderer in renderers)
        {
            // Order and number of the bones must stay the same, as the mesh's weights refer to
            // them by index. That is why a bone that isn't found keeps its old entry instead of
            // being dropped.
            renderer.Bones = [.. renderer.Bones.Select(FindDestinationBone)];
            renderer.Root = FindDestinationBone(renderer.Root);
        }

        Transform? FindDestinationBone(Transform? old)
        {
            // Null and bones outside the source come back unchanged.
            if (old == null || !paths.TryGetValue(old, out string? path)) return old;
            if (path == "") return destinationRoot.Transform;
            if (destinationRoot.Transform.Find(path) is { } found) return found;
            Log.Warning($"<b>{destinationRoot.Name}</b> : Findで子供が見つかりません: <b>{path}</b>\nマップを試します");
            // Second try, with upper and lower case treated alike: "Hips/spine" then finds
            // "Hips/Spine".
            anyCase ??= TransformPathCacher.BuildPathToTransformMap(destinationRoot.Transform, StringComparer.OrdinalIgnoreCase);
            if (anyCase.TryGetValue(path, out found)) return found;
            Log.Error($"ボーンが見つかりません: <b>{path}</b>");
            return old;
        }
    }

    /// <summary>Spring bones find their tails, pivots and colliders again.</summary>
    public static void FixUpSpringBones(SceneObject rootObject, IReadOnlyList<SpringBone> sourceSpringBones)
    {
        // Without a manager on the root itself nothing is relocated.
        if (rootObject.Get<SpringManager>() is not { } manager) return;
        manager.FindSpringBones();
        // The bones come from the caller, who collected them before the move; searching the part
        // now would miss those that left it.
        SpringBoneNodeRelocator.SpringBoneEntry.RelocateNodes(
            rootObject, [.. sourceSpringBones.Select(SpringBoneNodeRelocator.SpringBoneEntry.CreateFromBone)]);
        // Comes after relocation, when colliders have had their chance to be found. It covers the
        // body's own spring bones as well.
        foreach (var bone in rootObject.FindAll<SpringBone>(inactive: true)) bone.RemoveNullColliders();
    }

    public static void MergeEngineConstraints(SceneObject oldRoot, SceneObject newRoot)
    {
        // Has to run before MergeHierarchy, or constraints on moved nodes would no longer be found
        // below oldRoot.
        var constraints = oldRoot.FindAll<ParentConstraint>(inactive: true);
        if (constraints.Count == 0) return;
        var names = BuildNameToTransformMap(newRoot.AllTransforms());
        foreach (var source in constraints.SelectMany(constraint => constraint.sources))
        {
            if (source.transform is not { } old) continue;
            // A name that newRoot lacks leaves the source without a transform, and a warning tells
            // of it.
            source.transform = names.GetValueOrDefault(old.Name);
            if (source.transform == null)
                Log.Warning($"MergeEngineConstraints: <b>{newRoot.Name}</b> : 子供が見つかりません: <b>{old.Name}</b>");
        }
    }

    /// <summary>Adds the part's own constraints to the body's; one that misses something there is left out.</summary>
    public static void MergeControllerConstraints(SceneObject oldRoot, SceneObject newRoot)
    {
        if (oldRoot.Get<ConstraintController>() is not { } old) return;
        // Callers merge the hierarchy first, so this also holds nodes that came from the part.
        var names = BuildNameToTransformMap(newRoot.AllTransforms());
        var existing = newRoot.Get<ConstraintController>();
        var orients = Merge(existing?.orientConstraints, old.orientConstraints);
        var aims = Merge(existing?.aimConstraints, old.aimConstraints);
        var points = Merge(existing?.pointConstraints, old.pointConstraints);
        // Leaves before a controller is added when there would be nothing to put into it.
        if (orients.Length + aims.Length + points.Length == 0) return;
        var controller = existing ?? newRoot.Add<ConstraintController>();
        (controller.pointConstraints, controller.orientConstraints, controller.aimConstraints) = (points, orients, aims);

        // The body's own constraints come first. Added ones are checked twice: before Relocate,
        // which reads names without testing for null, and after it, because a failed lookup leaves
        // null behind.
        T[] Merge<T>(T?[]? own, T?[]? added) where T : TavitConstraint =>
            [.. (own ?? []).Where(IsValid)!, .. (added ?? []).Where(c => IsValid(c) && IsValid(Relocate(c!)))!];

        static bool IsValid(TavitConstraint? constraint) => constraint?.IsValid == true;

        // Changes the given constraint itself, not a copy; the body's controller takes over the
        // part's objects.
        TavitConstraint Relocate(TavitConstraint constraint)
        {
            constraint.constrainedObject = names.GetValueOrDefault(constraint.constrainedObject!.Name);
            constraint.targets = [.. constraint.targets!.Select(target => Find(target)!)];
            // The up object is optional, so it is looked up only when one is set.
            if (constraint is TavitAimConstraint { worldUpObject: { } up } aim) aim.worldUpObject = Find(up);
            return constraint;
        }

        Transform? Find(Transform target)
        {
            if (names.TryGetValue(target.Name, out var found)) return found;
            Log.Warning($"MergeControllerConstraints: <b>{newRoot}</b> : ターゲットが見つかりません: <b>{target.Name}</b>");
            return null;
        }
    }

    /// <summary>Adds the part's driven keys to the body's, where both bones exist.</summary>
    public static void MergeDrivenKeys(SceneObject oldRoot, SceneObject newRoot)
    {
        if (oldRoot.Get<DrivenKeyController>() is not { drivenKeys: { Length: > 0 } keys } old) return;
        var names = BuildNameToTransformMap(newRoot.AllTransforms());
        var moved = new List<DrivenKey>();
        foreach (var key in keys)
        {
            // Both names must be found. A key that fails is logged and the others still move.
            if (DrivenKeyUtilities.IsValid(key) && names.TryGetValue(key.driver!.Name, out var driver) && names.TryGetValue(key.driven!.Name, out var driven))
                moved.Add(new()
                {
                    driver = driver, driverAttribute = key.driverAttribute, driven = driven, drivenAttribute = key.drivenAttribute,
                    animationCurve = key.animationCurve,
                });
            else Log.Error($"ドリブンキー移植失敗： <b>{key}</b> (<b>{old.Object.Name}</b> → <b>{newRoot.Name}</b>)");
        }
        // No controller is added to the body for nothing.
        if (moved.Count == 0) return;
        var controller = newRoot.GetOrAdd<DrivenKeyController>();
        // The body's keys stay in front. InitializeKeys comes afterwards so that it runs on the
        // joined array.
        controller.drivenKeys = [.. controller.drivenKeys ?? [], .. moved];
        controller.InitializeKeys();
    }

    /// <summary>Names have to fit exactly; of equal ones the last counts.</summary>
    public static Dictionary<string, Transform> BuildNameToTransformMap(IEnumerable<Transform> nodes) =>
        SceneObjectUtil.BuildNameToObjectMap(nodes, removeNamespace: false, ignoreCase: false);
}
