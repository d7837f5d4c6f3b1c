namespace Tavit;

/// <summary>Where a project keeps what its tools work on.</summary>
public static class ProjectPaths
{
    public const string GameDirectory = "Assets/HM/Game", CharaModelDirectory = GameDirectory + "/Model/Chara";

    public static readonly IReadOnlyList<string> TextureFileExtensions = [".tga", ".psd", ".png", ".bmp", ".dxt", ".jpg", ".gif"];

    /// <summary>For searches: "*.tga" and so on.</summary>
    public static IEnumerable<string> GetTextureFilePatterns() => TextureFileExtensions.Select(extension => "*" + extension);

    public static string GetGameSystemPath(string childPath) => GameDirectory.ToSystemPath().AppendPath(childPath);

    public static string GetCharaModelPath(string childPath) => CharaModelDirectory.AppendPath(childPath);

    public static string GetCharaModelSystemDirectory() => CharaModelDirectory.ToSystemPath();
}
