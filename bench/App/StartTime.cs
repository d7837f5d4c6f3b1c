using System.Diagnostics;

namespace Bench.App;

/// <summary>Measures what a player waits for: from the start of the process to the first picture in the window. It needs a screen.</summary>
static class StartTime
{
    const int Starts = 10;

    /// <summary>Each start is a process of its own, with the content of the last build.</summary>
    public static void Measure()
    {
        int[] times = [.. Enumerable.Range(0, Starts).Select(_ =>
        {
            string[] arguments = [typeof(StartTime).Assembly.Location, "start", "once"];
            using var game = Process.Start(new ProcessStartInfo(Environment.ProcessPath!, arguments) { RedirectStandardOutput = true })!;
            return int.Parse(game.StandardOutput.ReadToEnd());
        }).Order()];
        Console.WriteLine($"The first picture is there after {times[Starts / 2]} ms ({times[0]} to {times[^1]}).");
    }

    public static void Once()
    {
        // The frame is still drawn and shown.
        Loop.Steps.Add(new("end", Game.Quit));
        Vemlo.Program.Main();
        using var own = Process.GetCurrentProcess();
        Console.WriteLine((int)(DateTime.Now - own.StartTime).TotalMilliseconds);
    }
}
