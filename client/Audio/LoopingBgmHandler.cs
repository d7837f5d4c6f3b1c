namespace DALU2;

/// <summary>One piece of music at a time. The old one fades out when the new one has been loaded, and of several wishes the latest counts.</summary>
public abstract class LoopingBgmHandler : IBgmHandler
{
    const float FadeDuration = .5f;
    Music? current;
    CancellationTokenSource? cancellation;

    /// <summary>The piece that was asked for last; null after a stop.</summary>
    protected string? CurrentName { get; private set; }

    public bool IsLoading { get; private set; }

    public float CurrentBgmVolume => current?.Cue.GetVolume() ?? 0;

    protected abstract IAudioEntity EntityOf(string name);

    /// <summary>The piece itself, before anything of it is heard.</summary>
    protected abstract CueSheetHandler.CueHandler LoadCue(CueSheetHandler sheet);

    /// <summary>The piece is ready and its turn has come.</summary>
    /// <param name="fading">Cancelled when it begins to fade out.</param>
    protected virtual void Begin(CueSheetHandler.CueHandler cue, CancellationToken fading) => cue.Resume();

    /// <param name="onLoadFinished">Called once when the piece begins, or when it turns out that it can't.</param>
    /// <param name="isReplayed">Begins again what is playing already.</param>
    protected void Switch(string? name, Action? onLoadFinished, bool isReplayed)
    {
        if (name == CurrentName && !isReplayed) return;
        if (name == null)
        {
            StopCurrentBgm();
            return;
        }
        CurrentName = name;
        // A switch that is under way looks at the name when it ends.
        if (!IsLoading) Load(name, onLoadFinished).Forget();
    }

    public void StopCurrentBgm()
    {
        cancellation?.Cancel();
        CurrentName = null;
        FadeOut().Forget();
    }

    public void SetCurrentBgmVolume(float volume, bool withFade)
    {
        if (current?.Cue is not { } cue) return;
        if (withFade) Tween.Run(null, cue.GetVolume(), volume, FadeDuration, Ease.OutQuad, value => cue.SetVolume(value, true));
        else cue.SetVolume(volume, true);
    }

    public void Pause() => current?.Cue.Pause();

    public void Resume() => current?.Cue.ResumeAsync().Forget();

    public void Dispose() => StopCurrentBgm();

    /// <summary>What goes on playing unless somebody asks for something else.</summary>
    string? Playing => current is { End: null } ? current.Name : null;

    async Task Load(string name, Action? onLoadFinished)
    {
        IsLoading = true;
        cancellation = new();
        var token = cancellation.Token;
        CueSheetHandler? sheet = null;
        try
        {
            var resource = await EntityOf(name).GetAudioResource();
            token.ThrowIfCancellationRequested();
            sheet = await resource.LoadCueSheetAsync();
            var cue = LoadCue(sheet);
            await cue.PrepareAsync(0);
            token.ThrowIfCancellationRequested();
            await FadeOut();
            token.ThrowIfCancellationRequested();
            current = new(name, sheet, cue);
            Begin(cue, current.Fading.Token);
        }
        catch
        {
            sheet?.Dispose();
            // What can't be had isn't wanted any more: asking for it again tries again. After a stop it may be wanted again already.
            if (CurrentName == name && !token.IsCancellationRequested) CurrentName = Playing;
            throw;
        }
        finally
        {
            cancellation = null;
            IsLoading = false;
            if (CurrentName is { } latest && latest != Playing) Load(latest, null).Forget();
            onLoadFinished?.Invoke();
        }
    }

    /// <summary>Each piece fades once; whatever begins meanwhile is left alone.</summary>
    Task FadeOut() => current == null ? Task.CompletedTask : current.End ??= FadeOut(current);

    async Task FadeOut(Music music)
    {
        music.Fading.Cancel();
        await Tween.Run(null, music.Cue.GetVolume(), 0, FadeDuration, Ease.OutQuad, value => music.Cue.SetVolume(value, true));
        music.Sheet.Dispose();
        if (current == music) current = null;
    }

    sealed record Music(string Name, CueSheetHandler Sheet, CueSheetHandler.CueHandler Cue)
    {
        public Task? End { get; set; }

        public CancellationTokenSource Fading { get; } = new();
    }
}
