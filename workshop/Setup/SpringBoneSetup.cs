namespace Tavit;

/// <summary>Gives chains of bones springs from scratch, each with a pivot that knows which way is outwards.</summary>
public static class SpringBoneSetup
{
    const string PivotEnding = "_Pivot";
    /// <summary>From the axes of a look along the bone to those of a pivot: −x along it, −z away from the body.</summary>
    static readonly Quaternion PivotAxes = new(MathF.Sqrt(.5f), 0, -MathF.Sqrt(.5f), 0);

    /// <summary>Everything swings that carries something.</summary>
    public static void AssignSpringBonesRecursively(Transform transform)
    {
        foreach (var place in transform.Object.AllTransforms())
            if (place.Children.Count > 0) place.Object.GetOrAdd<SpringBone>();
    }

    /// <summary>Removes all springs and their pivots. What hung on them stays, in its rest.</summary>
    public static void DestroySpringBones(SceneObject rootObject)
    {
        var skinBones = SkinBones(rootObject);
        foreach (var bone in rootObject.FindAll<SpringBone>(inactive: true))
        {
            bone.LayToRest();
            DestroyPivot(bone, skinBones);
            bone.DestroyNow();
        }
    }

    /// <summary>What moves a mesh. Other nodes of the skeleton may be pivots.</summary>
    internal static HashSet<Transform?> SkinBones(SceneObject rootObject) =>
        [.. rootObject.FindAll<SkinnedRenderer>(inactive: true).SelectMany(renderer => renderer.Bones)];

    static void DestroyPivot(SpringBone bone, HashSet<Transform?> skinBones)
    {
        if (bone.pivotNode.Alive() is { } pivot && IsPivotProbablySafeToDestroy(pivot, skinBones)) pivot.Object.DestroyNow();
    }

    /// <summary>Nothing hangs on it, nothing is drawn by it, and it's called or marked as a pivot.</summary>
    public static bool IsPivotProbablySafeToDestroy(Transform pivot, IReadOnlyCollection<Transform?> skinBones) =>
        !skinBones.Contains(pivot) && pivot.Children.Count == 0 && pivot.Object.Get<Renderer>() == null
        && (pivot.Object.Get<SpringBonePivot>() != null || pivot.Name.EndsWith(PivotEnding, StringComparison.OrdinalIgnoreCase));

    /// <summary>Gives a bone a usual spring with a pivot of its own, in place of the one that it may have.</summary>
    public static SpringBone Renew(Transform bone, SceneObject rootObject)
    {
        var old = bone.Object.Get<SpringBone>();
        var spring = bone.Object.Add<SpringBone>();
        spring.pivotNode = old?.pivotNode;
        old?.DestroyNow();
        CreateSpringPivotNode(spring, rootObject);
        return spring;
    }

    /// <summary>Makes a new pivot for the bone and switches its angle limits on.</summary>
    /// <param name="rootObject">The character.</param>
    public static SceneObject CreateSpringPivotNode(SpringBone springBone, SceneObject rootObject)
    {
        var pivot = new SceneObject(springBone.Object.Name + PivotEnding, springBone.Transform.Parent);
        pivot.Add<SpringBonePivot>();
        ResetPivotOrientation(springBone, pivot.Transform, rootObject);
        DestroyPivot(springBone, SkinBones(rootObject));
        springBone.pivotNode = pivot.Transform;
        SwitchOn(springBone.yAngleLimits, -20);
        SwitchOn(springBone.zAngleLimits, 0);
        return pivot;

        static void SwitchOn(AngleLimits limits, float least)
        {
            limits.active = true;
            if (limits is { min: > -.5f, max: < .5f }) (limits.min, limits.max) = (least, 20);
        }
    }

    /// <summary>Puts a pivot where its bone is, turned as a new one would be.</summary>
    public static void ResetPivotOrientation(SpringBone springBone, Transform pivot, SceneObject rootObject) =>
        pivot.SetPlace(springBone.Transform.Position, GetPivotRotation(springBone, rootObject));

