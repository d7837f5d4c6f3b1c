namespace Tavit;

/// <summary>Skin, face and eyes of its figure take only a part of the key light's colour, so that it looks healthy in coloured light.</summary>
[Runs(Late = LateOrder.GlobalShaderValues)]
public sealed class SkinKeyLightInfluence : Component
{
    static readonly PropertyId KeyLightInfluence = "_KeyLightInfluence";

    [Authored] public float keyLightInfluence = 1;

    List<RendererWithMaterialIndex> skinRendererInfos = [];

    /// <summary>Looks again for skin, switched off things included.</summary>
    public void FindSkinRenderers() =>
        skinRendererInfos = RendererWithMaterialIndex.FindWhere(Object.FindAll<Renderer>(inactive: true), IsSkin);

    static bool IsSkin(Material material) => Has(material.Name, "skin") || Has(material.Shader.Name, "face") || Has(material.Shader.Name, "eye");

    static bool Has(string name, string word) => name.Contains(word, StringComparison.OrdinalIgnoreCase);

    protected override void OnStarted() => FindSkinRenderers();

    protected override void OnLateUpdate()
    {
        foreach (var slot in skinRendererInfos) slot.Values?.Set(KeyLightInfluence, keyLightInfluence);
    }
}
