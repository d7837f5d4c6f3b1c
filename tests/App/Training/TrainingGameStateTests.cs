/*
 * Drives the training clock by hand and checks its times, its state and the order of its signals.
 * xUnit builds the class anew for each test, so both start with a fresh clock whose signals gather
 * in one list. Nothing waits for real time; the tests hand in the seconds.
 */
using R3;
using Vemlo;

namespace Tests.App.Training;

public sealed class TrainingGameStateTests
{
    readonly TrainingGameState clock = new();
    readonly List<string> heard = [];

    public TrainingGameStateTests()
    {
        // Ten is the whole length with the lead-in of two inside it: song time 1 is game time 3,
        // and the end comes after 10, not 12.
        clock.Initialize(10, 2);
        clock.DuringSongPlay.Subscribe(isPlaying => heard.Add(isPlaying ? "song" : "silence"));
        clock.GameFinishEvent.Subscribe(_ => heard.Add("finish"));
    }

    [Fact]
    public void The_song_begins_after_the_lead_in_and_the_end_comes_once()
    {
        clock.UpdateTime(1);
        clock.Start();
        clock.UpdateTime(1.5f);
        // The song can't pull the clock past the demonstration that comes before it.
        clock.ForceAdjustSongTime(0);
        Assert.Equal((1.5f, 0), (clock.GameTime, clock.SongTime));
        Assert.Equal(["silence"], heard);
        clock.UpdateTime(.5f);
        Assert.Equal(["silence", "song"], heard);
        clock.ForceAdjustSongTime(1);
        Assert.Equal((3, 1), (clock.GameTime, clock.SongTime));
        // 3 + 7 is exactly 10, which still counts as playing; only a time beyond it finishes.
        clock.UpdateTime(7);
        Assert.Equal(TrainingGameState.State.Playing, clock.CurrentState);
        clock.UpdateTime(.001f);
        clock.UpdateTime(1);
        Assert.Equal(["silence", "song", "finish"], heard);
        Assert.Equal(TrainingGameState.State.Finished, clock.CurrentState);
    }

    [Fact]
    public void Time_stands_still_in_a_pause()
    {
        clock.Start();
        clock.UpdateTime(4);
        clock.Pause();
        clock.Pause();
        clock.UpdateTime(1);
        // Unpaused, this would set the clock to 7.
        clock.ForceAdjustSongTime(5);
        Assert.Equal(4, clock.GameTime);
        clock.Resume();
        clock.Resume();
        clock.UpdateTime(1);
        Assert.Equal(5, clock.GameTime);
        clock.Reset();
        Assert.Equal(["silence", "song", "silence"], heard);
    }
}