    /// <summary>Along the bone, and away from the skin that is nearest to it.</summary>
    public static Quaternion GetPivotRotation(SpringBone springBone, SceneObject rootObject)
    {
        var place = springBone.Transform.Position;
        var along = (springBone.ComputeTailPosition() - place).Normal();
        var outwards = (place - rootObject.Transform.Position) with { Y = 0 };
        var skin = FindClosestMeshNormalToPoint(rootObject, springBone.Transform);
        Vector3[] sides = [(skin - along * Vector3.Dot(skin, along)).Normal(), outwards.Normal(), Vector3.UnitY];
        var side = Array.Find(sides, side => side.LengthSquared() >= .1f && MathF.Abs(Vector3.Dot(along, side)) < .99f);
        if (side == default) side = Vector3.UnitZ;
        if (Vector3.Dot(side, outwards) < 0) side = -side;
        return Turn.Look(along, Vector3.Cross(along, side).Normal()) * PivotAxes;
    }

    /// <summary>In the world, however the character stands: meshes are asked where the bone was when they were bound.</summary>
    public static Vector3 FindClosestMeshNormalToPoint(SceneObject rootObject, Transform bone)
    {
        var (best, nearest) = (Vector3.UnitY, float.MaxValue);
        foreach (var renderer in rootObject.FindAll<SkinnedRenderer>(inactive: true))
        {
            int parent = renderer.Bones.ToList().IndexOf(bone.Parent);
            if (parent < 0 || renderer.Mesh is not { } mesh || mesh.Normals.Length != mesh.Positions.Length) continue;
            var toBone = mesh.BindPoses[parent];
            if (!Matrix4x4.Invert(toBone, out var toMesh)) continue;
            var point = Vector3.Transform(bone.LocalPosition, toMesh);
            for (int i = 0; i < mesh.Positions.Length; i++)
            {
                float distance = Vector3.DistanceSquared(mesh.Positions[i], point);
                if (distance >= nearest) continue;
                (nearest, best) = (distance, bone.Parent!.ToWorldDirection(Vector3.TransformNormal(mesh.Normals[i], toBone)));
            }
        }
        return best;
    }

    /// <summary>Which bones use each pivot. Bones of the skin that serve as pivots don't count.</summary>
    public static Dictionary<Transform, List<SpringBone>> GetPivotToSpringBoneMap(SceneObject rootObject)
    {
        var skinBones = SkinBones(rootObject);
        return rootObject.FindAll<SpringBone>(inactive: true).Where(bone => bone.pivotNode.Alive() != null && !skinBones.Contains(bone.pivotNode))
            .GroupBy(bone => bone.pivotNode!).ToDictionary(users => users.Key, users => users.ToList());
    }

    /// <summary>Pivots that several bones share stand in their middle.</summary>
    public static void FixAllPivotNodePositions(SceneObject rootObject)
    {
        foreach (var (pivot, users) in GetPivotToSpringBoneMap(rootObject))
            pivot.Position = users.Aggregate(Vector3.Zero, (sum, bone) => sum + bone.Transform.Position) / users.Count;
    }

    /// <summary>Always in the folder itself, whatever the object is called: for paths of tools, "\" stands between folders, too.</summary>
    public static string GetAutoSavePath(string rootObjectName) =>
        DataFolder.Temporary.AppendPath(string.Join('_', rootObjectName.Split([.. Path.GetInvalidFileNameChars(), '\\'])) + "_DynamicsAutoSave.csv");

    /// <summary>Keeps the character's rig until the next time, for tools that may want it back.</summary>
    public static bool AutoSave(SpringManager springManager) =>
        FileUtil.WriteAllText(GetAutoSavePath(springManager.Object.Name), DynamicsSetup.BuildDynamicsSetupString(springManager.Object));

    public static bool AutoLoad(SpringManager springManager) => GetAutoSavePath(springManager.Object.Name) is var path && File.Exists(path)
        && DynamicsSetup.BuildFromRecordText(springManager.Object, FileUtil.ReadAllText(path));
}
