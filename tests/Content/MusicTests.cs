/*
 * Takes one small score through the reader, the rules, the chart and the finished sound. Tests of
 * mistakes change a piece of that score and expect a complaint that names the line. Tests of sound
 * encode to Ogg and decode again before measuring, because length, timing and loudness matter as
 * the player hears them.
 */
using Content.Music;

namespace Tests.Songs;

/// <summary>From a score to the sound and the chart that the game plays.</summary>
public sealed class MusicTests
{
    const string Score = """
        song    Test Song
        id      5
        seconds 16
        style   pop
        tempo   120
        key     C major
        chords  a  C F G C
        tune    a  1---3---5---3--- | 4---6---4------- | 5---7---5------- | 3---1---........
        verse   4  a a  3 go
        chorus  3  a a  4 go!
        """;

    static Song Read(string text) => SongReader.Read(TextLine.Parse(text, "test.txt"));

    [Theory]
    [InlineData("tempo   120", "tempo   fast", "test.txt(5): \"fast\" is no number")]
    [InlineData("chords  a  C F", "chords  a  C H", "test.txt(7): \"H\" begins with no note")]
    [InlineData("verse   4  a a", "verse   4  x a", "test.txt(9): there are no chords \"x\"")]
    [InlineData("verse   4  a a", "verse   4  a x", "test.txt(9): there is no tune \"x\"")]
    [InlineData("key     C major", "key     C major\nsound   lead kazoo", "test.txt(7): there is no instrument \"kazoo\"")]
    public void A_slip_of_the_pen_is_named_with_its_line(string right, string wrong, string message) =>
        Assert.Equal(message, Assert.Throws<FormatException>(() => Read(Score.Replace(right, wrong))).Message);

    [Theory]
    [InlineData("1---3---5---3---", "1---3---5---3--", "has 15 steps")]
    [InlineData("1---3---5---3---", "1---a---1---a---", "leaps over 10 steps")]
    [InlineData("4---6---4-------", "7-------4-------", "step 7 is held over F")]
    [InlineData("1---3---5---3--- | 4---6---4------- | 5---7---5------- | 3---1---........",
        "1.2.3.4.3.4.3.2. | 1.2.3.4.3.4.3.2. | 1.2.3.4.3.4.3.2. | 1.2.3.4.3.4.3.2.", "no breath")]
    public void A_tune_that_nobody_can_whistle_is_refused(string right, string wrong, string complaint)
    {
        // The untouched score has to pass first, so that the complaint below can only come from
        // the change.
        Assert.Empty(TuneRules.Broken(Read(Score)));
        Assert.Contains(TuneRules.Broken(Read(Score.Replace(right, wrong))), problem => problem.StartsWith("test.txt(8): ") && problem.Contains(complaint));
    }

    [Fact]
    public void The_chart_has_a_key_on_every_second_beat_until_the_last_hit()
    {
        var chart = BeatChart.Of(Read(Score));
        // At 120 beats a minute two beats last one second, so the keys are a second apart,
        // starting at 0.1 s.
        Assert.Equal([0.1f, 1.1f, 2.1f], chart.KeySeconds[..3]);
        Assert.Equal(12.1f, chart.KeySeconds[^1]);
        Assert.Equal([0, 8], chart.DemoEndIndexes);
        Assert.Equal([8], chart.ExerciseBeganAtIndexes);
        // The 1 in the call moves the start of the exercise from index 8 to 10, two keys or 2 s
        // later.
        Assert.Equal([10], BeatChart.Of(Read(Score.Replace("go!", "go1!"))).ExerciseBeganAtIndexes);
    }

    /// <summary>An exercise needs room for two repetitions after its demonstration, whichever is drawn.</summary>
    [Fact]
    public void Exercises_that_follow_each_other_too_closely_are_refused()
    {
        string crowded = Score.Replace("chorus  3  a a  4 go!", "chorus  4  a a  4 go!\nverse 4 a a 3 go\nchorus 30 a a 4");
        Assert.Contains(ChartRules.Broken(Read(crowded)), problem => problem.Contains("repetitions"));
    }

