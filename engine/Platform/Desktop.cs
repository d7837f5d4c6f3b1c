using System.ComponentModel;
using System.Diagnostics;

namespace Engine;

/// <summary>What the player's desktop does for the game. Where it can't, nothing happens and the answer is false.</summary>
public static class Desktop
{
    static readonly string[] Schemes = ["https", "http", "mailto"];

    /// <summary>Replaced in tests, which open nothing.</summary>
    public static Func<string, string[], bool> Run { get; set; } = Start;

    /// <summary>Opens a web page or a letter. Other kinds of addresses are refused.</summary>
    public static bool Open(string address)
    {
        if (Uri.TryCreate(address, UriKind.Absolute, out var uri) && Schemes.Contains(uri.Scheme)) return OpenAny(uri.AbsoluteUri);
        Log.Warning($"\"{address}\" is no address that the game opens.");
        return false;
    }

    /// <summary>Shows a folder in the desktop's own window.</summary>
    public static bool ShowFolder(string folder) => Directory.Exists(folder) && OpenAny(folder);

    /// <summary>A short note beside the desktop's clock.</summary>
    public static bool Notify(string title, string text) => OperatingSystem.IsLinux() && Run("notify-send", ["--app-name=Vemlo", "--", title, text]);

    static bool OpenAny(string what) => OperatingSystem.IsWindows() ? Run("explorer", [what])
        : OperatingSystem.IsMacOS() ? Run("open", [what]) : Run("xdg-open", [what]);

    /// <summary>Arguments go to the program as they are, never through a shell.</summary>
    static bool Start(string program, string[] arguments)
    {
        try
        {
            using var process = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true });
            return process != null;
        }
        catch (Win32Exception)
        {
            return false;
        }
    }
}
