using System.Diagnostics;

namespace Tests.App;

/// <summary>The real program in a process of its own, handled from outside as a player would: by window, pointer and keys.</summary>
public sealed class RealGame : IDisposable
{
    readonly Process process;
    readonly StringWriter errors = new();

    /// <param name="dataFolder">What an earlier run has left; a new player's when omitted.</param>
    public RealGame(string? dataFolder = null, params IEnumerable<(string Name, string Value)> environment)
    {
        DataFolder = dataFolder ?? Directory.CreateTempSubdirectory("vemlo").FullName;
        var start = new ProcessStartInfo("dotnet", [typeof(Vemlo.Program).Assembly.Location])
        {
            RedirectStandardError = true,
            // Without a sound card its driver complains in the error stream, which is no fault of the game.
            Environment = { ["VEMLO_DATA"] = DataFolder, ["XDG_RUNTIME_DIR"] = DataFolder, ["SDL_AUDIO_DRIVER"] = "dummy" },
        };
        foreach (var (name, value) in environment) start.Environment[name] = value;
        process = Process.Start(start)!;
        process.ErrorDataReceived += (_, e) => { lock (errors) errors.WriteLine(e.Data); };
        process.BeginErrorReadLine();
    }

    /// <summary>Where this game keeps its preferences and downloads.</summary>
    public string DataFolder { get; }

    public string Errors
    {
        get { lock (errors) return errors.ToString().Trim(); }
    }

    public bool HasEnded => process.HasExited;

    /// <summary>Waits until the window stands and gives its number; null when the game ended or showed none in time.</summary>
    public string? WaitForWindow(int seconds = 180)
    {
        for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < seconds && !process.HasExited; Thread.Sleep(100))
            if (XDo("search", "--onlyvisible", "--pid", $"{process.Id}") is { Length: > 0 } found) return found.Split('\n')[0];
        return null;
    }

    /// <summary>Asks the program to end, as the desktop does when the session closes, and gives its exit code.</summary>
    public int Close()
    {
        using (var kill = Process.Start("kill", $"{process.Id}")) kill.WaitForExit();
        if (!process.WaitForExit(60_000)) throw new TimeoutException("The game didn't end when it was asked to.");
        // Only this also waits for its last words.
        process.WaitForExit();
        return process.ExitCode;
    }

    /// <summary>Touches a place of the window for a moment and waits half a second.</summary>
    public void Tap(int x, int y)
    {
        if (WaitForWindow() is not { } window) return;
        XDo("mousemove", "--window", window, $"{x}", $"{y}", "sleep", ".05", "mousedown", "1", "sleep", ".1", "mouseup", "1", "sleep", ".5");
    }

    /// <summary>Ends it at once, without a word.</summary>
    public void Kill()
    {
        process.Kill(entireProcessTree: true);
        process.WaitForExit();
    }

    public static string XDo(params IEnumerable<string> arguments)
    {
        using var tool = Process.Start(new ProcessStartInfo("xdotool", arguments) { RedirectStandardOutput = true, RedirectStandardError = true })!;
        string output = tool.StandardOutput.ReadToEnd();
        tool.WaitForExit();
        return output.Trim();
    }

    public void Dispose()
    {
        if (!process.HasExited) Kill();
        process.Dispose();
        if (Directory.Exists(DataFolder)) Directory.Delete(DataFolder, recursive: true);
    }
}
