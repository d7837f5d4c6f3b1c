/*
 * Sorts the material slots of renderers into four silhouette lists by how they are drawn, and
 * keeps a separate list of the renderers that mask them. Characters come in through
 * ICharacterRegistry, other things through the initial lists or a SilhouetteRendererSet, and all
 * of them end in AddSilhouetteRenderer or AddMaskRenderer. The static instance is set in OnCreated
 * and looked up in the set's OnStarted, so the registry has to be created first. SortMaskRenderers
 * must run for a camera before the masks are read in depth order.
 */
using System.Diagnostics.CodeAnalysis;

namespace Tavit;

/// <summary>The scene's list of all that may be seen as a silhouette, which every character is, and of the things that show silhouettes.</summary>
public sealed class SceneSilhouetteRenderers : Component, ICharacterRegistry
{
    /// <summary>What "_Culling" means: which side of a surface stays hidden.</summary>
    public enum Culling { None = 0, Back = 1, Front = 2 }

    /// <summary>One material slot, and what its silhouette is drawn with.</summary>
    public readonly record struct SilhouetteRendererItem(Renderer Renderer, int MaterialIndex, Material Material);

    static readonly PropertyId SourceBlend = "_SrcBlend", DestBlend = "_DstBlend", CullingId = "_Culling", AlphaClip = "_EnableAlphaClip";
    static SceneSilhouetteRenderers? instance;

    [Authored] Shader opaqueSilhouetteShader = Shader.Find("Character/Silhouette"),
        transparentSilhouetteShader = Shader.Find("Character/Silhouette");
    [Authored] List<Renderer> initialMaskRenderers = [], initialSilhouetteRenderers = [];

    readonly List<Renderer> maskRenderers = [];
    readonly Comparison<Renderer> fartherFirst;
    Vector3 cameraForward;
    /// <summary>Solid ones by their <see cref="Culling"/>, then those that aren't.</summary>
    readonly List<SilhouetteRendererItem>[] silhouettes = [[], [], [], []];
    /// <summary>
    /// One for each Culling, shared by the opaque slots and made when the first renderer is added.
    /// Enum.GetValues returns 0, 1, 2 in that order, so the culling value is also the index here.
    /// </summary>
    Material[]? opaqueMaterials;

    /// <summary>
    /// Compares b with a, which puts the larger depth first: for a at 2 and b at 5 the result is
    /// positive and b moves ahead. The camera's position would shift both depths equally, so its
    /// direction is enough.
    /// </summary>
    public SceneSilhouetteRenderers() => fartherFirst = (a, b) =>
        Vector3.Dot(cameraForward, b.Bounds.Center).CompareTo(Vector3.Dot(cameraForward, a.Bounds.Center));

    /// <summary>Things behind which figures show as silhouettes.</summary>
    public IReadOnlyList<Renderer> MaskRenderers => maskRenderers;

    /// <summary>
    /// These properties return the lists themselves, so adding or removing a renderer while one is
    /// enumerated makes the enumeration throw.
    /// </summary>
    public IReadOnlyList<SilhouetteRendererItem> OpaqueSilhouetteRenderersDoubleSided => silhouettes[0];
    public IReadOnlyList<SilhouetteRendererItem> OpaqueSilhouetteRenderersBackCulled => silhouettes[1];
    public IReadOnlyList<SilhouetteRendererItem> OpaqueSilhouetteRenderersFrontCulled => silhouettes[2];
    public IReadOnlyList<SilhouetteRendererItem> TransparentSilhouetteRenderers => silhouettes[3];

    internal List<SilhouetteRendererItem>[] Silhouettes => silhouettes;

    public static bool TryGetInstance([NotNullWhen(true)] out SceneSilhouetteRenderers? registry) => (registry = instance.Alive()) != null;

    public int GetTotalSilhouetteRendererCount()
    {
        int count = 0;
        foreach (var list in silhouettes) count += list.Count;
        return count;
    }

