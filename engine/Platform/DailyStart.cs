using System.Globalization;
using System.Reflection;
using System.Security;

namespace Engine;

/// <summary>An entry for the desktop's own scheduler, which starts a program every day, whether the game runs or not.</summary>
/// <param name="Name">Without spaces. A later entry of the same name takes this one's place.</param>
/// <param name="Command">A program and its arguments.</param>
public sealed record DailyStart(string Name, TimeOnly Time, string[] Command)
{
    string Clock => Time.ToString("HH:mm", CultureInfo.InvariantCulture);

    /// <summary>The present program, with other arguments.</summary>
    public static string[] ThisProgram(params string[] arguments)
    {
        string program = Environment.ProcessPath!;
        if (Path.GetFileNameWithoutExtension(program) != "dotnet") return [program, .. arguments];
        string game = Assembly.GetEntryAssembly()!.Location, own = Path.ChangeExtension(game, ".exe");
        // On Windows a black window comes with "dotnet", but none with the game's own program.
        return OperatingSystem.IsWindows() && File.Exists(own) ? [own, .. arguments] : [program, game, .. arguments];
    }

    /// <summary>Takes a moment: the scheduler is waited for.</summary>
    /// <returns>False when there is none that takes the entry.</returns>
    public bool Enter() => OperatingSystem.IsWindows() ? EnterTask() : OperatingSystem.IsMacOS() ? EnterAgent() : EnterTimer();

    /// <summary>The program that the entry starts may call this itself.</summary>
    public static void Remove(string name)
    {
        if (OperatingSystem.IsWindows()) Desktop.Ask("schtasks", ["/Delete", "/F", "/TN", name]);
        else if (OperatingSystem.IsMacOS())
        {
            File.Delete(AgentOf(name));
            Desktop.Ask("launchctl", ["remove", name]);
        }
        else
        {
            Desktop.Ask("systemctl", ["--user", "disable", "--now", $"{name}.timer"]);
            foreach (string unit in (string[])[UnitOf($"{name}.timer"), UnitOf($"{name}.service")])
                if (File.Exists(unit)) File.Delete(unit);
        }
    }

    bool EnterTask()
    {
        string command = string.Join(' ', Command.Select(word => $"\"{word}\""));
        if (!Desktop.Ask("schtasks", ["/Create", "/F", "/SC", "DAILY", "/TN", Name, "/ST", Clock, "/TR", command])) return false;
        // Such an entry rests while a laptop runs on its battery, and "schtasks" can't change that.
        const string Settings = "New-ScheduledTaskSettingsSet -AllowStartIfOnBatteries -DontStopIfGoingOnBatteries";
        Desktop.Ask("powershell", ["-NoProfile", "-Command", $"Set-ScheduledTask -TaskName {Name} -Settings ({Settings})"]);
        return true;
    }

    static string AgentOf(string name) =>
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), "Library", "LaunchAgents", $"{name}.plist");

    bool EnterAgent()
    {
        string words = string.Concat(Command.Select(word => $"<string>{SecurityElement.Escape(word)}</string>"));
        Write(AgentOf(Name),
            $"""
            <?xml version="1.0" encoding="UTF-8"?>
            <plist version="1.0"><dict>
              <key>Label</key><string>{Name}</string>
              <key>ProgramArguments</key><array>{words}</array>
              <key>StartCalendarInterval</key>
              <dict><key>Hour</key><integer>{Time.Hour}</integer><key>Minute</key><integer>{Time.Minute}</integer></dict>
            </dict></plist>
            """);
        Desktop.Ask("launchctl", ["remove", Name]);
        return Desktop.Ask("launchctl", ["load", AgentOf(Name)]);
    }

    static string UnitOf(string file) => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, Environment.SpecialFolderOption.DoNotVerify), "systemd", "user", file);

    bool EnterTimer()
    {
        // Not every desktop has it, and nothing is left where it is missing.
        if (!Desktop.Ask("systemctl", ["--user", "show", "--property=Version"])) return false;
        Write(UnitOf($"{Name}.service"), $"[Service]\nType=oneshot\nExecStart={string.Join(' ', Command.Select(ForUnit))}\n");
        Write(UnitOf($"{Name}.timer"), $"[Timer]\nOnCalendar=*-*-* {Clock}:00\nAccuracySec=1s\n\n[Install]\nWantedBy=timers.target\n");
        return Desktop.Ask("systemctl", ["--user", "daemon-reload"])
            && Desktop.Ask("systemctl", ["--user", "enable", $"{Name}.timer"])
            // A timer that runs already would keep its old time.
            && Desktop.Ask("systemctl", ["--user", "restart", $"{Name}.timer"]);
    }

    /// <summary>One word, whatever is in it.</summary>
    static string ForUnit(string word) =>
        $"\"{word.Replace("\\", "\\\\").Replace("\"", "\\\"").Replace("%", "%%").Replace("$", "$$")}\"";

    static void Write(string path, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }
}
