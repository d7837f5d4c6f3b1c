using SearchOption = System.IO.SearchOption;

namespace Tavit;

/// <summary>Folders for tools. A folder that is missing is an empty one; what else goes wrong stands in the log.</summary>
public static class DirectoryUtil
{
    public readonly record struct PathPair(string Source, string Destination)
    {
        public override string ToString() => $"{Source} → {Destination}";
    }

    public static List<string> GetDirectories(string path, string searchPattern, SearchOption searchOption) =>
        List(path, () => Directory.GetDirectories(path, searchPattern, searchOption));

    public static List<string> GetFiles(string path, string searchPattern, SearchOption searchOption) =>
        List(path, () => Directory.GetFiles(path, searchPattern, searchOption));

    /// <summary>What fits each pattern, one after another: a file that fits several stands there as often.</summary>
    public static List<string> GetFiles(string path, IEnumerable<string> patterns, SearchOption searchOption) =>
        [.. patterns.SelectMany(pattern => GetFiles(path, pattern, searchOption))];

    public static List<string> GetFilesRecursively(string path, string searchPattern) => GetFiles(path, searchPattern, SearchOption.AllDirectories);

    static List<string> List(string path, Func<string[]> find)
    {
        try
        {
            return [.. find().Select(found => found.Replace('\\', '/'))];
        }
        catch (DirectoryNotFoundException)
        {
        }
        catch (PathTooLongException e)
        {
            Log.Error($"{path}\nパスが長すぎます\n\n{e.Message}");
        }
        catch (IOException e)
        {
            Log.Error($"{path}\nディレクトリーにアクセスできませんでした\n\n{e.Message}");
        }
        catch (UnauthorizedAccessException e)
        {
            Log.Error($"{path}\nディレクトリーにアクセスする権限がありません\n\n{e.Message}");
        }
        return [];
    }

    public static bool TryToCreateDirectory(string directoryName)
    {
        string path = directoryName.ToNormalizedPath();
        try
        {
            Directory.CreateDirectory(path);
            return true;
        }
        catch (Exception e) when (Reason(e) is { } reason)
        {
            Log.Error($"ディレクトリーを作成できません: {path}\n{reason}");
            return false;
        }

        string? Reason(Exception e) => e switch
        {
            IOException => "パスが無効です",
            UnauthorizedAccessException => "アクセス権限がありません",
            ArgumentException when path == "" => "パスが空になっています",
            ArgumentException => "パスに無効の文字が入っています",
            NotSupportedException => "パスは対応されていません",
            _ => null,
        };
    }

    /// <summary>Where each file below a folder would lie below another one.</summary>
    public static List<PathPair> GetCopyPaths(string sourceDirectory, string destinationDirectory, string pattern) =>
        [.. GetFiles(sourceDirectory, pattern, SearchOption.AllDirectories)
            .Select(file => new PathPair(file, destinationDirectory.AppendPath(Path.GetRelativePath(sourceDirectory, file))))];
}
