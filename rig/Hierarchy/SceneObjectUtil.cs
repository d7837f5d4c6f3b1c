using System.Text.RegularExpressions;

namespace Tavit.SceneObjectExtensions;

[Flags]
public enum SearchOption { None = 0, IgnoreNamespace = 1 }

/// <summary>
/// Finds bones and other objects of a character by name. Letter case never counts. Names may carry a namespace that ends in a colon,
/// which most searches leave out. Trees are walked parents first, children in their order.
/// </summary>
public static class SceneObjectUtil
{
    const StringComparison NameComparison = StringComparison.OrdinalIgnoreCase;
    static Scene? cachedScene;

    /// <summary>Letter case and namespaces don't count.</summary>
    public static readonly IEqualityComparer<string> NameComparer = EqualityComparer<string>.Create(
        static (a, b) => Key(a!, SearchOption.IgnoreNamespace).Equals(Key(b!, SearchOption.IgnoreNamespace), NameComparison),
        static name => string.GetHashCode(Key(name, SearchOption.IgnoreNamespace), NameComparison));

    public static void SetScene(Scene? scene) => cachedScene = scene;

    /// <summary>The scene that was set while it is loaded, else the active one.</summary>
    public static Scene GetScene() => cachedScene != null && (cachedScene == Scene.Lasting || Scene.All.Contains(cachedScene)) ? cachedScene : Scene.Active;

    /// <summary>What follows the last colon.</summary>
    public static string RemoveNamespaceFromName(string? name) => name == null ? "" : name[(name.LastIndexOf(':') + 1)..];

    public static Transform? FindChildByName(this SceneObject root, string name, SearchOption searchOptions = SearchOption.IgnoreNamespace) =>
        FindObjectByName(AllTransforms(root), name, searchOptions);

    /// <summary>The first component whose object has the name, on inactive objects too.</summary>
    public static T? FindChildComponentByName<T>(this SceneObject rootObject, string nameToFind,
        SearchOption searchOptions = SearchOption.IgnoreNamespace) where T : Component =>
        FindObjectByName(rootObject.FindAll<T>(inactive: true), nameToFind, searchOptions);

    public static T? FindObjectByName<T>(IEnumerable<T?> objects, string nameToFind,
        SearchOption searchOptions = SearchOption.IgnoreNamespace) where T : class, IMortal
    {
        var wanted = Key(nameToFind, searchOptions);
        foreach (var candidate in objects)
            if (candidate != null && Key(NameOf(candidate), searchOptions).Equals(wanted, NameComparison)) return candidate;
        return null;
    }

    public static bool TryFindObjectByName<T>(IEnumerable<T?> objects, string nameToFind, out T? result,
        SearchOption searchOptions = SearchOption.IgnoreNamespace) where T : class, IMortal =>
        (result = FindObjectByName(objects, nameToFind, searchOptions)) != null;

    /// <summary>All active objects that have one of the names, in the tree's order.</summary>
    public static List<Transform> FindChildrenByName(this SceneObject root, IReadOnlyList<string> names,
        SearchOption searchOptions = SearchOption.IgnoreNamespace) => Named(AllTransforms(root, inactive: false), names, searchOptions);

    public static List<T> FindChildComponentsByName<T>(this SceneObject root, IReadOnlyList<string> names,
        SearchOption searchOptions = SearchOption.IgnoreNamespace) where T : Component => Named(root.FindAll<T>(), names, searchOptions);

    static List<T> Named<T>(List<T> objects, IReadOnlyList<string> names, SearchOption options) where T : class, IMortal =>
        objects.FindAll(o => names.Any(name => Key(NameOf(o), options).Equals(Key(name, options), NameComparison)));

    public static List<T> FindChildComponentsByRegularExpression<T>(this SceneObject rootObject, string pattern,
        RegexOptions regexOptions = RegexOptions.IgnoreCase, bool includeInactive = true) where T : Component
    {
        var expression = new Regex(pattern, regexOptions);
        return rootObject.FindAll<T>(includeInactive).FindAll(component => expression.IsMatch(component.Object.Name));
    }

    public static List<Transform> FindAllChildrenBySubstring(this SceneObject rootObject, string substring) =>
        AllTransforms(rootObject, inactive: false).FindAll(t => t.Name.Contains(substring, NameComparison));

    public static void FindAllChildrenBySubstring(this SceneObject rootObject, string substring, ICollection<Transform> found)
    {
        foreach (var transform in FindAllChildrenBySubstring(rootObject, substring)) found.Add(transform);
    }

    public static Dictionary<string, T> BuildNameToComponentMap<T>(this SceneObject rootObject, bool includeInactive = true,
        bool removeNamespace = true, bool ignoreCase = true) where T : Component =>
        BuildNameToObjectMap(rootObject.FindAll<T>(includeInactive), removeNamespace, ignoreCase);

