using System.Globalization;
using Content.Music;
using Vemlo;

namespace Content.Charts;

/// <summary>Ships the beat of every song, once every exercise that a menu may draw has been laid onto it.</summary>
public static class ChartRoom
{
    static readonly string[] Sources =
        ["content/songs", "content/motions", "content/builder/Charts", "content/builder/Music/Score", "content/builder/Music/Chart", "app/Training"];

    public static IEnumerable<Job> Jobs() => [new("charts", Sources, ["words"], Fill, 2) { Destination = Destination.Game }];

    static void Fill(AssetPack pack, IReadOnlyDictionary<string, AssetPack> others)
    {
        others["words"].TryGet(MasterManager.ResourcesPath, AssetType.Bytes, out var facts);
        var fitting = new Fitting(new MemoryDatabase(facts));
        var faults = new List<string>();
        foreach (var song in MusicRoom.Scores().Select(SongReader.Read).Where(song => !song.IsLoop))
        {
            var chart = BeatChart.Of(song);
            pack.AddMarkup(BeatKeyAsset.ResourcesPath(chart.Id), Write(chart));
            faults.AddRange(fitting.FaultsOf(chart).Select(fault => song.Line.Wrong(fault).Message));
        }
        if (faults.Count > 0) throw new InvalidDataException(string.Join('\n', faults));
    }

    internal static string Write(BeatChart chart)
    {
        return $"""
            <BeatKeyAsset Id="{chart.Id}" KeySeconds="{Row(chart.KeySeconds)}" DemoEndIndexes="{Row(chart.DemoEndIndexes)}"
              ExerciseBeganAtIndexes="{Row(chart.ExerciseBeganAtIndexes)}" IdleMotionIndexes="{Row(chart.IdleMotionIndexes)}"
              StretchTrainingAnimationId="{chart.StretchTrainingAnimationId}" StretchVoiceTimes="{Row(chart.StretchVoiceTimes)}" />
            """;

        static string Row<T>(T[] numbers) where T : IFormattable =>
            string.Join(' ', numbers.Select(number => number.ToString(null, CultureInfo.InvariantCulture)));
    }
}
