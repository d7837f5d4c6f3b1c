using Engine;
using Tavit;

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
}