    /// <summary>Of several with one name, the last one stays.</summary>
    public static Dictionary<string, T> BuildNameToObjectMap<T>(IEnumerable<T> objects, bool removeNamespace = true, bool ignoreCase = true)
        where T : class, IMortal
    {
        var map = new Dictionary<string, T>(!ignoreCase ? StringComparer.Ordinal : removeNamespace ? NameComparer : StringComparer.OrdinalIgnoreCase);
        foreach (var item in objects) map[removeNamespace ? RemoveNamespaceFromName(NameOf(item)) : NameOf(item)] = item;
        return map;
    }

    /// <summary>By path, or else by name through a map that the caller keeps for the next search.</summary>
    public static bool LazyTryFindChild(Transform root, string fullChildPath, string childName,
        ref Dictionary<string, Transform>? nameToChildMap, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out Transform? child)
    {
        child = root.Find(fullChildPath);
        if (child != null) return true;
        nameToChildMap ??= BuildNameToObjectMap(AllTransforms(root.Object));
        return nameToChildMap.TryGetValue(childName, out child);
    }

    /// <summary>Everything that skins a mesh, then everything below "Reference", each once.</summary>
    public static List<Transform> GetAllBones(this SceneObject rootObject)
    {
        var seen = new HashSet<Transform>();
        var bones = new List<Transform>();
        foreach (var renderer in rootObject.FindAll<SkinnedRenderer>(inactive: true))
            foreach (var bone in renderer.Bones) Add(bone);
        foreach (var child in rootObject.Transform.Children)
            if (child.Name.Equals("Reference", NameComparison))
                foreach (var bone in AllTransforms(child.Object)) if (bone != child) Add(bone);
        return bones;

        void Add(Transform? bone)
        {
            if (bone.Alive() != null && seen.Add(bone!)) bones.Add(bone!);
        }
    }

    public static Transform? FindBoneByName(this SceneObject rootObject, string name) =>
        GetAllBones(rootObject).Find(bone => bone.Name.Equals(name, NameComparison));

    public static Transform? FindBoneBySubstring(this SceneObject rootObject, string substring) =>
        GetAllBones(rootObject).Find(bone => bone.Name.Contains(substring, NameComparison));

    public static Transform? FindBoneByAnySubstring(this SceneObject rootObject, IReadOnlyList<string> substrings)
    {
        var bones = GetAllBones(rootObject);
        return substrings.Select(part => bones.Find(bone => bone.Name.Contains(part, NameComparison))).FirstOrDefault(bone => bone != null);
    }

    /// <summary>Names from just below the root node, or from the top, down to the transform.</summary>
    public static string GetPath(this Transform? transform, Transform? rootNode = null)
    {
        if (transform == null || transform == rootNode) return "";
        string path = transform.Name;
        for (var above = transform.Parent; above != null && above != rootNode; above = above.Parent) path = $"{above.Name}/{path}";
        return path;
    }

    /// <summary>1 at the top.</summary>
    public static int GetTransformDepth(this Transform? transform)
    {
        int depth = 0;
        for (; transform != null; transform = transform.Parent) depth++;
        return depth;
    }

    public static T? AcquireComponent<T>(this SceneObject sceneObject, bool createIfNotFound = false) where T : Component, new() =>
        sceneObject.Get<T>() ?? (createIfNotFound ? sceneObject.Add<T>() : null);

    public static bool AcquireComponentInChildren<T>(this SceneObject sceneObject, ref T? component, bool createIfNotFound = false)
        where T : Component, new()
    {
        component = component.Alive() ?? sceneObject.Find<T>() ?? (createIfNotFound ? sceneObject.Add<T>() : null);
        return component != null;
    }

    public static List<T> FindComponentsOfType<T>() where T : class => GetScene().FindAll<T>(inactive: true);

    public static List<Component> FindComponentsOfType(Type type) => FindComponentsOfType<Component>().FindAll(type.IsInstanceOfType);

    public static List<Transform> GetAllSceneTransforms()
    {
        var found = new List<Transform>();
        foreach (var root in GetScene().Roots) Collect(root.Transform, inactive: true, found);
        return found;
    }

    public static SceneObject? FindByInstanceID(int instanceIDToFind) =>
        GetAllSceneTransforms().Find(place => place.Object.InstanceID == instanceIDToFind)?.Object;

    /// <summary>The object and everything below it.</summary>
    public static List<Transform> AllTransforms(this SceneObject root, bool inactive = true)
    {
        var found = new List<Transform>();
        Collect(root.Transform, inactive, found);
        return found;
    }

    static void Collect(Transform place, bool inactive, List<Transform> found)
    {
        if (!inactive && !place.Object.IsActive) return;
        found.Add(place);
        foreach (var child in place.Children) Collect(child, inactive, found);
    }

    static ReadOnlySpan<char> Key(string name, SearchOption options) =>
        (options & SearchOption.IgnoreNamespace) != 0 ? name.AsSpan(name.LastIndexOf(':') + 1) : name;

    internal static string NameOf(IMortal thing) => thing switch
    {
        Transform transform => transform.Name,
        Component component => component.Object.Name,
        SceneObject sceneObject => sceneObject.Name,
        _ => "",
    };
}