    [Fact]
    public void The_same_score_gives_the_same_bytes()
    {
        byte[][] files = new byte[2][];
        // The whole way is done twice in parallel, so anything random or shared in it would make
        // the files differ.
        Parallel.For(0, 2, i => files[i] = SoundFiles.Ogg(Master.Of(Read(Score)).Sound, .3f));
        Assert.Equal(files[0], files[1]);
    }

    [Fact]
    public void A_finished_song_has_its_length_its_loudness_and_no_peaks_that_clip()
    {
        var heard = Listener.Decode(SoundFiles.Ogg(Master.Of(Read(Score)).Sound, .3f));
        // The exact number of samples for 16 s: encoding may not add padding.
        Assert.Equal(16 * Tone.Rate, heard.Length);
        Assert.Equal(-14, Loudness.Measure(heard), .5);
        Assert.InRange(SongLimiter.TruePeak(heard), -6, -1);
    }

    /// <summary>The training follows the song to the millisecond: encoding may neither shift nor lengthen it.</summary>
    [Theory]
    [InlineData(100_000, 11_025)]
    [InlineData(100_352, 11_025)]
    [InlineData(100_000, 4_085)]
    public void Encoding_leaves_every_beat_where_it_was(int samples, int beat)
    {
        var (sound, noise) = (new Stereo(samples), new Noise(5));
        // Soft noise fills the first three quarters and silence the rest, so beats are tested with
        // and without something around them.
        for (int i = 0; i < samples * 3 / 4; i++) (sound.Left[i], sound.Right[i]) = (noise.Next() * .02f, noise.Next() * .02f);
        // Leaves 5000 samples in front and at least 1000 after the last beat, enough for the
        // search below. With 100,000 samples and a beat of 11,025 that makes 8 beats, the last at
        // 82,175.
        int[] beats = [.. Enumerable.Range(0, (samples - 6000) / beat).Select(i => 5000 + i * beat)];
        foreach (int at in beats)
            for (int i = 0; i < 40; i++) sound.Left[at + i] += .8f - .02f * i;

        var heard = Listener.Decode(SoundFiles.Ogg(sound, .3f));
        Assert.Equal(samples, heard.Length);
        // The window of 1000 samples is shorter than the smallest gap between beats, so it can't
        // find a neighbour. The edge may be off by 2 samples.
        foreach (int at in beats) Assert.Equal(at, Enumerable.Range(at - 500, 1000).First(i => heard.Left[i] > .4f), 2.0);
    }

    [Fact]
    public void A_loop_has_no_seam()
    {
        var loop = new Stereo(88_200);
        // At 44,100 samples a second the loop would hold exactly 440 waves, so the tone itself
        // runs on smoothly from end to start.
        for (int i = 0; i < loop.Length; i++) loop.Left[i] = loop.Right[i] = .5f * MathF.Sin(2 * MathF.PI * 220 * i / Tone.Rate);
        var heard = Listener.Decode(SoundFiles.Ogg(loop, .3f, loop: true));
        Assert.Equal(loop.Length, heard.Length);
        for (int i = -400; i < 400; i++)
        {
            // Wraps round the seam: -400 becomes 87,800, and from 0 on it is the start of the
            // loop.
            int at = (i + loop.Length) % loop.Length;
            Assert.Equal(loop.Left[at], heard.Left[at], .02);
        }
    }

    /// <summary>
    /// The check returns what is out of tune, so a failure shows the culprits.
    /// </summary>
    [Fact]
    public void Every_instrument_is_in_tune() => Assert.Empty(PitchCheck.Broken());

    [Fact]
    public void No_drum_gets_lost_on_one_loudspeaker() => Assert.Empty(DrumCheck.Broken());
}
