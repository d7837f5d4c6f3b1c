using Content.Words;
using DALU2;
using Vemlo;

namespace Tests.App.Play;

/// <summary>Song, voice and movement of a program stay together: measured in what was heard and where the instructor was.</summary>
public sealed class TogetherTests
{
    /// <summary>How high his hips are when he stands, and when he has gone down.</summary>
    const float High = .95f, Low = .6f;

    [Fact]
    public void Counts_and_turning_points_fall_on_the_beat()
    {
        using var play = new RecordedTraining();
        var chart = play.Training.Layout;
        RecordedTraining.Hush("MusicGameSong", "MusicGameSE");
        play.PlayTo(chart.TrainingFinishSeconds[0] - 6);

        float[][] counts = [.. MasterManager.Instance.Database.VoiceTable.FindByCharacterIdAndCategoryIdAndCategoryValue1((15, 4, 1))
            .Select(voice => Ear.DecodeSpeech(File.ReadAllBytes(SpokenLines.PathOf(voice.AudioPath!)))[..(Sound.Rate / 10)])];
        var spoken = chart.CalculatedKeySeconds.Where(key => key > chart.TrainingStartSeconds[0] && key < play.Time - .2f)
            .Select(key => counts.Select(count => play.Find(count, key, .05f)).MaxBy(found => found.Likeness)).Where(found => found.Likeness > .85f).ToArray();
        Assert.True(spoken.Length >= 3, $"Only {spoken.Length} counts were heard.");
        Assert.All(spoken, count => Assert.InRange(count.Late, -.03f, .03f));

        // Down on the second beat of four, up on the last.
        var repetitions = chart.ActualKeySeconds.Where(
            s => s.PlayingAnimationType == BeatKeyAsset.ActualKeySecond.AnimationType.Loop && s.End < play.Time).ToArray();
        Assert.NotEmpty(repetitions);
        Assert.All(repetitions, loop =>
        {
            float beat = chart.CalculatedKeySeconds[loop.RawBeganIndex + 2];
            var arrival = play.Moments.First(moment => moment.Time > loop.Start && moment.Height < Low + .005f);
            Assert.Equal(beat, arrival.Time, .03f);
        });
    }

    [Fact]
    public void His_mouth_forms_what_he_says()
    {
        using var play = new RecordedTraining();
        var mouth = play.Training.Stage.CurrentCharacterAnimator!.Object.FindAll<SkinnedRenderer>(inactive: true)
            .Find(part => part.Object.Name == "M_Mth_B_Def")!;
        int[] vowels = [.. "aiueo".Select(vowel => Array.FindIndex(mouth.Mesh!.BlendShapes, shape => shape.Name == $"{vowel}"))];
        var formed = new HashSet<int>();
        while (play.Time < 12)
        {
            play.Step();
            formed.UnionWith(vowels.Where(shape => mouth.GetShape(shape) > .3f));
        }
        Assert.True(formed.Count >= 3, $"Only {formed.Count} vowels were seen.");
    }

    /// <summary>He shows whole squats, which takes longer than the song's first bars.</summary>
    [Fact]
    public void A_song_waits_until_the_instructor_has_had_his_time()
    {
        using var play = new RecordedTraining();
        // As loud as trainings are set.
        Assert.Equal(.3f, Sound.Category("MusicGameSong").Volume, .001f);
        float delay = play.Training.Layout.InitSongTime;
        Assert.InRange(delay, .5f, 10);
        RecordedTraining.Hush("MusicGameVoice", "MusicGameSE", "SystemSE");
        play.PlayTo(delay - .05f);
        Assert.All(play.Heard, sample => Assert.Equal(0, sample));
        play.PlayTo(delay + 3);
        Assert.All(play.Moments.Zip(play.Moments.Skip(1)), pair => Assert.InRange(pair.Second.Time - pair.First.Time, 0, 2 / 60f));
        Assert.InRange(play.FindSong().Late, -.003f, .003f);
    }

