namespace Engine;

/// <summary>Where this player's things are kept. The environment variable VEMLO_DATA moves everything elsewhere.</summary>
public static class DataFolder
{
    static string root = Environment.GetEnvironmentVariable("VEMLO_DATA") is { Length: > 0 } own ? Path.GetFullPath(own)
        : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "vemlo");

    /// <summary>Kept until the player deletes it; others who use the machine can't look into it.</summary>
    public static string Persistent => (OperatingSystem.IsWindows() ? Directory.CreateDirectory(root)
        : Directory.CreateDirectory(root, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute)).FullName;

    /// <summary>May be emptied at any time between two runs.</summary>
    public static string Temporary => Directory.CreateDirectory(Path.Combine(root, "cache")).FullName;

    /// <summary>For tests and tools: everything that is asked for from now on lies there.</summary>
    public static void MoveTo(string folder) => root = Path.GetFullPath(folder);
}
