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
            if (path?.Contains('_') == true) voiceEntities.TryAdd(path, VoicePathResolver.GetVoiceEntity(path));
            else throw new ArgumentException($"\"{path}\" is no voice file.");
    }

    public IReadOnlyCollection<AudioEntity> AllAudioEntities => voiceEntities.Values;

    public IReadOnlyCollection<CueSheetHandler.CueHandler> AllCueHandlers => voiceCueHandlers.Values;

    public bool IsPlaying => voiceCueHandlers.Values.Any(cue => cue.IsPlaying());

    /// <summary>Bytes that aren't on this machine yet.</summary>
    public long GetDownloadSize() => AudioResourceManager.Instance!.GetDownloadSize(AllAudioEntities);

    public Task Download(IProgress<float>? progress = null) => AudioResourceManager.Instance!.Download(AllAudioEntities, progress);

    /// <summary>All at once: a training has dozens of lines.</summary>
    public Task LoadAudioAsync() => Task.WhenAll(voiceEntities.Select(line => LoadAsync(line.Key, line.Value)));

    async Task LoadAsync(string path, AudioEntity entity)
    {
        var sheet = await (await entity.GetAudioResource()).LoadCueSheetAsync();
        sheets.Add(sheet);
        var cue = voiceCueHandlers[path] = sheet.LoadCueHandler();
        if (category != null) cue.SetCategory(category);
    }

    /// <summary>Fetches what is missing and gets everything ready.</summary>
    public async Task PrepareAsync()
    {
        if (GetDownloadSize() > 0) await Download();
        await LoadAudioAsync();
    }

    /// <summary>Says a line from its start; the one that was being said ends.</summary>
    /// <returns>Null when there is no such line.</returns>
    public CueSheetHandler.CueHandler? Play(string? audioPath)
    {
        if (audioPath == null || !voiceCueHandlers.TryGetValue(audioPath, out var cue)) return null;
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
            if (cue.IsPlaying() && cue.GetTime() > 0) Engine.Tasks.Forget(cue.ResumeAsync());
    }

    public void Dispose()
    {
        foreach (var sheet in sheets) sheet.Dispose();
        sheets.Clear();
        voiceCueHandlers.Clear();
    }
}
