/*
 * Swaps a MeshRenderer for a SkinnedRenderer on the same object, carrying mesh, materials, sorting
 * order and enabled state across.
 */
namespace Tavit;

public static class MeshToSkinnedRenderer
{
    /// <summary>What a renderer is set to, apart from its mesh.</summary>
    public sealed record RendererProperties(Material?[] SharedMaterials, int SortingOrder, bool Enabled)
    {
        /// <summary>
        /// Reads the settings at once, so they outlast the renderer.
        /// </summary>
        public RendererProperties(Renderer renderer) : this(renderer.Materials, renderer.SortingOrder, renderer.Enabled) { }

        public void ApplyToRenderer(Renderer renderer) =>
            (renderer.Materials, renderer.SortingOrder, renderer.Enabled) = (SharedMaterials, SortingOrder, Enabled);
    }

    /// <summary>Replaces a stiff renderer by one that can follow bones.</summary>
    public static SkinnedRenderer ConvertToSkinnedMeshRenderer(MeshRenderer meshRenderer, Transform? rootBone, IEnumerable<Transform>? bones)
    {
        // Everything needed is read before the old renderer is destroyed in the next step.
        var (owner, mesh, properties) = (meshRenderer.Object, meshRenderer.Mesh, new RendererProperties(meshRenderer));
        meshRenderer.DestroyNow();
        // From here on references to the old renderer are dead; callers go on with the returned
        // one. Null bones become an empty array.
        var skinned = owner.Add<SkinnedRenderer>();
        (skinned.Mesh, skinned.Root, skinned.Bones) = (mesh, rootBone, [.. bones ?? []]);
        properties.ApplyToRenderer(skinned);
        return skinned;
    }
}
