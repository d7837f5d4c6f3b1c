namespace Tavit;

/// <summary>One material slot of a renderer.</summary>
public sealed class RendererWithMaterialIndex
{
    [Authored] public Renderer? renderer;
    [Authored] public int materialIndex;

    public RendererWithMaterialIndex() { }

    public RendererWithMaterialIndex(Renderer? renderer, int materialIndex) => (this.renderer, this.materialIndex) = (renderer, materialIndex);

    /// <summary>The values of this slot alone, while its renderer lives.</summary>
    public PropertyBlock? Values => renderer.Alive()?.SlotValues(materialIndex);

    public static List<RendererWithMaterialIndex> BuildFromAllMaterials(Renderer? renderer) =>
        renderer == null ? [] : [.. renderer.Materials.Select((_, i) => new RendererWithMaterialIndex(renderer, i))];

    /// <summary>Slots whose material has the name. What a renderer's own copy of a material adds to its name, " (own)", doesn't count.</summary>
    public static List<RendererWithMaterialIndex> FindByMaterialName(IEnumerable<Renderer> sourceRenderers, string nameToFind,
        StringComparison stringComparison = StringComparison.OrdinalIgnoreCase) =>
        FindWhere(sourceRenderers, material => OriginalName(material).Equals(nameToFind, stringComparison));

    public static List<RendererWithMaterialIndex> FindWhere(IEnumerable<Renderer> sourceRenderers, Func<Material, bool> condition)
    {
        var found = new List<RendererWithMaterialIndex>();
        foreach (var renderer in sourceRenderers)
            for (int i = 0; i < renderer.Materials.Length; i++)
                if (renderer.Materials[i] is { } material && condition(material)) found.Add(new(renderer, i));
        return found;
    }

    /// <summary>A material's name without what a copy adds to it.</summary>
    public static string OriginalName(Material material)
    {
        int end = material.Name.LastIndexOf(" (", StringComparison.Ordinal);
        return end < 0 ? material.Name : material.Name[..end];
    }

    public override string ToString() => $"{renderer?.Object.Name ?? "<null>"} {materialIndex}";
}
