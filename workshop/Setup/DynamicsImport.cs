namespace Tavit;

/// <summary>Takes a rig's text over to one character. All rows are read before anything changes.</summary>
sealed class DynamicsImport
{
    const string NamelessPivot = "名前が指定されていない基点オブジェクトがあります";

    readonly DynamicsSetup setup;
    readonly SceneObject root, colliderRoot;
    readonly DynamicsSetup.ImportSettings import;
    readonly bool isUpdate;
    readonly Dictionary<string, Transform> objects, colliderObjects;
    /// <summary>Nodes of the skeleton may be pivots or carry colliders, too: they stay where they are.</summary>
    readonly HashSet<Transform?> skinBones;

    readonly List<TransformSerializer> nulls = [];
    readonly List<ColliderSerializer> colliders = [];
    readonly List<ComponentSerializer> components = [];
    readonly List<PivotSerializer> pivots = [];
    readonly List<SpringBoneSerializer> bones = [];
    /// <summary>Required bones that no row describes.</summary>
    readonly HashSet<Transform> usualBones = [];
    readonly List<TextRecordParsing.Record> settings = [];

    public DynamicsImport(DynamicsSetup setup, SceneObject root, DynamicsSetup.ImportSettings import)
    {
        (this.setup, this.root, this.import, isUpdate) = (setup, root, import, import.UpdateExistingOnly);
        colliderRoot = import.ColliderRoot ?? root;
        objects = SceneObjectUtil.BuildNameToObjectMap(root.AllTransforms());
        colliderObjects = colliderRoot == root ? objects : SceneObjectUtil.BuildNameToObjectMap(colliderRoot.AllTransforms());
        skinBones = [.. SpringBoneSetup.SkinBones(root), .. SpringBoneSetup.SkinBones(colliderRoot)];
        if (import.ImportCollision) ReadColliders();
        if (import.ImportSpringBones) ReadBones();
        if (import.ImportSpringManager && !isUpdate) settings = setup.ReadManagerSettings();
    }

    void ReadColliders()
    {
        var names = new HashSet<string>(colliderObjects.Keys, SceneObjectUtil.NameComparer);
        var nullNames = new HashSet<string>();
        if (!isUpdate) nulls.AddRange(setup.Read("DynamicsNulls", mayBeBare: false, TransformSerializer.Read, FindNullFault));
        names.UnionWith(nullNames);
        colliders.AddRange(setup.ReadColliders(collider => FindPlaceFault(collider.Transform)));
        if (isUpdate) return;
        names.UnionWith(colliders.Select(collider => collider.Transform.Name));
        components.AddRange(setup.Read("Components", mayBeBare: false, row => new ComponentSerializer(row), row => names.Contains(row.Name) ? null : ""));

        string? FindPlaceFault(TransformSerializer place) => FindFault(place.Name, place.ParentName, colliderObjects, names);

        string? FindNullFault(TransformSerializer place) => FindPlaceFault(place) ?? (nullNames.Add(place.Name) ? null : $"{place.Name} : 名前が重複します");
    }

    void ReadBones()
    {
        var names = new HashSet<string>(objects.Keys, SceneObjectUtil.NameComparer);
        pivots.AddRange(setup.Read("Pivots", mayBeBare: false, PivotSerializer.Read,
            pivot => pivot.Name == "" ? NamelessPivot : FindFault(pivot.Name, pivot.ParentName, objects, names)));
        names.UnionWith(pivots.Select(pivot => pivot.Name));
        bones.AddRange(setup.ReadSpringBones(FindBoneFault));
        if (bones.Count == 0 || import.RequiredBones is not { } required) return;
        var others = bones.FindAll(bone => !required.Contains(bone.GetBoneName()));
        foreach (var bone in others) Log.Warning($"{bone.GetBoneName()}\nボーンリストにないので作成しません");
        bones.RemoveAll(others.Contains);
        usualBones.UnionWith(required.Where(name => !setup.Refused.Contains(name)).Select(name => objects.GetValueOrDefault(name)).OfType<Transform>());
        usualBones.ExceptWith(bones.Select(bone => objects[bone.GetBoneName()]));

        string? FindBoneFault(SpringBoneSerializer bone) =>
            bone.GetBoneName() is var name && name == "" ? NamelessPivot
            : !objects.ContainsKey(name) ? isUpdate ? "" : $"{name} : オブジェくトが見つかりません"
            : bone.GetPivotName() == "" ? $"{name} : 基点名が指定されていません"
            : !isUpdate && !names.Contains(bone.GetPivotName()) ? $"{name} : 基点オブジェクトが見つかりません: {bone.GetPivotName()}" : null;
    }

