namespace Tavit.Costumes;

/// <summary>Where the parts of every costume lie. The content's builder writes it; letter case doesn't count in any name.</summary>
public sealed class CostumeLocationDatabase : DataAsset
{
    public const StringComparison Comparison = StringComparison.OrdinalIgnoreCase;
    const string ResourcesPath = "CostumeDatabase";

    [Authored] public CostumeLocationEntry[]? costumeEntries;

    public static CostumeLocationDatabase? LoadDefaultDatabase() => GameAssets.Load<CostumeLocationDatabase>(ResourcesPath);

    public List<string> GetAllCharacterNames() => SortedNames(_ => true, entry => entry.characterName);

    public List<string> GetCostumeNames(string? characterName) =>
        SortedNames(entry => entry.characterName.Equals(characterName, Comparison), entry => entry.costumeName);

    List<string> SortedNames(Func<CostumeLocationEntry, bool> counts, Func<CostumeLocationEntry, string> name) =>
        [.. (costumeEntries ?? []).Where(counts).Select(name).Distinct(StringComparer.OrdinalIgnoreCase).Order()];

    public CostumeLocationEntry? FindEntry(string? characterName, string? costumeName) => FindEntry(costumeEntries, characterName, costumeName);

    public static CostumeLocationEntry? FindEntry(IEnumerable<CostumeLocationEntry>? entries, string? characterName, string? costumeName) =>
        entries?.FirstOrDefault(entry => entry.characterName.Equals(characterName, Comparison) && entry.costumeName.Equals(costumeName, Comparison));
}

public sealed class CostumeLocationEntry
{
    [Authored] public string characterName = "", costumeName = "";
    [Authored] public CostumePartLocation? costumeLocation, hairstyleLocation, accessoryLocation;
    /// <summary>He wears the costume in colours of its own.</summary>
    [Authored] public bool hasOverrideTextures;
    [Authored] public bool hasAccessory;

    CostumeLocationEntry() { }

    public CostumeLocationEntry(string characterName, string costumeName, CostumePartLocation? costumeLocation, CostumePartLocation? hairstyleLocation,
        CostumePartLocation? accessoryLocation, bool hasOverrideTextures, bool hasAccessory)
    {
        (this.characterName, this.costumeName, this.costumeLocation) = (characterName, costumeName, costumeLocation);
        (this.hairstyleLocation, this.accessoryLocation) = (hairstyleLocation, accessoryLocation);
        (this.hasOverrideTextures, this.hasAccessory) = (hasOverrideTextures, hasAccessory);
    }
}

public sealed class CostumePartLocation
{
    [Authored] public string characterName = "";
    /// <summary>The folder of its kind: "Costume", "Hair" …</summary>
    [Authored] public string partType = "";
    [Authored] public string partName = "";

    CostumePartLocation() { }

    public CostumePartLocation(string characterName, string partType, string partName) =>
        (this.characterName, this.partType, this.partName) = (characterName, partType, partName);

    public string ToModelDirectory() => $"{ProjectPaths.CharaModelDirectory}/{this}";

    public string ToViewerResourcePath() => $"Template/Chara/{this}/{partName}";

    public string ToViewerAssetPath() => GamePathUtil.ResourceDirectory.AppendPath(ToViewerResourcePath() + GamePathUtil.TemplateExtension);

    public override string ToString() => $"{characterName}/{partType}/{partName}";
}
