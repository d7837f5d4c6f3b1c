/*
 * The tests check how CalculateActualKeySeconds lays exercises over the beat of a song: which keys
 * each clip takes, how fast it plays and where demonstrations and training begin and end. Each
 * chart is made of key times and the indexes where the demonstrations end, and Model supplies
 * exercises with clips of given lengths. Segments are turned into text by Describe and compared by
 * SameNumbers, while plain times go through Near, so that rounding doesn't fail a test. Model also
 * ships its row as game data, and other tests use it for their exercises.
 */
using System.Globalization;
using Vemlo;

namespace Tests.App.Training;

/// <summary>The expected layouts were worked out by another program.</summary>
public sealed class LayoutTests : SmallGame
{
    /// <summary>
    /// 121 keys, half a second apart from 0 to 60 s, so key 12 is at 6 s.
    /// </summary>
    static readonly float[] Steady = [.. Enumerable.Range(0, 121).Select(i => i * .5f)];

    /// <summary>A beat that speeds up from 0.6 s by 4 ms a key, beginning at 0.3 s.</summary>
    static readonly float[] Rising = [.. Enumerable.Range(0, 48).Select(i => .3f + .6f * i - .002f * i * (i - 1))];

    [Fact]
    public void Exercises_follow_the_beat()
    {
        var chart = new BeatKeyAsset { KeySeconds = Rising, DemoEndIndexes = [5, 26] };
        var layout = chart.CalculateActualKeySeconds([Model(1.3f, 1.6f, .9f, 2, .05f), Model(.7f, 2, 1.4f, 4, .1f, isSeparation: true)]);
        // Each text holds first key, number of keys, start, end, exercise, speed and clip type,
        // with "turn" where the side changes. The speed fits the clip to its keys: a loop of 1.6 s
        // between 1.163 and 2.351 has 1.188 s and plays at 1.347.
        Assert.Equal(
            [
                "0 2 0.188 1.163 0 1.333 WithStart", "2 2 1.163 2.351 0 1.347 Loop", "4 2 2.351 3.523 0 1.365 Loop",
                "6 2 3.524 4.680 0 1.384 Loop", "8 2 4.680 5.820 0 1.404 Loop", "10 2 5.821 6.945 0 1.423 Loop",
                "12 2 6.945 8.053 0 1.444 Loop", "14 2 8.054 9.146 0 1.465 Loop", "16 2 9.146 10.222 0 1.487 Loop",
                "18 2 10.223 10.819 0 1.509 WithEnd",
                "21 2 12.047 12.772 1 0.965 WithStart", "23 4 12.775 14.799 1 0.988 Loop", "27 4 14.802 16.762 1 1.020 Loop",
                "31 4 16.765 18.661 1 1.055 Loop", "35 4 18.664 20.496 1 1.092 Loop turn", "39 4 20.500 22.268 1 1.131 Loop",
                "43 3 22.270 23.469 1 1.168 WithEnd",
            ],
            layout.ActualKeySeconds.Select(Describe), SameNumbers);
        // One key was put in front of the song, which begins before time 0 and therefore waits.
        Assert.Equal(.3f, layout.InitSongTime, 1e-4f);
        // The key put in front moves both ends on by one, from 5 and 26.
        Assert.Equal([6, 27], layout.CalculatedDemoEndIndexes);
        Near([3.5239f, 14.802f], layout.TrainingStartSeconds);
        Near([9.8191f, 22.4694f], layout.TrainingFinishSeconds);
    }

    /// <summary>
    /// A shorter song only brings the end of the last exercise forward. The starts, the end of the
    /// first exercise and the change of side stay where they were.
    /// </summary>
    [Theory]
    [InlineData(60, 58.25f)]
    [InlineData(58, 57.5f)]
    public void The_last_exercise_ends_with_the_song(float songSeconds, float finish)
    {
        var chart = new BeatKeyAsset { KeySeconds = Steady, DemoEndIndexes = [12, 72] };
        var layout = chart.CalculateActualKeySeconds([Model(2, 2, 1.25f, 4), Model(1.8f, 2, 1.25f, 4, isSeparation: true)], songSeconds);
        Near([0, 26.2f], layout.Demos.Select(demo => demo.ActualStartSecond));
        // Training starts at the keys that end the demonstrations: 12 and 72 keys of half a second
        // are 6 and 36 s.
        Near([6, 36], layout.TrainingStartSeconds);
        Near([24.25f, finish], layout.TrainingFinishSeconds);
        // The sides change exactly once, halfway between 36 and 60 s.
        Assert.Equal(48, layout.ActualKeySeconds.Single(segment => segment.SeparationChanged).Start, 1e-4f);
    }

