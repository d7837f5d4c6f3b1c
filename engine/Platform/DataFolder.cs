namespace Engine;

/// <summary>Where this player's things are kept. The environment variable VEMLO_DATA moves everything elsewhere.</summary>
public static class DataFolder
{
    const UnixFileMode OnlyMine = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    static string root = Environment.GetEnvironmentVariable("VEMLO_DATA") is { Length: > 0 } own ? Path.GetFullPath(own)
        : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "vemlo");

    /// <summary>Only its name; nothing is made there.</summary>
    public static string Root => root;

    /// <summary>As short as the player knows it.</summary>
    public static string ShortName => Environment.GetFolderPath(Environment.SpecialFolder.UserProfile) is { Length: > 1 } home
        && root.StartsWith(home + Path.DirectorySeparatorChar, StringComparison.Ordinal) ? "~" + root[home.Length..] : root;

    /// <summary>Kept until the player deletes it; others who use the machine can't look into it.</summary>
    /// <exception cref="IOException">There is no such place and none can be made. The same goes for <see cref="UnauthorizedAccessException"/>.</exception>
    public static string Persistent
    {
        get
        {
            if (!Path.IsPathRooted(root)) throw new DirectoryNotFoundException("This player has no home folder.");
            return (OperatingSystem.IsWindows() ? Directory.CreateDirectory(root) : Directory.CreateDirectory(root, OnlyMine)).FullName;
        }
    }

    /// <summary>May be emptied at any time between two runs.</summary>
    public static string Temporary => Directory.CreateDirectory(Path.Combine(Persistent, "cache")).FullName;

    /// <summary>The room that is left for more; null when the system doesn't tell.</summary>
    public static long? FreeBytes
    {
        get
        {
            try
            {
                return new DriveInfo(Persistent).AvailableFreeSpace;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
            {
                return null;
            }
        }
    }

    /// <summary>For tests and tools: everything that is asked for from now on lies there.</summary>
    public static void MoveTo(string folder) => root = Path.GetFullPath(folder);
}