    public void AddSilhouetteRenderer(Renderer renderer)
    {
        // A renderer with any slot listed is left as it is; to take in changed materials, remove
        // it first and add it again.
        if (Array.Exists(silhouettes, list => list.Exists(item => item.Renderer == renderer))) return;
        opaqueMaterials ??= [.. Enum.GetValues<Culling>().Select(NewOpaqueMaterial)];
        for (int i = 0; i < renderer.Materials.Length; i++)
        {
            // An empty slot is passed over but still counted, so that i stays the renderer's own
            // slot index.
            if (renderer.Materials[i] is not { } material) continue;
            // Opaque slots can share a material, as only the culling differs; the others get one
            // made from their own material, under the silhouette shader.
            if (IsOpaque(material))
            {
                // Only 1 and 2 have lists of their own; 0 and unknown values, such as 3, count as
                // double-sided.
                int culling = material.GetInt(CullingId) is var value and (1 or 2) ? value : 0;
                silhouettes[culling].Add(new(renderer, i, opaqueMaterials[culling]));
            }
            else silhouettes[^1].Add(new(renderer, i, new(material) { Shader = transparentSilhouetteShader }));
        }
    }

    Material NewOpaqueMaterial(Culling culling)
    {
        var material = new Material(opaqueSilhouetteShader);
        material.Set(CullingId, (int)culling);
        return material;
    }

    /// <summary>It has no holes and replaces what lies behind it.</summary>
    static bool IsOpaque(Material material) => material.GetInt(AlphaClip) == 0
        && (!material.Has(SourceBlend) || material.GetInt(SourceBlend) == (int)Blend.One && material.GetInt(DestBlend) == (int)Blend.Zero);

    public void AddMaskRenderer(Renderer renderer)
    {
        if (!maskRenderers.Contains(renderer)) maskRenderers.Add(renderer);
    }

    /// <summary>
    /// Takes it out of both roles, with all its slots; one that isn't listed changes nothing.
    /// </summary>
    public void RemoveRenderer(Renderer renderer)
    {
        maskRenderers.Remove(renderer);
        foreach (var list in silhouettes) list.RemoveAll(item => item.Renderer == renderer);
    }

    public void ClearMaskRenderers() => maskRenderers.Clear();

    public void ClearSilhouetteRenderers()
    {
        foreach (var list in silhouettes) list.Clear();
    }

    /// <summary>Those farther away come first, so that nearer ones are drawn over them.</summary>
    public void SortMaskRenderers(Camera camera)
    {
        // The comparison reads Bounds, so dead renderers have to go before the sort.
        maskRenderers.RemoveAll(static renderer => !renderer.IsAlive);
        cameraForward = camera.Transform.Forward;
        maskRenderers.Sort(fartherFirst);
    }

    void ICharacterRegistry.RegisterCharacter(SceneObject rootObject, IReadOnlyList<Renderer> renderers, float headRadius)
    {
        foreach (var renderer in renderers) AddSilhouetteRenderer(renderer);
    }

    void ICharacterRegistry.UnregisterCharacter(SceneObject rootObject, IReadOnlyList<Renderer> renderers)
    {
        foreach (var renderer in renderers) RemoveRenderer(renderer);
    }

    protected override void OnCreated()
    {
        instance = this;
        CharaAnimator.Registries.Add(this);
    }

    protected override void OnStarted()
    {
        foreach (var renderer in initialMaskRenderers) AddMaskRenderer(renderer);
        foreach (var renderer in initialSilhouetteRenderers) AddSilhouetteRenderer(renderer);
    }

    protected override void OnDestroyed()
    {
        CharaAnimator.Registries.Remove(this);
        ClearSilhouetteRenderers();
        // Another registry may have taken over in its OnCreated, and the end of the older one must
        // not clear it.
        if (instance == this) instance = null;
    }
}

/// <summary>Things that cover others and things seen behind them, for as long as this lives.</summary>
public sealed class SilhouetteRendererSet : Component
{
    [Authored] List<Renderer> maskRenderers = [], silhouetteRenderers = [];

    protected override void OnStarted()
    {
        if (SceneSilhouetteRenderers.TryGetInstance(out var registry))
        {
            foreach (var renderer in maskRenderers) registry.AddMaskRenderer(renderer);
            foreach (var renderer in silhouetteRenderers) registry.AddSilhouetteRenderer(renderer);
        }
        else if (maskRenderers.Count > 0)
            Log.Warning($"{this} : シーンにシルエット用のカメラが存在しません。\nシルエットが正常に描画されないかもしれません。");
    }

    protected override void OnDestroyed()
    {
        // The registry may have gone first, and then there is nothing to take back.
        if (!SceneSilhouetteRenderers.TryGetInstance(out var registry)) return;
        foreach (var renderer in maskRenderers) registry.RemoveRenderer(renderer);
        foreach (var renderer in silhouetteRenderers) registry.RemoveRenderer(renderer);
    }
}
