using System.ComponentModel;
using System.Diagnostics;

namespace Engine;

/// <summary>What the player's desktop does for the game. Where it can't, nothing happens and the answer is false.</summary>
public static class Desktop
{
    static readonly string[] Schemes = ["https", "http", "mailto"];

    /// <summary>Starts a program and goes on. Replaced in tests, which open nothing.</summary>
    public static Func<string, string[], bool> Run { get; set; } = (program, arguments) => Start(program, arguments, waits: false);

    /// <summary>Waits until the program has done what it was asked for. Replaced in tests, too.</summary>
    public static Func<string, string[], bool> Ask { get; set; } = (program, arguments) => Start(program, arguments, waits: true);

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
    public static bool Notify(string title, string text) =>
        OperatingSystem.IsWindows() ? Run("powershell", ["-NoProfile", "-ExecutionPolicy", "Bypass", "-File", NoteScript, title, text])
        : OperatingSystem.IsMacOS() ? Run("osascript",
            ["-e", "on run words", "-e", "display notification (item 2 of words) with title (item 1 of words)", "-e", "end run", title, text])
        : Run("notify-send", ["--app-name=Vemlo", "--", title, text]);

    /// <summary>Windows has no program of its own that shows a note.</summary>
    static string NoteScript => Path.Combine(AppContext.BaseDirectory, "Platform", "Note.ps1");

    static bool OpenAny(string what) => OperatingSystem.IsWindows() ? Run("explorer", [what])
        : OperatingSystem.IsMacOS() ? Run("open", [what]) : Run("xdg-open", [what]);

    /// <summary>Arguments go to the program as they are, never through a shell.</summary>
    static bool Start(string program, string[] arguments, bool waits)
    {
        try
        {
            // What only starts here goes on without the game, and must still have somewhere to write to.
            using var process = Process.Start(new ProcessStartInfo(program, arguments)
            {
                RedirectStandardOutput = waits, RedirectStandardError = waits,
                // Windows would open a black one for programs that only write.
                CreateNoWindow = true,
            });
            if (process == null || !waits) return process != null;
            process.WaitForExit();
            return process.ExitCode == 0;
        }
        catch (Win32Exception)
        {
            return false;
        }
    }
}
