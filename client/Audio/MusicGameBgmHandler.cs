namespace DALU2;

public interface IMusicGameBgmHandler : IBgmHandler
{
    void Reset();

    Task LoadAudioAsync(float initialTime);

    bool IsStarted { get; }

    bool IsBgmPlaying { get; }

    void StartGame();

    void PauseGame();

    Task ResumeGame();

    Task ForceAdjustTime(float time);

    float GetTotalSongTime();

    float GetSongTime();

    long GetDownloadSize();

    Task Download(IProgress<float>? progress);

    void OnUpdate(float time);
}

/// <summary>The song of a training program. Everything in the training follows the time that it tells.</summary>
public sealed class MusicGameBgmHandler : IMusicGameBgmHandler
{
    const string SongCueName = "song";
    readonly IAudioEntity[] audioEntities;
    readonly TaskCompletionSource disposed = new();
    CueSheetHandler? songCueSheetHandler;
    CueSheetHandler.CueHandler? songCueHandler;
    bool isBgmPlaying;
    float songLength;

    public MusicGameBgmHandler(IAudioEntity audioAsset) => audioEntities = [audioAsset];

    public bool IsStarted { get; private set; }

    /// <summary>Turns false by itself at the song's end.</summary>
    public bool IsBgmPlaying => isBgmPlaying && songCueHandler?.IsPlaying() == true;

    /// <summary>Silent again, ready to begin from the start.</summary>
    public void Reset()
    {
        IsStarted = isBgmPlaying = false;
        songCueSheetHandler?.StopAllSound();
        songCueHandler?.Prepare(0);
    }

    public long GetDownloadSize() => AudioResourceManager.Instance!.GetDownloadSize(audioEntities);

    public Task Download(IProgress<float>? progress) => AudioResourceManager.Instance!.Download(audioEntities, progress);

    /// <summary>Ends when the song is ready to begin at once at a time, and its length is known.</summary>
    /// <exception cref="CueSheetLoadFailedException">The song can't be played; calling this again tries again.</exception>
    public async Task LoadAudioAsync(float initialTime)
    {
        if (songCueSheetHandler == null)
        {
            var resource = await audioEntities[0].GetAudioResource();
            var sheet = await resource.LoadCueSheetAsync();
            if (disposed.Task.IsCompleted)
            {
                sheet.Dispose();
                throw new OperationCanceledException();
            }
            songCueHandler = sheet.LoadCueHandler(SongCueName, enableAudioSyncedTimer: true);
            songCueHandler.SetCategory(SoundUtility.Category.MusicGameSong);
            songCueSheetHandler = sheet;
        }
        var song = songCueHandler!;
        song.Stop();
        await song.PrepareAsync(initialTime);
        songLength = song.CalculateCueLength();
    }

    public void StartGame()
    {
        IsStarted = isBgmPlaying = true;
        songCueHandler?.Resume();
    }

    public void PauseGame()
    {
        isBgmPlaying = false;
        songCueHandler?.Pause();
    }

    public async Task ResumeGame()
    {
        if (songCueHandler == null) return;
        await songCueHandler.ResumeAsync();
        isBgmPlaying = true;
    }

    /// <summary>Takes the song to another time. A playing one goes on there, a paused one waits there.</summary>
    public async Task ForceAdjustTime(float time)
    {
        if (songCueHandler is not { } song) return;
        song.Stop();
        await song.PrepareAsync(time);
        if (isBgmPlaying) song.Resume();
    }

    /// <summary>Seconds.</summary>
    public float GetTotalSongTime() => songLength;

    /// <summary>The seconds of the song that are heard now.</summary>
    public float GetSongTime() => songCueHandler?.GetTime() ?? 0;

    public void OnUpdate(float time) { }

    public void Pause() => PauseGame();

    public void Resume() => ResumeGame().Forget();

    public Task WaitForDispose() => disposed.Task;

    public void Dispose()
    {
        songCueSheetHandler?.Dispose();
        songCueSheetHandler = null;
        songCueHandler = null;
        disposed.TrySetResult();
    }
}
