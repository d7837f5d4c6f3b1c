/*
 * Checks that a beat chart survives being written as text and decoded again as the game's asset,
 * and that the fitting of exercises to songs names what doesn't fit. Both tests start from one
 * roomy chart, and the refusals change a single property of it, so a fault can be traced to that
 * change.
 */
using System.Text;
using Content.Charts;
using Content.Music;
using Content.Words;
using Vemlo;

namespace Tests.Songs;

public sealed class ChartTests
{
    /// <summary>
    /// 241 keys a second apart, from 0.1 to 240.1 s, so the last index is 240.
    /// </summary>
    static readonly BeatChart Roomy = new()
    {
        Id = 5, KeySeconds = [.. Enumerable.Range(0, 241).Select(i => .1f + i)], DemoEndIndexes = [20, 90, 160], ExerciseBeganAtIndexes = [90],
    };

    [Fact]
    public void The_game_reads_the_beat_as_it_was_written()
    {
        var chart = (BeatKeyAsset)Resources.Decode(typeof(BeatKeyAsset), Encoding.UTF8.GetBytes(ChartRoom.Write(Roomy)), "5", Resources.Source);
        Assert.Equal((5, 240.1f), (chart.Id, chart.KeySeconds[^1]));
        Assert.Equal(Roomy.DemoEndIndexes, chart.DemoEndIndexes);
        Assert.Equal(Roomy.ExerciseBeganAtIndexes, chart.ExerciseBeganAtIndexes);
    }

    [Fact]
    public void A_song_into_which_some_exercise_does_not_fit_is_refused()
    {
        var fitting = new Fitting(new MemoryDatabase(GameWords.Read().Rows.ToDatabase()));
        Assert.Empty(fitting.FaultsOf(Roomy));
        // A demonstration that ends at 236 leaves 4 keys before the end, one that ends at 228
        // leaves 12.
        Assert.Contains("no room for two repetitions", fitting.FaultsOf(Roomy with { DemoEndIndexes = [20, 90, 236] }).First());
        Assert.Contains(fitting.FaultsOf(Roomy with { DemoEndIndexes = [20, 90, 228] }), fault => fault.Contains("has only 2 repetitions"));
        Assert.Contains("times his pace", fitting.FaultsOf(Roomy with { KeySeconds = [.. Roomy.KeySeconds.Select(key => key * 2)] }).First());
        Assert.Contains("no stretching exercise", fitting.FaultsOf(new() { StretchTrainingAnimationId = 101 }).Single());
    }
}
