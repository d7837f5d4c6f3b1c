namespace Vemlo;

/// <summary>The lines that may be said on a screen. One is said at a time, and the instructor's mouth follows it.</summary>
public sealed class TalkVoiceHandler : IDisposable
{
    readonly VemloLipSyncher lipSyncher;
    readonly Dictionary<string, AudioEntity> voiceEntities = [];
    readonly Dictionary<string, CueSheetHandler.CueHandler> voiceCueHandlers = [];
    readonly List<CueSheetHandler> sheets = [];
    readonly string? category;

    /// <param name="audioPaths">Names of voice files; the same line may come twice.</param>
    /// <param name="category">The kind of sound whose loudness counts, when it isn't that of all voices.</param>
    /// <exception cref="ArgumentException">A name belongs to no folder.</exception>
    public TalkVoiceHandler(IEnumerable<string?> audioPaths, VemloLipSyncher lipSyncher, string? category = null)
    {
        (this.lipSyncher, this.category) = (lipSyncher, category);
        foreach (string? path in audioPaths)
        {
            if (path?.Contains('_') != true) throw new ArgumentException($"\"{path}\" is no voice file.");
            foreach (string line in (string[])[path, VoicePathResolver.SilenceOf(path)]) voiceEntities.TryAdd(line, VoicePathResolver.GetVoiceEntity(line));
        }
    }

    public IReadOnlyCollection<AudioEntity> AllAudioEntities => voiceEntities.Values;

    public IReadOnlyCollection<CueSheetHandler.CueHandler> AllCueHandlers => voiceCueHandlers.Values;

    public bool IsPlaying => voiceCueHandlers.Values.Any(cue => cue.IsPlaying());

    /// <summary>Bytes that aren't on this machine yet.</summary>
    public long GetDownloadSize() => AudioResourceManager.Instance!.GetDownloadSize(AllAudioEntities);

    public Task Download(IProgress<float>? progress = null) => AudioResourceManager.Instance!.Download(AllAudioEntities, progress);

    async Task LoadAsync(string path, AudioEntity entity)
    {
        try
        {
            var sheet = await (await entity.GetAudioResource()).LoadCueSheetAsync();
            sheets.Add(sheet);
            var cue = voiceCueHandlers[path] = sheet.LoadCueHandler();
            if (category != null) cue.SetCategory(category);
        }
        catch (FileDownloadFailedException)
        {
            // The instructor's silence stands in for it.
        }
    }

    /// <summary>
    /// Fetches what is missing and gets everything ready. A line that can't be had is silent, but can still be read: it keeps nobody from his training.
    /// </summary>
    public async Task PrepareAsync()
    {
        var sounds = AudioResourceManager.Instance!;
        // The host may have the words of another version of the game.
        foreach (var (path, line) in voiceEntities)
            if (!sounds.Has(line)) voiceEntities.Remove(path);
        IEnumerable<KeyValuePair<string, AudioEntity>> lines = voiceEntities;
        try
        {
            if (GetDownloadSize() > 0) await Download();
        }
        catch (FileDownloadFailedException e)
        {
            Log.Warning($"Some lines are silent: {e.Message}");
            // Nobody waits once more, for each line, for a host that doesn't answer.
            if (e.InnerException is TimeoutException) lines = lines.Where(line => sounds.IsHere(line.Value));
        }
        // All at once: a training has dozens of lines.
        await Task.WhenAll(lines.Select(line => LoadAsync(line.Key, line.Value)));
    }

    /// <summary>Says a line from its start; the one that was being said ends.</summary>
    /// <returns>Null when there is nothing to wait for.</returns>
    public CueSheetHandler.CueHandler? Play(string? audioPath)
    {
        if (string.IsNullOrEmpty(audioPath)) return null;
        var cue = voiceCueHandlers.GetValueOrDefault(audioPath) ?? voiceCueHandlers.GetValueOrDefault(VoicePathResolver.SilenceOf(audioPath));
        if (cue == null) return null;
        lipSyncher.ChangeAudioSource(cue.Player);
        cue.Play(0);
        return cue;
    }

    /// <returns>Seconds; 0 when there is no such line.</returns>
    public float LengthOf(string audioPath) => (float)(voiceCueHandlers.GetValueOrDefault(audioPath)?.Player?.Cue?.Length ?? 0);

    public void Pause()
    {
        foreach (var cue in voiceCueHandlers.Values) cue.Pause();
    }

    public void Resume()
    {
        foreach (var cue in voiceCueHandlers.Values)
            // Also one of which nothing had been heard yet.
            if (cue.IsPlaying()) Engine.Tasks.Forget(cue.ResumeAsync());
    }

    public void Dispose()
    {
        foreach (var sheet in sheets) sheet.Dispose();
        sheets.Clear();
        voiceCueHandlers.Clear();
    }
}
