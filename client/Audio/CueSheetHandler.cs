namespace DALU2;

/// <summary>One hold on a sound bank, with all cues that were taken through it.</summary>
public sealed partial class CueSheetHandler(AudioResource audioResource, bool loadSwbOnMemory = false) : IDisposable
{
    readonly List<CueHandler> cueHandlers = [];
    SoundBank? bank;

    public AudioResource Resource { get; } = audioResource;

    public bool IsLoaded { get; private set; }

    /// <exception cref="CueSheetLoadFailedException">A downloaded file that can't be read is deleted, so that it is fetched anew.</exception>
    public async Task LoadAsync()
    {
        if (IsLoaded) return;
        var loading = bank ??= SoundBank.Register(Resource.CueSheetName, Resource.SCBPath, Resource.SWBPath, loadSwbOnMemory);
        try
        {
            await loading;
            IsLoaded = bank == loading;
        }
        catch
        {
            bank = null;
            DeleteIfCached(Resource.SCBPath);
            DeleteIfCached(Resource.SWBPath);
            throw;
        }
    }

    /// <summary>A new player for a cue; without a name for the first one.</summary>
    /// <exception cref="KeyNotFoundException">The bank has no such cue.</exception>
    public CueHandler LoadCueHandler(string? cueName = null, bool enableAudioSyncedTimer = false, bool useLowLatencyVoicePool = false)
    {
        var cue = new CueHandler(this, cueName, enableAudioSyncedTimer, useLowLatencyVoicePool);
        cueHandlers.Add(cue);
        return cue;
    }

    public void StopAllSound()
    {
        foreach (var cue in cueHandlers) cue.Stop();
    }

    public void Dispose()
    {
        foreach (var cue in cueHandlers) cue.Dispose();
        cueHandlers.Clear();
        bank?.Release();
        bank = null;
        IsLoaded = false;
    }

    static void DeleteIfCached(string? path)
    {
        if (!string.IsNullOrEmpty(path) && Path.IsPathRooted(path) && FileDownloader.IsValidCachePath(path)) SafeFile.TryDelete(path);
    }
}
