namespace Tavit.PathUtilExtensions;

/// <summary>
/// A tool knows a file by three names: where it lies in the file system, where it lies in the project ("Assets/…"), and what the game calls
/// it: the part behind a folder "Resources", without the ending. Between folders stands "/", and letter case doesn't count.
/// </summary>
public static class PathUtil
{
    public const string AssetsDirectory = "Assets";
    public const StringComparison PathComparison = StringComparison.OrdinalIgnoreCase;
    const string ResourceFolder = "resources/";

    /// <summary>The folder in which "Assets" lies.</summary>
    public static string ProjectFolder { get; set; } = AppContext.BaseDirectory;

    public static string ToNormalizedPath(this string path)
    {
        path = path.Trim();
        return (Path.IsPathRooted(path) ? Path.GetFullPath(path) : path).Replace('\\', '/');
    }

    public static string AppendPath(this string parent, string child) => CombinePaths(parent, child);

    public static string CombinePaths(params string[] parts) => Path.Combine([.. parts.Select(part => part.Replace('\\', '/'))]).ToNormalizedPath();

    public static string ToSystemPath(this string assetPath) =>
        CombinePaths(ProjectFolder, assetPath.IsAssetPath() ? "" : AssetsDirectory, assetPath);

    public static string ToAssetPath(this string systemPath) => GetRelativePath(ProjectFolder, systemPath);

    public static string GetRelativePath(string parentPath, string fullPath) =>
        Path.GetRelativePath(parentPath.Trim().ToSystemPath(), fullPath.Trim().ToSystemPath()).Replace('\\', '/');

    public static bool IsAssetPath(this string? path) => path != null && path.StartsWith(AssetsDirectory, PathComparison);

    public static bool ContainsResourcePath(this string path) =>
        path.Split('/', '\\').Contains(ResourceFolder.TrimEnd('/'), StringComparer.OrdinalIgnoreCase);

    /// <summary>"" when there is no folder "Resources".</summary>
    public static string ToResourcePath(this string path)
    {
        path = "/" + path.Replace('\\', '/').Trim();
        int folder = path.IndexOf("/" + ResourceFolder, PathComparison);
        return folder < 0 ? "" : Path.ChangeExtension(path[(folder + 1 + ResourceFolder.Length)..], null);
    }

    public static string ReplacePathPart(this string path, string oldPart, string newPart)
    {
        int first = path.IndexOfAny(['/', '\\']);
        return string.Join(first < 0 ? '/' : path[first], path.Split('/', '\\').Select(part => part.Equals(oldPart, PathComparison) ? newPart : part));
    }
}
