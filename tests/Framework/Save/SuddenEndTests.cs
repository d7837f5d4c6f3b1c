using System.Diagnostics;

namespace Tests.Framework.Save;

public sealed class SuddenEndTests : DeviceTest
{
    const int Kills = 200;

    /// <summary>Kills processes in the middle of their savings, again and again, and goes on with what they left.</summary>
    [Fact]
    public void Whenever_the_game_is_killed_the_old_or_the_new_record_stands()
    {
        var random = new Random(3);
        // As many at a time as there are processors, each with a device of its own.
        int[] last = new int[Environment.ProcessorCount];
        for (int round = 0; round < (Kills + last.Length - 1) / last.Length; round++)
        {
            var writers = Enumerable.Range(0, last.Length).Select(Start).ToArray();
            for (int i = 0; i < writers.Length; i++)
            {
                int told = KillSomewhere(writers[i], random.Next(20));
                DataFolder.MoveTo(Device(i));
                Preferences.Reload();
                Tally.Reload();
                var tally = Tally.Instance;
                Assert.True(tally.Number > last[i] && tally.Number >= told, $"Round {round}: {told} was saved, {tally.Number} was read.");
                Assert.Equal(Tally.TextFor(tally.Number), tally.Text);
                last[i] = tally.Number;
            }
        }
    }

    string Device(int number) => Path.Combine(Folder, $"{number}");

    Process Start(int device) => Process.Start(new ProcessStartInfo("dotnet", [typeof(Tally).Assembly.Location])
    {
        RedirectStandardOutput = true,
        // A killed process can't take away the pipes that it keeps for debuggers.
        Environment = { [Tally.Role] = "", ["VEMLO_DATA"] = Device(device), ["DOTNET_EnableDiagnostics"] = "0" },
    })!;

    /// <returns>The last number that the process knew to be saved.</returns>
    static int KillSomewhere(Process writer, int milliseconds)
    {
        using (writer)
        {
            int told = int.Parse(writer.StandardOutput.ReadLine()!);
            Thread.Sleep(milliseconds);
            writer.Kill();
            // The last line can be cut off.
            foreach (string line in writer.StandardOutput.ReadToEnd().Split('\n')[..^1]) told = int.Parse(line);
            writer.WaitForExit();
            return told;
        }
    }
}
