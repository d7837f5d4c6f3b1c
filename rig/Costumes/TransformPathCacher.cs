namespace Tavit.Costumes;

/// <summary>Paths of all nodes below a root, as they are at the moment. The root's own is empty.</summary>
public static class TransformPathCacher
{
    /// <summary>Parents before children.</summary>
    public static Dictionary<Transform, string> BuildTransformToPathMap(Transform root)
    {
        var paths = new Dictionary<Transform, string>();
        foreach (var node in root.Object.AllTransforms())
            paths[node] = node == root ? "" : node.Parent == root ? node.Name : $"{paths[node.Parent!]}/{node.Name}";
        return paths;
    }

    /// <summary>Of equal paths, the last counts.</summary>
    public static Dictionary<string, Transform> BuildPathToTransformMap(Transform root, StringComparer comparer)
    {
        var nodes = new Dictionary<string, Transform>(comparer);
        foreach (var (node, path) in BuildTransformToPathMap(root)) nodes[path] = node;
        return nodes;
    }
}
