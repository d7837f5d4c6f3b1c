namespace Vemlo;

/// <summary>
/// The clock of a playing program. Game time runs from the program's beginning; the song begins <see cref="InitSongTime"/> seconds
/// later.
/// </summary>
public sealed class TrainingGameState
{
    readonly ReactiveProperty<bool> duringSongPlay = new(false);
    readonly Subject<Unit> gameFinishEvent = new();
    State previousState;

    public enum State
    {
        Wait = 0,
        Paused = 1,
        Playing = 2,
        Finished = 3,
    }

    /// <summary>Whether the song's time has come.</summary>
    public ReadOnlyReactiveProperty<bool> DuringSongPlay => duringSongPlay;

    /// <summary>Raised once, within the <see cref="UpdateTime"/> that goes past the end.</summary>
    public Observable<Unit> GameFinishEvent => gameFinishEvent;

    public State CurrentState { get; private set; }

    public float GameTime { get; private set; }

    public float GameFinishTime { get; private set; }

    public float InitSongTime { get; private set; }

    public float SongTime => GameTime > InitSongTime ? GameTime - InitSongTime : 0;

    public void Initialize(float gameFinishTime, float initSongTime)
    {
        GameTime = 0;
        CurrentState = State.Wait;
        GameFinishTime = gameFinishTime;
        InitSongTime = initSongTime;
    }

    public void Start() => CurrentState = State.Playing;

    public void UpdateTime(float deltaTime)
    {
        if (CurrentState != State.Playing) return;
        GameTime += deltaTime;
        UpdateState();
        if (GameTime <= GameFinishTime) return;
        CurrentState = State.Finished;
        gameFinishEvent.OnNext(Unit.Default);
    }

    /// <summary>Follows the song. Before the song has begun there is nothing to follow.</summary>
    public void ForceAdjustSongTime(float songTime)
    {
        if (CurrentState == State.Playing && duringSongPlay.Value) GameTime = InitSongTime + songTime;
    }

    public void Pause()
    {
        if (CurrentState == State.Paused) return;
        previousState = CurrentState;
        CurrentState = State.Paused;
    }

    public void Resume()
    {
        if (CurrentState == State.Paused) CurrentState = previousState;
    }

    public void Reset() => ResetSongTime(0);

    /// <summary>Goes to a place of the program.</summary>
    /// <param name="songTime">In game time, in spite of its name.</param>
    public void ResetSongTime(float songTime)
    {
        GameTime = songTime;
        UpdateState();
    }

    void UpdateState()
    {
        if (CurrentState != State.Paused) duringSongPlay.Value = CurrentState != State.Wait && GameTime >= InitSongTime;
    }
}
