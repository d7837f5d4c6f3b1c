namespace Tavit.Props;

/// <summary>Where the templates of what a character carries with a costume lie. What isn't listed lies where its names say.</summary>
public sealed class CharacterPropLocationDatabase : DataAsset
{
    const string ResourcesPath = "CharacterPropDatabase";

    [Authored] public CharacterPropLocationEntry[]? propEntries;

    public static CharacterPropLocationDatabase CreateInstance(IEnumerable<CharacterPropLocationEntry>? entries) => new() { propEntries = [.. entries ?? []] };

    public static CharacterPropLocationDatabase? LoadDefaultDatabase() => GameAssets.Load<CharacterPropLocationDatabase>(ResourcesPath);

    public CharacterPropLocationEntry? FindEntry(string? characterName, string? costumeName, string? propName) =>
        propEntries?.FirstOrDefault(entry => entry.MatchesCharacterProp(characterName, costumeName, propName));

    public string FindTemplateResourcePath(string characterName, string costumeName, string propName) =>
        FindEntry(characterName, costumeName, propName)?.GetResourcePath() ?? GetDefaultTemplateResourcePath(characterName, costumeName, propName);

    /// <summary>What goes with another costume than the usual one bears that costume's name.</summary>
    public static string GetDefaultTemplateChildPath(string characterName, string costumeName, string propPrefix)
    {
        string costume = costumeName.Equals("default", StringComparison.OrdinalIgnoreCase) ? "" : costumeName;
        return $"{characterName}/{costumeName}/{costume}{propPrefix}{characterName}{GamePathUtil.TemplateExtension}";
    }

    public static string GetDefaultTemplateResourcePath(string characterName, string costumeName, string propPrefix) =>
        CharacterPropLocationEntry.ToResourcePath(GetDefaultTemplateChildPath(characterName, costumeName, propPrefix));
}

public sealed class CharacterPropLocationEntry
{
    public const string ResourceParentDirectory = "Template/Prop/Chara";
    const string Everybody = "*";

    [Authored] string characterName = "", costumeName = "", propName = "", sourceTemplatePath = "";

    CharacterPropLocationEntry() { }

    public CharacterPropLocationEntry(string? characterName, string? costumeName, string? propName, string? sourceTemplatePath)
    {
        (this.characterName, this.costumeName) = (Trim(characterName), Trim(costumeName));
        (this.propName, this.sourceTemplatePath) = (Trim(propName), Trim(sourceTemplatePath));

        static string Trim(string? text) => text?.Trim() ?? "";
    }

    /// <summary>"*" means every character.</summary>
    public string CharacterName => characterName;

    public string CostumeName => costumeName;

    public string PropName => propName;

    /// <summary>Below the folder of all such props, with its ending.</summary>
    public string SourceTemplatePath => sourceTemplatePath;

    public bool MatchesAllCharacters() => characterName == Everybody;

    public bool MatchesCharacterProp(string? characterToCheck, string? costumeToCheck, string? propToCheck)
    {
        return (MatchesAllCharacters() || Is(characterName, characterToCheck)) && Is(costumeName, costumeToCheck) && Is(propName, propToCheck);

        static bool Is(string own, string? other) => own.Equals(other?.Trim(), StringComparison.OrdinalIgnoreCase);
    }

    public string GetResourcePath() => ToResourcePath(sourceTemplatePath);

    internal static string ToResourcePath(string templatePath) => ResourceParentDirectory.AppendPath(Path.ChangeExtension(templatePath, null));

    public static string SourceTemplatePathToAssetPath(string sourceTemplatePath) =>
        PathUtil.CombinePaths(GamePathUtil.ResourceDirectory, ResourceParentDirectory, sourceTemplatePath);

    public string GetAssetPath() => SourceTemplatePathToAssetPath(sourceTemplatePath);

    public override string ToString() => $"{characterName},{costumeName},{propName},{sourceTemplatePath}";
}