    /// <summary>
    /// In the second case a start of two keys and two loops of four need 10 keys where there were
    /// 7, so three are added in front and the song waits 1.5 s. The third fills its 12 keys exactly
    /// (4 + 4 + 4) and nothing moves.
    /// </summary>
    [Theory]
    [InlineData(3, 2, 1, 2, 4, .5f)]
    [InlineData(7, 1, 2, 4, 10, 1.5f)]
    [InlineData(12, 2, 2, 4, 12, 0)]
    public void The_first_demonstration_gets_the_room_it_needs(int end, float start, float loop, int keysPerLoop, int newEnd, float delay)
    {
        var chart = new BeatKeyAsset { KeySeconds = Steady, DemoEndIndexes = [end] };
        var layout = chart.CalculateActualKeySeconds([Model(start, loop, .5f, keysPerLoop)]);
        Assert.Equal((0, newEnd), (layout.Demos[0].BeganIndex, layout.Demos[0].EndedIndex));
        Assert.Equal(delay, layout.InitSongTime, 1e-5f);
    }

    /// <summary>1.8 s are three keys of 0.6 s, though not in single precision.</summary>
    [Fact]
    public void Clips_made_for_whole_keys_take_whole_keys() =>
        Assert.All(Enumerable.Range(1, 40), keys => Assert.Equal(keys, Model(keys * .6f, 2.4f, 1, 4).StartAnimationUseKeySecondCount));

    /// <summary>
    /// Makes an exercise with clips of the given lengths in seconds. A row may be passed for its
    /// other values, but its loop length, offset and separation are always replaced by the
    /// arguments.
    /// </summary>
    internal static ExerciseClips Model(
        float start, float loop, float end, int keysPerLoop, float offset = 0, bool isSeparation = false, TrainingAnimation? row = null)
    {
        row = (row ?? new(1)) with { LoopLengthMagnification = keysPerLoop, StartOffsetSeconds = offset, IsSeparation = isSeparation };
        // The row is shipped before the model is made from it. Each call begins with Facts() again
        // and adds just its own row.
        var facts = Facts().ToImmutableBuilder();
        facts.Diff(row);
        Ship(facts.Build());
        // A separated exercise has one clip for each side, both of the same length.
        int sides = isSeparation ? 2 : 1;
        return new(new(row))
        {
            StartAnimationClips = Clips(start), LoopAnimationClips = Clips(loop), EndAnimationClips = Clips(end),
        };

        AnimationClip[] Clips(float length) => [.. Enumerable.Range(0, sides).Select(_ => new AnimationClip { Length = length })];
    }

    /// <summary>
    /// The invariant culture keeps the decimal point whatever the machine's language, as the
    /// expected texts are written with one.
    /// </summary>
    static string Describe(BeatKeyAsset.ActualKeySecond s) => string.Create(CultureInfo.InvariantCulture,
        $"{s.RawBeganIndex} {s.UseKeySecondCount} {s.Start:0.000} {s.End:0.000} {s.AnimationIndex} {s.AnimationSpeed:0.000} ")
        + s.PlayingAnimationType + (s.SeparationChanged ? " turn" : "");

    /// <summary>Two descriptions are the same when their numbers differ by rounding only.</summary>
    static bool SameNumbers(string expected, string actual) => expected.Split(' ').Zip(actual.Split(' ')).All(pair =>
        pair.First == pair.Second
        || (double.TryParse(pair.First, CultureInfo.InvariantCulture, out double a)
            && double.TryParse(pair.Second, CultureInfo.InvariantCulture, out double b) && Math.Abs(a - b) < .0015));

    /// <summary>
    /// Allows a difference below a millisecond, but both lists must be equally long.
    /// </summary>
    static void Near(float[] expected, IEnumerable<float> actual) =>
        Assert.Equal(expected, actual, (one, other) => Math.Abs(one - other) < 1e-3f);
}
