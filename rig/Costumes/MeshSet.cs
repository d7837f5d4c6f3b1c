namespace Tavit;

/// <summary>Other meshes for some renderers of a character, for variants of an outfit.</summary>
public sealed class MeshSet
{
    public sealed class MeshEntry
    {
        /// <summary>A name below "MODEL", or a path below the character's root.</summary>
        [Authored] public string rendererName = "";
        [Authored] public Mesh? mesh;

        public override string ToString() => $"{rendererName} : {mesh?.Name}";
    }

    [Authored] MeshEntry[] meshEntries = [];

    public MeshSet() { }

    public MeshSet(IEnumerable<MeshEntry>? entries) => meshEntries = entries.CopyToArray();

    public IReadOnlyList<MeshEntry> MeshEntries => meshEntries;

    /// <summary>Changes the meshes for good; a <see cref="MeshSetter"/> can take them back.</summary>
    public void ApplyTo(SceneObject? rootObject)
    {
        foreach (var applier in GetMeshAppliers(rootObject)) applier.ApplyMesh();
    }

    /// <summary>One for each entry whose renderer is found; others are reported.</summary>
    public List<MeshApplier> GetMeshAppliers(SceneObject? rootObject)
    {
        var found = new List<MeshApplier>();
        if (rootObject == null) return found;
        foreach (var entry in meshEntries)
            if (FindRenderer(rootObject, entry.rendererName) is { } renderer) found.Add(new(renderer, entry.mesh));
            else Log.Error($"<b>{entry}</b> メッシュ適用失敗: 対象のレンダラーが見つかりません");
        return found;
    }

    static Renderer? FindRenderer(SceneObject root, string name)
    {
        if (root.Transform.Find(name.Contains('/') ? name : "MODEL/" + name)?.Object is { } place && Of(place) is { } there) return there;
        string last = name[(name.LastIndexOf('/') + 1)..];
        var all = root.FindAll<Renderer>(inactive: true).FindAll(r => r.Object.Name == last);
        return all.Find(r => r is SkinnedRenderer) ?? all.FirstOrDefault();
    }

    internal static Renderer? Of(SceneObject place) => place.Get<SkinnedRenderer>() ?? place.Get<Renderer>();

    public override string ToString() => $"MeshSet : {meshEntries.Length} entries";
}

/// <summary>A mesh that a renderer is going to get.</summary>
public sealed record MeshApplier(Renderer Renderer, Mesh? TargetMesh)
{
    /// <summary>Gives back the mesh that the renderer has now.</summary>
    public MeshApplier(Renderer renderer) : this(renderer, renderer.Mesh) { }

    public SceneObject Owner => Renderer.Object;

    /// <returns>None when nothing draws the object.</returns>
    public static MeshApplier? Create(SceneObject? sceneObject) =>
        sceneObject.Alive() is { } owner && MeshSet.Of(owner) is { } renderer ? new(renderer) : null;

    public static MeshApplier? Create(SceneObject? sceneObject, Mesh? mesh) => Create(sceneObject) is { } applier ? applier with { TargetMesh = mesh } : null;

    public void ApplyMesh()
    {
        if (Renderer.IsAlive) Renderer.Mesh = TargetMesh;
    }

    public override string ToString() => $"{Owner} : {Renderer.GetType().Name} : {TargetMesh?.Name}";
}
