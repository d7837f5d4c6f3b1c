/*
 * Keeps an ordered list of texture sets and turns it into one RendererTextureSetter per material.
 * Each change to the list goes through RecomposeTextures, which withdraws the old values and
 * composes new setters; the late update then writes their textures into the slots. The meshes of
 * the sets take a parallel way through a MeshSetter. ApplyToMaterials is the other exit: it writes
 * into materials and leaves no setters for the late update.
 */
namespace Tavit;

/// <summary>
/// Wears texture sets on top of each other: for each material and property the last set counts that names a texture. They go into the
/// values of the material slots, once a frame, so that the shared materials stay as they are.
/// </summary>
[Runs(Late = LateOrder.TextureSets)]
public sealed class TextureSetter : Component
{
    /// <summary>
    /// The order is the layering: a later set covers an earlier one.
    /// </summary>
    [Authored] List<TextureSet> textureSets = [];

    readonly MeshSetter meshSetter = new();
    RendererTextureSetter[] textureSetters = [];
    /// <summary>
    /// Keeps OnStarted from composing again after ApplyToMaterials. Any later recomposing clears
    /// it.
    /// </summary>
    bool appliedToMaterials;

    public IReadOnlyList<TextureSet> Sets => textureSets;

    public int SetCount => textureSets.Count;

    protected override void OnStarted()
    {
        if (!appliedToMaterials) RecomposeTextures();
    }

    protected override void OnLateUpdate() => Apply();

    public void AddSet(TextureSet? set)
    {
        if (set == null)
        {
            Log.Warning($"{Object.Name}にnullセット追加を拒否");
            return;
        }
        // Only a repeat at the very end is refused. With A and B worn, A may be added again and
        // then covers B.
        if (textureSets.Count > 0 && textureSets[^1] == set)
        {
            Log.Warning($"{Object.Name}にセット{set.Name}は既に最後についてる");
            return;
        }
        AddSets([set]);
    }

    /// <summary>
    /// Unlike AddSet, this checks neither for null nor for repeats, so the caller must pass real
    /// sets. Meshes are layered in the same order as the textures.
    /// </summary>
    public void AddSets(IReadOnlyCollection<TextureSet> sets)
    {
        textureSets.AddRange(sets);
        RecomposeTextures();
        foreach (var set in sets) meshSetter.AddSet(Object, set.MeshSet);
    }

    /// <summary>Takes it off, however often he wears it.</summary>
    public void RemoveSet(TextureSet set) => RemoveSets([set]);

    public void RemoveSets(IReadOnlyCollection<TextureSet>? sets)
    {
        if (sets is not { Count: > 0 } || textureSets.Count == 0) return;
        // Takes out every occurrence, as MeshSetter.RemoveSet does for the meshes below.
        textureSets.RemoveAll(sets.Contains);
        RecomposeTextures();
        foreach (var set in sets) meshSetter.RemoveSet(set.MeshSet);
    }

    public void ClearSets()
    {
        textureSets.Clear();
        RecomposeTextures();
        meshSetter.ClearSets();
    }

    /// <summary>Works out anew which slot gets which textures. What others wrote into these slots stays.</summary>
    public void RecomposeTextures()
    {
        // Must come before the setters are replaced, as they alone know which slots and properties
        // they wrote; a texture of a removed set would otherwise stay.
        foreach (var setter in textureSetters) setter.Remove();
        var renderers = Object.FindAll<Renderer>(inactive: true);
        // Grouping keeps the order of the sets within each material, which Compose relies on to
        // let the last one win. Materials that give no setter drop out.
        textureSetters = [.. textureSets.SelectMany(set => set.MaterialEntries).GroupBy(entry => entry.materialName)
            .Select(group => Compose(renderers, group.Key, group)).OfType<RendererTextureSetter>()];
        // New textures show only with the next Apply.
        appliedToMaterials = false;
    }

    /// <summary>
    /// Null when no slot has the material or no entry names a texture; both cases are logged.
    /// </summary>
    RendererTextureSetter? Compose(List<Renderer> renderers, string material, IEnumerable<TextureSet.MaterialEntry> entries)
    {
        var slots = RendererWithMaterialIndex.FindByMaterialName(renderers, material);
        var textures = new OrderedDictionary<string, Texture>();
        // A later entry overwrites an earlier one, but an empty one doesn't: if A gives "p"
        // texture 1, B gives 2 and C gives none, 2 remains.
        foreach (var entry in entries.SelectMany(e => e.textureEntries))
            if (entry.texture != null) textures[entry.propertyName] = entry.texture;
        if (slots.Count == 0)
        {
            // Names the first set that lists the material, though several may.
            string set = textureSets.Find(s => s.MaterialEntries.Any(e => e.materialName == material))?.Name ?? "";
            Log.Warning($"TextureSet <b>{set}</b> に登録されたマテリアル <b>{material}</b> はキャラクター <b>{Object.Name}</b> に見つかりませんでした。\n"
                + "テクスチャーセットを作り直してみてください。\n");
        }
        if (textures.Count == 0)
            Log.Warning($"TextureSetter <b>{Object.Name}</b>: Material <b>{material}</b>: テクスチャーが見つかりません");
        return slots.Count == 0 || textures.Count == 0 ? null
            : new(slots, [.. textures.Select(t => new RendererTextureSetter.TextureProperty(t.Key, t.Value))]);
    }

    public void Apply()
    {
        foreach (var setter in textureSetters) setter.Apply();
    }

    /// <summary>Puts the textures into materials of the character's own, for good.</summary>
    public void ApplyToMaterials()
    {
        // Also withdraws the slot values, so they don't lie over the materials written next.
        RecomposeTextures();
        foreach (var setter in textureSetters) setter.ApplyToMaterials();
        // With no setters left, late updates write nothing, and removing a set later doesn't take
        // its textures out of the materials.
        textureSetters = [];
        appliedToMaterials = true;
    }
}

/// <summary>The textures for all slots of one material.</summary>
public sealed class RendererTextureSetter(IReadOnlyList<RendererWithMaterialIndex> rendererEntries, RendererTextureSetter.TextureProperty[] textureProperties)
{
    public readonly record struct TextureProperty(PropertyId Id, Texture Texture)
    {
        /// <summary>
        /// Turns the name into an id once, when composing, so that Apply needn't do it each frame.
        /// </summary>
        public TextureProperty(string propertyName, Texture texture) : this(PropertyId.Of(propertyName), texture) { }
    }

    public IReadOnlyList<RendererWithMaterialIndex> RendererEntries => rendererEntries;

    public void Apply()
    {
        for (int i = 0; i < rendererEntries.Count; i++)
            if (rendererEntries[i].Values is { } values)
                foreach (var (id, texture) in textureProperties) values.Set(id, texture);
    }

    /// <summary>
    /// Goes by property id, whatever texture is there now; other properties of the slot are
    /// untouched.
    /// </summary>
    public void Remove()
    {
        foreach (var slot in rendererEntries)
            foreach (var (id, _) in textureProperties) slot.Values?.Remove(id);
    }

    public void ApplyToMaterials()
    {
        // Skips slots whose renderer is gone or that yield no material.
        foreach (var slot in rendererEntries)
            if (slot.renderer.Alive()?.OwnMaterial(slot.materialIndex) is { } material)
                foreach (var (id, texture) in textureProperties) material.Set(id, texture);
    }
}