    [Fact]
    public void A_pause_cuts_his_words_and_he_goes_on_with_the_rest_of_them()
    {
        using var play = new RecordedTraining();
        RecordedTraining.Hush("MusicGameSong", "MusicGameSE");
        // He is just saying what the exercise is called.
        play.PlayTo(play.Training.Layout.Demos[0].ActualStartSecond + 1.2f);
        play.Tap();
        play.Wait(1);
        Assert.All(play.Heard[^(Sound.Rate / 2)..], sample => Assert.Equal(0, sample));
        play.Tap();
        play.Wait(.5f);
        Assert.Contains(play.Heard[^(Sound.Rate / 2)..], sample => sample != 0);
    }

    sealed class Watch : TellingClip
    {
        public double Time;

        protected override void Tell(in TimelineFrame frame) => Time = frame.Time;
    }

    [Fact]
    public void Whatever_interrupts_a_program_everything_goes_on_together()
    {
        using var play = new RecordedTraining();
        RecordedTraining.Hush("MusicGameVoice", "MusicGameSE");
        var stage = LiveTimelineManager.Instance.MVDirectorSet.GetSubDirector("Stage")!;
        var clip = new Watch();
        stage.Asset!.Add<NullTrack>("").AddClip(clip, 0, 600);
        stage.Rebuild();
        play.PlayTo(10);
        Check();

        play.Tap();
        var held = play.Moments[^1];
        play.Wait(3);
        Assert.Equal((held.Time, held.Height), (play.Time, play.Moments[^1].Height));
        Assert.All(play.Heard[^Sound.Rate..], sample => Assert.Equal(0, sample));
        Assert.False(Window.KeepsScreenOn);
        play.Tap();
        Assert.True(Window.KeepsScreenOn);
        Check();

        // The machine was busy with something else.
        play.Step(2);
        Check();

        // It is so slow that the game doesn't count all of its time.
        for (int i = 0; i < 8; i++) play.Step(.1f, lost: .25f);
        Assert.InRange(play.FindSong(2).Likeness, .9f, 1);
        Check();

        // The lid was closed for longer than the song lasts. Everything waits until he stands ready again.
        WallClock.Set(static () => DateTime.Now.AddHours(8));
        play.Step(.1f, lost: 200);
        held = play.Moments[^1];
        play.Wait(3);
        Assert.Equal(held.Time, play.Time);
        play.Tap();
        Check();

        play.Training.GameState.ResetSongTime(52);
        Check();

        // Stopped while the song is looking for its place.
        play.Training.GameState.ResetSongTime(20);
        play.Step();
        play.Tap();
        play.Wait(1);
        held = play.Moments[^1];
        play.Wait(1);
        Assert.Equal(held.Time, play.Time);
        play.Tap();
        Check();

        void Check()
        {
            play.Wait(1);
            var (likeness, late) = play.FindSong();
            Assert.True(likeness > .9f, $"The song isn't heard at {play.Time:0.00} s ({likeness:0.00}).");
            Assert.InRange(late, -.003f, .003f);
            Assert.True(LiveMainCameraEffect.Instance!.OpaqueCamera.IsActive, "The picture stands still.");
            CheckStage();
            var loop = play.Training.Layout.ActualKeySeconds.First(
                s => s.Start > play.Time && s.PlayingAnimationType == BeatKeyAsset.ActualKeySecond.AnimationType.Loop);
            play.PlayTo(loop.Start);
            Assert.Equal(High, play.Moments[^1].Height, .01f);
            play.PlayTo(play.Training.Layout.CalculatedKeySeconds[loop.RawBeganIndex + 2]);
            Assert.Equal(Low, play.Moments[^1].Height, .01f);
            CheckStage();
        }

        // The lights are where the song is, and know its beat.
        void CheckStage()
        {
            float time = play.Training.GameState.SongTime;
            Assert.Equal(time, clip.Time, .001);
            var keys = play.Training.Program.BeatKeyAsset.KeySeconds;
            int beat = Array.FindLastIndex(keys, key => key <= time);
            float share = (time - keys[beat]) / (keys[beat + 1] - keys[beat]);
            const int beatsPerKey = 2;
            Assert.Equal((beat + share) * beatsPerKey, LiveApplication.Instance.RhythmManager!.SceneTimeToBeat((float)clip.Time), .02f);
        }
    }
}
