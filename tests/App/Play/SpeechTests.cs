using Content.Words;
using Gallery;
using NVorbis;
using Vemlo;

namespace Tests.App.Play;

public sealed class SpeechTests : WorldTest
{
    /// <summary>A word may lose the last of its echo; the rest is rounding.</summary>
    const double Echo = .06 + .001;

    readonly Dictionary<string, float> lengths = [];

    [Fact]
    public void Whoever_leads_to_whatever_song_finishes_each_line_before_the_next()
    {
        ShippedContent.Open();
        Loop.Wait(TrainedPlayer.OpenContent());
        using var assets = new LiveResourceHandler();
        var exercises = Loop.Wait(TrainedPlayer.LoadMovements(assets)).Where(exercise => exercise.StretchAnimationClip == null).ToArray();
        var facts = MasterManager.Instance.Database;
        List<string> cut = [];
        foreach (var song in facts.MusicTable.All.Where(song => !song.IsStretch))
        foreach (var instructor in facts.CharacterTable.All)
            for (int first = 0; first < exercises.Length; first++)
            {
                var program = new TrainingProgram(song.Id, instructor.Id);
                ExerciseClips[] chosen = [.. program.BeatKeyAsset.DemoEndIndexes.Select((_, slot) => exercises[(first + slot) % exercises.Length])];
                var words = new TrainingLines(isStretch: false, [.. chosen.Select(exercise => exercise.Model)], instructor);
                var lines = new ProgramSpeech(program.BeatKeyAsset.CalculateActualKeySeconds(chosen), words, LengthOf).Lines;
                string?[] names = [.. chosen.Select(exercise => words.Name(exercise.Row.Id))];
                Assert.Equal(names, lines.Select(line => line.AudioPath).Where(names.Contains));
                cut.AddRange(lines.Zip(lines.Skip(1)).Where(pair => pair.First.End > pair.Second.Time + Echo)
                    .Select(pair => $"{song.Title}, {instructor.Name}: {pair.First} is cut by {pair.Second}"));
            }
        Assert.Empty(cut);
    }

    float LengthOf(string line)
    {
        if (lengths.TryGetValue(line, out float length)) return length;
        using var reader = new VorbisReader(SpokenLines.PathOf(line));
        return lengths[line] = (float)reader.TotalTime.TotalSeconds;
    }
}
