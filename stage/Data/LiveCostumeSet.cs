using Tavit.Costumes;

namespace DALU2;

/// <summary>A performer in one outfit, as the templates from which he is put together.</summary>
public sealed class LiveCostumeSet : DataAsset
{
    [Authored] public string CharacterName = "";
    [Authored] public string CostumeName = "";
    [Authored] public string ColorVariantName = "";

    /// <summary>The head with its face, and what drives the whole figure.</summary>
    [Authored] public Template? BaseTemplate;
    /// <summary>The body; head and hair are joined to its skeleton.</summary>
    [Authored] public Template? CostumeTemplate;
    [Authored] public Template? HairTemplate;
    [Authored] public Template? AccessoryTemplate;
    /// <summary>The headset, which not every dance wants.</summary>
    [Authored] public Template? IntercomTemplate;

    /// <summary>Put on in this order.</summary>
    [Authored] public TextureSet? OverrideTextureSet, ColorVariantTextureSet;

    /// <summary>What a failed try has made lies below the parent, too.</summary>
    internal SceneObject? CreateFigure(Transform parent)
    {
        SceneObject? body = CostumeTemplate?.Instantiate(parent), head = BaseTemplate?.Instantiate(parent), hair = HairTemplate?.Instantiate(parent);
        if (Costuming.ApplyCostume(head, body, hair) is not { } figure) return null;
        if (AccessoryTemplate != null) Accessorizing.ApplyAccessory(figure, AccessoryTemplate.Instantiate(parent));
        OverrideTextureSet?.ApplyTo(figure);
        ColorVariantTextureSet?.ApplyTo(figure);
        return figure;
    }
}
