using DALU2;

namespace Tests.Client;

public sealed class SongTests : AudioTest
{
    readonly MusicGameBgmHandler song = new(new AudioEntity("songs/1", isRemoteResource: true, useSwb: true));

    [Fact]
    public void The_song_begins_at_once_and_tells_what_is_heard()
    {
        Publish("songs/1", .2f, seconds: 4);
        LoadCatalog();
        Loop.Wait(song.LoadAudioAsync(0));
        Assert.Equal((4, false, 0, 0), (song.GetTotalSongTime(), song.IsBgmPlaying, song.GetSongTime(), Now));

        song.StartGame();
        // A quarter of a second is ready. The rest is decoded meanwhile, and frames may pass faster than that.
        Step(12);
        Assert.Equal((true, true, .2f), (song.IsStarted, song.IsBgmPlaying, MathF.Round(Now, 3)));
        Assert.Equal(.2f, song.GetSongTime(), .001f);

        song.PauseGame();
        Step(20);
        Assert.Equal((false, 0), (song.IsBgmPlaying, Now));
        Assert.Equal(.2f, song.GetSongTime(), .002f);
        // Who jumps in a paused song looks for a place and wants to hear nothing yet.
        Loop.Wait(song.ForceAdjustTime(1));
        Step(20);
        Assert.Equal((false, 0, 1), (song.IsBgmPlaying, Now, MathF.Round(song.GetSongTime(), 2)));
        Loop.Wait(song.ResumeGame());
        float start = song.GetSongTime();
        Step(12);
        Assert.Equal(start + .2f, song.GetSongTime(), .002f);

        Loop.Wait(song.ForceAdjustTime(3.25f));
        Assert.Equal(3.25f, song.GetSongTime(), .03f);
        Assert.True(song.IsBgmPlaying);
        Step(60);
        Assert.False(song.IsBgmPlaying);
        song.Dispose();
        song.Dispose();
        Assert.Null(SoundBank.Find("songs/1"));
    }

    /// <summary>The game's clock stands while the song looks for its place: it must find one, also where there is nothing left.</summary>
    [Theory]
    [InlineData(1.999f)]
    [InlineData(2)]
    [InlineData(60)]
    public void A_place_at_or_behind_the_end_is_found(float time)
    {
        Publish("songs/1", .2f);
        LoadCatalog();
        Loop.Wait(song.LoadAudioAsync(0));
        song.StartGame();
        Loop.Wait(song.ForceAdjustTime(time), 100);
        Step(5);
        Assert.False(song.IsBgmPlaying);
        song.Dispose();
    }
}
