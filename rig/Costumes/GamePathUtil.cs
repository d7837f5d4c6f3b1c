/*
 * Turns character, part type and part name into project paths and back again. Going forward, the
 * methods only compose text, with CostumePartLocation and ProjectPaths supplying the model
 * folders. Going back, a path is split and read from the "Chara" folder onwards. Resource paths
 * are relative and have no extension; asset paths put ResourceDirectory before them and, for
 * files, the extension after. The listing methods ask DirectoryUtil for what exists and look only
 * at direct children.
 */
using Tavit.Costumes;
using SearchOption = System.IO.SearchOption;

namespace Tavit;

/// <summary>
/// Where everything of a character lies: his models in the project, and his templates and texture sets among the resources. Lists are those of
/// the folders that are really there.
/// </summary>
public static class GamePathUtil
{
    public const string ResourceDirectory = ProjectPaths.GameDirectory + "/Resources", TemplateExtension = ".template", DataAssetExtension = ".asset";
    const string ModelExtension = ".model", CharaFolder = "Chara";

    /// <summary>
    /// Null when the path has no "Chara" folder or ends with it.
    /// </summary>
    public static string? GetCharacterNameFromPath(string path) => AfterCharaFolder(path).FirstOrDefault();

    /// <summary>
    /// Needs three parts after "Chara" and ignores the rest: "x/Chara/A/Costume/B/B.model" gives A,
    /// Costume and B, while "x/Chara/A/Base" gives null.
    /// </summary>
    public static CostumePartLocation? GetCostumeLocationFromPath(string path) =>
        AfterCharaFolder(path) is [var character, var partType, var partName, ..] ? new(character, partType, partName) : null;

    /// <summary>
    /// Only '/' separates parts here, so a path with backslashes has to be converted first. The
    /// first "Chara" in any case counts; a later one is an ordinary part.
    /// </summary>
    static string[] AfterCharaFolder(string path) =>
        [.. path.Split('/').SkipWhile(part => !part.Equals(CharaFolder, StringComparison.OrdinalIgnoreCase)).Skip(1)];

    public static string GetBaseModelPath(string character) => ProjectPaths.GetCharaModelPath($"{character}/Base/{character}{ModelExtension}");

    public static string GetBaseTemplateResourcePath(string characterName) => $"Template/Chara/{characterName}/Base/{characterName}";

    /// <summary>
    /// The resource path with root and extension added, so both forms always name the same
    /// template.
    /// </summary>
    public static string GetBaseTemplateAssetPath(string characterName) =>
        ResourceDirectory.AppendPath(GetBaseTemplateResourcePath(characterName) + TemplateExtension);

    public static List<string> GetCharacterDirectories() =>
        DirectoryUtil.GetDirectories(ProjectPaths.GetCharaModelSystemDirectory(), "*", SearchOption.TopDirectoryOnly);

    public static List<string> GetCharacterNames() => Names(GetCharacterDirectories());

    /// <param name="characterString">His name, or the path of his folder.</param>
    public static List<string> GetCostumeDirectories(string characterString)
    {
        // One slash of either kind makes the argument a path; a bare name is looked up in the
        // system's model folder.
        string folder = characterString.AsSpan().ContainsAny('/', '\\') ? characterString
            : ProjectPaths.GetCharaModelSystemDirectory().AppendPath(characterString);
        return DirectoryUtil.GetDirectories(folder + "/Costume", "*", SearchOption.TopDirectoryOnly);
    }

    public static List<string> GetCostumeNames(string characterString) => Names(GetCostumeDirectories(characterString));

    public static string GetModelDirectory(string characterName, string partType, string partName) =>
        new CostumePartLocation(characterName, partType, partName).ToModelDirectory();

    public static string GetModelAssetPath(string characterName, string partType, string partName) =>
        $"{GetModelDirectory(characterName, partType, partName)}/{partName}{ModelExtension}";

    public static string GetMaterialDirectory(string characterName, string partType, string partName) =>
        GetMaterialDirectory(GetModelDirectory(characterName, partType, partName));

    public static string GetMaterialDirectory(string modelDirectory) => modelDirectory.AppendPath("Materials");

    public static string GetTextureDirectory(string characterName, string partType, string partName) =>
        GetTextureDirectory(GetModelDirectory(characterName, partType, partName));

    public static string GetTextureDirectory(string modelDirectory) => modelDirectory.AppendPath("Texture");

    public static string GetTextureSetResourcePath(string characterName, string costumeName, string textureSetName) =>
        $"TextureSets/Chara/{characterName}/Costume/{costumeName}/{textureSetName}";

    /// <summary>
    /// Has to stay in step with GetTextureSetResourcePath, which spells out the same folders
    /// without the root.
    /// </summary>
    public static string GetTextureSetDirectory(string character, string costume) =>
        ResourceDirectory.AppendPath($"TextureSets/Chara/{character}/Costume/{costume}");

    /// <summary>
    /// The search needs a system path, so the folder is converted for it and each hit is converted
    /// back. Only assets whose names begin with "Another" count as colour variants.
    /// </summary>
    public static List<string> GetColorVariantPaths(string character, string costume) =>
        [.. DirectoryUtil.GetFiles(GetTextureSetDirectory(character, costume).ToSystemPath(), "Another*" + DataAssetExtension, SearchOption.TopDirectoryOnly)
            .Select(path => path.ToAssetPath())];

    public static List<string> GetColorVariantNames(string character, string costume) =>
        [.. GetColorVariantPaths(character, costume).Select(path => Path.GetFileNameWithoutExtension(path))];

    /// <summary>
    /// Keeps the last part of each folder path.
    /// </summary>
    static List<string> Names(List<string> folders) => [.. folders.Select(folder => Path.GetFileName(folder))];
}
