namespace Tavit;

/// <summary>Applies mesh sets on top of each other and can take each of them away again.</summary>
public sealed class MeshSetter
{
    sealed record CachedMeshSet(MeshSet SourceSet, List<MeshApplier> MeshAppliers);

    readonly List<CachedMeshSet> meshSets = [];
    /// <summary>What each object showed before the first set.</summary>
    readonly Dictionary<SceneObject, MeshApplier> originalMeshAppliers = [];

    public void AddSet(SceneObject? rootObject, MeshSet? newSet)
    {
        if (newSet == null || rootObject == null) return;
        var added = new CachedMeshSet(newSet, newSet.GetMeshAppliers(rootObject));
        foreach (var applier in added.MeshAppliers) originalMeshAppliers.TryAdd(applier.Owner, new(applier.Renderer));
        meshSets.Add(added);
        ApplyMeshes();
    }

    /// <summary>Takes it away as often as it was added.</summary>
    public void RemoveSet(MeshSet? setToRemove)
    {
        if (setToRemove != null && meshSets.RemoveAll(cached => cached.SourceSet == setToRemove) > 0) ApplyMeshes();
    }

    public void ClearSets()
    {
        if (meshSets.Count == 0) return;
        meshSets.Clear();
        ApplyMeshes();
        originalMeshAppliers.Clear();
    }

    public void ApplyMeshes()
    {
        foreach (var original in originalMeshAppliers.Values) original.ApplyMesh();
        foreach (var cached in meshSets)
            foreach (var applier in cached.MeshAppliers) applier.ApplyMesh();
    }
}
