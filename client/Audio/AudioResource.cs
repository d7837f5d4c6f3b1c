namespace DALU2;

/// <summary>A sound bank whose files are here.</summary>
/// <param name="CueSheetName">Under this name it is registered while anybody uses it.</param>
/// <param name="SCBPath">The name of a shipped asset, or the full path of a downloaded file.</param>
/// <param name="SWBPath">The same of its wave bank; null or empty when it has none.</param>
public readonly record struct AudioResource(string CueSheetName, string SCBPath, string? SWBPath)
{
    /// <summary>The caller owns the sheet.</summary>
    /// <exception cref="CueSheetLoadFailedException">The files are damaged or missing.</exception>
    public async Task<CueSheetHandler> LoadCueSheetAsync(bool loadSwbOnMemory = false)
    {
        var sheet = new CueSheetHandler(this, loadSwbOnMemory);
        await sheet.LoadAsync();
        return sheet;
    }

    /// <summary>Ends when the cue has ended. Nothing of it remains, also when the wait is cancelled.</summary>
    public async Task PlayCueOnceAsync(string? cueName, CancellationToken token = default)
    {
        using var sheet = await LoadCueSheetAsync();
        token.ThrowIfCancellationRequested();
        var cue = sheet.LoadCueHandler(cueName);
        cue.Play(0);
        await cue.WaitForPlayEnd(token);
    }

    public AudioPlayback PlayCueOnce(string? cueName)
    {
        var playback = new AudioPlayback();
        PlayCueOnce(playback, cueName).Forget();
        return playback;
    }

    internal async Task PlayCueOnce(AudioPlayback playback, string? cueName)
    {
        var sheet = await LoadCueSheetAsync();
        if (playback.WasStopped)
        {
            sheet.Dispose();
            return;
        }
        try
        {
            playback.SetCueHandler(sheet.LoadCueHandler(cueName));
        }
        catch
        {
            sheet.Dispose();
            throw;
        }
        playback.Play();
    }
}