    /// <summary>What an update doesn't find below the named parent is left out without a word.</summary>
    string? FindFault(string name, string parentName, Dictionary<string, Transform> objects, HashSet<string> names) =>
        name == "" ? "コライダー名が指定されていないものがあります"
        : parentName == "" ? $"{name} : 親名が指定されていません"
        : isUpdate && objects.GetValueOrDefault(parentName)?.Children.Any(child => child.Name == name) != true ? ""
        : !names.Contains(parentName) ? $"{name} : 親が見つかりません: {parentName}" : null;

    /// <returns>False when no row is good for anything: then nothing changes.</returns>
    public bool Build()
    {
        if (colliders.Count + bones.Count + usualBones.Count + settings.Count == 0) return false;
        BuildColliders();
        // Bones are made ready in the pose that they have without springs.
        foreach (var bone in root.FindAll<SpringBone>(inactive: true)) bone.LayToRest();
        BuildBones();
        BuildManager();
        return true;
    }

    void BuildColliders()
    {
        foreach (var place in nulls) place.Place(colliderObjects, skinBones).GetOrAdd<DynamicsNull>();
        var built = new HashSet<SpringCollider>();
        foreach (var collider in colliders) collider.Build(colliderRoot, colliderObjects, built, skinBones);
        if (built.Count > 0) RemoveOthers(colliderRoot, built);
        var character = colliderRoot.FindAbove<SpringManager>()?.Object ?? colliderRoot;
        foreach (var component in components) component.Build(colliderObjects, character);
    }

    void BuildBones()
    {
        Transform[] oldPivots = [.. Pivots()];
        // They come first because each gets a new pivot: the old one may be another bone's, too.
        var built = usualBones.Select(place => SpringBoneSetup.Renew(place, root)).ToHashSet();
        foreach (var bone in built) objects[bone.pivotNode!.Name] = bone.pivotNode;
        foreach (var pivot in pivots) pivot.Place(objects, skinBones);
        var present = colliderRoot.FindAll<SpringCollider>(inactive: true);
        built.UnionWith(bones.Select(bone => bone.Build(objects, present)));
        if (built.Count == 0) return;
        // Of several with one name the last has got the row; nothing speaks against the others.
        var names = built.Select(bone => bone.Object.Name).ToHashSet(SceneObjectUtil.NameComparer);
        built.UnionWith(root.FindAll<SpringBone>(inactive: true).Where(bone => names.Contains(bone.Object.Name)));
        RemoveOthers(root, built);
        if (isUpdate) return;
        foreach (var pivot in oldPivots.Except(Pivots()))
            if (pivot.IsAlive && SpringBoneSetup.IsPivotProbablySafeToDestroy(pivot, skinBones)) pivot.Object.DestroyNow();

        IEnumerable<Transform> Pivots() => root.FindAll<SpringBone>(inactive: true).Select(bone => bone.pivotNode.Alive()).OfType<Transform>();
    }

    void BuildManager()
    {
        // Others hold the character's own manager. An update or mere colliders may be for a part of the character: then it stands above.
        bool isWhole = !isUpdate && bones.Count + usualBones.Count + settings.Count > 0;
        var manager = isWhole ? root.GetOrAdd<SpringManager>() : root.FindAbove<SpringManager>();
        if (manager == null) return;
        RemoveOthers<SpringManager>(root, [manager]);
        if (settings.Count > 0) SpringManagerSerializer.Apply(settings, manager);
        foreach (var bone in root.FindAll<SpringBone>(inactive: true)) bone.InitializeBone(manager, forceReset: true);
        manager.Initialize();
        root.Get<CharaAnimator>()?.CacheComponents();
    }

    void RemoveOthers<T>(SceneObject root, HashSet<T> kept) where T : Component
    {
        if (isUpdate) return;
        foreach (var old in root.FindAll<T>(inactive: true))
            if (!kept.Contains(old) && !setup.Refused.Contains(old.Object.Name)) old.DestroyNow();
    }
}
