namespace Vemlo;

/// <summary>A program's song and its clock. The song leads: the clock follows what is heard of it, and everything else follows the clock.</summary>
sealed class TrainingSong : IDisposable
{
    /// <summary>Seconds between song and clock: from the first on the clock follows the song, from the second on the song begins anew where
    /// the clock is.</summary>
    const float SmallestDrift = .003f, LargestDrift = .2f;

    /// <summary>Seconds that a single frame may take without the song noticing it. After a longer one it returns to where the player left it.</summary>
    const float LongestFrame = 2;

    readonly MusicGameBgmHandler song;
    readonly TrainingGameState clock;
    readonly IDisposable beginning;
    /// <summary>The song looks for its place, and the clock waits for it.</summary>
    bool isStarting;
    /// <summary>Song and clock were too far apart in the last frame.</summary>
    bool isFar;
    /// <summary>Seconds since the program's end.</summary>
    float afterwards;

    public TrainingSong(MusicGameBgmHandler song, TrainingGameState clock)
    {
        (this.song, this.clock) = (song, clock);
        beginning = clock.DuringSongPlay.Where(isDuring => isDuring).Subscribe(_ => Begin());
    }

    /// <summary>The player has stopped everything.</summary>
    public bool IsPaused { get; private set; }

    /// <summary>Seconds of the program. They go on past its end: he finishes his movement.</summary>
    public float Time => clock.GameTime + afterwards;

    /// <summary>Goes on with the frame's time.</summary>
    public void Advance()
    {
        if (clock.CurrentState == TrainingGameState.State.Finished)
        {
            // The song may have some seconds left; nothing follows it any more.
            afterwards += Engine.Time.Delta;
            return;
        }
        // On a slow machine the pictures jump, but never the song.
        clock.UpdateTime(Engine.Time.Delta + (song.IsBgmPlaying && Engine.Time.Lost < LongestFrame ? Engine.Time.Lost : 0));
        if (!song.IsBgmPlaying || clock.SongTime >= song.GetTotalSongTime()) return;
        float songTime = song.GetSongTime(), drift = Math.Abs(songTime - clock.SongTime);
        bool wasFar = isFar;
        isFar = drift > LargestDrift;
        if (!isFar && drift > SmallestDrift) clock.ForceAdjustSongTime(songTime);
        // A frame that was held up looks as if the song had run ahead. The next one shows whether it really has.
        if (isFar && wasFar) Restart().Forget();
    }

    /// <returns>False when nothing plays that could be held.</returns>
    public bool Pause()
    {
        if (IsPaused || !isStarting && clock.CurrentState != TrainingGameState.State.Playing) return false;
        IsPaused = true;
        clock.Pause();
        if (song.IsStarted) song.Pause();
        return true;
    }

    public async Task Resume()
    {
        IsPaused = false;
        if (isStarting) return;
        if (song.IsStarted)
        {
            // While the computer slept, the song has gone on unheard, perhaps to its end.
            if (Math.Abs(song.GetSongTime() - clock.SongTime) > LargestDrift) await song.ForceAdjustTime(clock.SongTime);
            await song.ResumeGame();
        }
        clock.Resume();
    }

    public void Dispose() => beginning.Dispose();

    void Begin()
    {
        song.StartGame();
        // The first pictures take long, and the clock may have gone past the song's beginning. Farther on the song shall begin there.
        if (clock.SongTime < LongestFrame) clock.ForceAdjustSongTime(song.GetSongTime());
        else Restart().Forget();
    }

    /// <summary>Lets the song begin where the clock is, which waits for it.</summary>
    async Task Restart()
    {
        (isStarting, isFar) = (true, false);
        clock.Pause();
        await song.ForceAdjustTime(clock.SongTime);
        isStarting = false;
        if (IsPaused) song.Pause(); else clock.Resume();
    }
}
