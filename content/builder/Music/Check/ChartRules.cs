namespace Content.Music;

/// <summary>
/// Lays every possible exercise on a chart with the game's arithmetic and finds out whether each slot has room: fewer than two
/// repetitions after a demonstration and the training page loses count.
/// </summary>
public sealed record ChartRules(int Slots, int FewestRepetitions, double ShortestDemo, double LongestDemo,
    double ShortestExercise, double LongestExercise)
{
    public static IEnumerable<string> Broken(Song song)
    {
        if (song.IsLoop || song.Stretch != 0) yield break;
        if (song.Form.TrueForAll(s => s.Exercise == Begins.Nothing))
        {
            yield return Say("no section begins an exercise (\"go\")");
            yield break;
        }
        var room = Measure(BeatChart.Of(song));
        if (room.FewestRepetitions < 2) yield return Say($"an exercise has room for only {room.FewestRepetitions} repetitions");
        if (room.ShortestDemo < 5) yield return Say($"a demonstration lasts only {room.ShortestDemo:0.0} s");

        string Say(string problem) => song.Line.Wrong(problem).Message;
    }

    public static ChartRules Measure(BeatChart chart)
    {
        int fewest = int.MaxValue;
        double key = chart.KeySeconds[1] - chart.KeySeconds[0];
        double shortestDemo = double.MaxValue, longestDemo = 0, shortest = double.MaxValue, longest = 0;
        foreach (int keysPerLoop in (int[])[2, 4, 8])
            for (int startKeys = 1; startKeys <= 8; startKeys++)
                foreach (var (demo, work) in Layout(chart, startKeys, keysPerLoop))
                {
                    fewest = Math.Min(fewest, work / keysPerLoop);
                    if (keysPerLoop != 4 || startKeys != 4) continue;                 // the usual clip gives the times
                    (shortestDemo, longestDemo) = (Math.Min(shortestDemo, demo * key), Math.Max(longestDemo, demo * key));
                    (shortest, longest) = (Math.Min(shortest, work * key), Math.Max(longest, work * key));
                }
        return new(chart.DemoEndIndexes.Length, fewest, shortestDemo, longestDemo, shortest, longest);
    }

    /// <summary>Keys of demonstration and of exercise per slot.</summary>
    static IEnumerable<(int Demo, int Work)> Layout(BeatChart chart, int startKeys, int keysPerLoop)
    {
        int[] ends = chart.DemoEndIndexes;
        int longestDemo = (int)MathF.Ceiling(chart.KeySeconds.Length / (float)ends.Length / 3);
        for (int slot = 0; slot < ends.Length; slot++)
        {
            // the first demonstration may start before the song: the game adds keys in front
            int demo = slot > 0 ? Demo(longestDemo) : Demo(ends[0]) + (Demo(ends[0]) < ends[0] ? keysPerLoop : 0);
            int until = slot + 1 < ends.Length ? ends[slot + 1] - Demo(longestDemo) : chart.KeySeconds.Length - 1;
            yield return (demo, until - ends[slot]);
        }

        int Demo(int room) => room < startKeys ? startKeys : room - (room - startKeys) % keysPerLoop;
    }
}
