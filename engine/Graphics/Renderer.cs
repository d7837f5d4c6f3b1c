namespace Engine;

/// <summary>Draws a mesh with a material for each of its parts.</summary>
public abstract class Renderer : Component
{
    /// <summary>All that are switched on.</summary>
    internal static readonly List<Renderer> Present = [];

    /// <summary>Where triangles are dear, meshes that have coarse parts are drawn with those.</summary>
    public static bool DrawsCoarsely { get; set; }

    PropertyBlock? values;
    PropertyBlock?[] slotValues = [];
    Material?[] ownMaterials = [];

    [Authored] public Mesh? Mesh { get; set; }

    /// <summary>One for each part of the mesh; an empty slot isn't drawn. They are shared: see <see cref="OwnMaterial"/>.</summary>
    [Authored] public Material?[] Materials { get; set; } = [];

    /// <summary>Among materials of one queue, lower ones are drawn earlier.</summary>
    [Authored] public int SortingOrder { get; set; }

    /// <summary>A box in the world that holds everything drawn.</summary>
    public abstract Bounds Bounds { get; }

    /// <summary>Go before those of the materials. What is set here stays until it is removed.</summary>
    public PropertyBlock Values => values ??= new();

    /// <summary>Go before all others, for one part of the mesh.</summary>
    public PropertyBlock SlotValues(int slot)
    {
        if (slot >= slotValues.Length) Array.Resize(ref slotValues, Math.Max(slot + 1, Materials.Length));
        return slotValues[slot] ??= new();
    }

    /// <summary>The slot's material as a copy that only this renderer uses; made on the first call.</summary>
    /// <exception cref="InvalidOperationException">The slot is empty.</exception>
    public Material OwnMaterial(int slot)
    {
        var material = Materials[slot] ?? throw new InvalidOperationException($"{this} has no material in slot {slot}.");
        if (slot >= ownMaterials.Length) Array.Resize(ref ownMaterials, Materials.Length);
        if (ownMaterials[slot] == material) return material;
        return Materials[slot] = ownMaterials[slot] = new(material, $"{material.Name} (own)");
    }

    /// <summary>Makes ready what one slot draws, in the pose of this moment.</summary>
    internal bool TryGetPart(int slot, out DrawPart part)
    {
        part = default;
        if (Mesh == null || !TryGetIndices(Mesh, slot, out var indices)) return false;
        part = new(Buffer(Mesh), indices, World(Mesh), values, slot < slotValues.Length ? slotValues[slot] : null);
        return true;
    }

    /// <summary>A mesh without parts is one.</summary>
    internal static bool TryGetIndices(Mesh mesh, int slot, out SubMesh indices)
    {
        var parts = DrawsCoarsely && mesh.CoarseSubMeshes.Length > 0 ? mesh.CoarseSubMeshes : mesh.SubMeshes;
        indices = parts.Length == 0 && slot == 0 ? new(0, mesh.Indices.Length) : slot < parts.Length ? parts[slot] : default;
        return indices.Count > 0;
    }

    private protected virtual MeshBuffer Buffer(Mesh mesh) => MeshBuffer.Of(mesh);

    private protected virtual Matrix4x4 World(Mesh mesh) => Transform.World;

    protected internal override void OnEnabled() => Present.Add(this);

    protected internal override void OnDisabled() => Present.Remove(this);
}
