namespace DALU2;

/// <summary>Follows a wish: one piece of music at a time, which fades out when the next one has been loaded.</summary>
public abstract class LoopingBgmHandler : IBgmHandler
{
    const float FadeDuration = .5f;
    Wish? wish;
    Music? current;
    CancellationTokenSource stop = new();

    /// <summary>The last wish can't be had, and nothing else plays.</summary>
    public event Action? FellSilent;

    /// <summary>The piece that was asked for last; null after a stop.</summary>
    protected string? CurrentName => wish?.Name;

    public bool IsLoading { get; private set; }

    public float CurrentBgmVolume => current?.Cue.GetVolume() ?? 0;

    /// <summary>What goes on playing unless another wish comes.</summary>
    Wish? Playing => current is { End: null } ? current.Wish : null;

    protected abstract IAudioEntity EntityOf(string name);

    /// <summary>The piece itself, before anything of it is heard.</summary>
    protected abstract CueSheetHandler.CueHandler LoadCue(CueSheetHandler sheet);

    /// <summary>The piece is ready and its turn has come.</summary>
    /// <param name="fading">Cancelled when it begins to fade out.</param>
    protected virtual void Begin(CueSheetHandler.CueHandler cue, CancellationToken fading) => cue.Resume();

    /// <param name="onLoadFinished">Called once when the piece begins, or when it turns out that it can't. A wish that gives way to a later one
    /// before its load begins is never heard of again.</param>
    /// <param name="isReplayed">Begins again what is playing already.</param>
    protected void Switch(string? name, Action? onLoadFinished, bool isReplayed)
    {
        if (name == CurrentName && !isReplayed) return;
        if (name == null)
        {
            StopCurrentBgm();
            return;
        }
        wish = new(name, onLoadFinished, isReplayed);
        if (!IsLoading) Follow().Forget();
    }

    public void StopCurrentBgm()
    {
        wish = null;
        stop.Cancel();
        stop = new();
        FadeOut().Forget();
    }

    public void SetCurrentBgmVolume(float volume, bool withFade)
    {
        if (current?.Cue is not { } cue) return;
        if (withFade) Tween.Run(null, cue.GetVolume(), volume, FadeDuration, Ease.OutQuad, value => cue.SetVolume(value, updateAll: true));
        else cue.SetVolume(volume, updateAll: true);
    }

    public void Pause() => current?.Cue.Pause();

    public void Resume() => current?.Cue.ResumeAsync().Forget();

    public void Dispose() => StopCurrentBgm();

    async Task Follow()
    {
        IsLoading = true;
        try
        {
            while (wish is { } next && next != Playing)
            {
                try
                {
                    await Play(next, stop.Token);
                }
                catch (OperationCanceledException) { }
                catch (Exception e)
                {
                    Log.Error($"\"{next.Name}\" can't be played.", e);
                    // What can't be had isn't wanted any more: asking for it again tries again.
                    if (wish == next) wish = Playing;
                    if (wish == null) FellSilent?.Invoke();
                }
                next.OnLoadFinished?.Invoke();
            }
        }
        finally
        {
            IsLoading = false;
        }
    }

    async Task Play(Wish next, CancellationToken stopped)
    {
        if (next.Name == Playing?.Name && !next.IsReplayed)
        {
            // The player has changed his mind twice, and it plays already.
            current = current! with { Wish = next };
            return;
        }
        var resource = await EntityOf(next.Name).GetAudioResource();
        stopped.ThrowIfCancellationRequested();
        var sheet = await resource.LoadCueSheetAsync();
        try
        {
            var cue = LoadCue(sheet);
            await cue.PrepareAsync(0);
            stopped.ThrowIfCancellationRequested();
            await FadeOut();
            stopped.ThrowIfCancellationRequested();
            current = new(next, sheet, cue);
            Begin(cue, current.Fading.Token);
        }
        catch
        {
            sheet.Dispose();
            throw;
        }
    }

    /// <summary>Each piece fades once; whatever begins meanwhile is left alone.</summary>
    Task FadeOut() => current == null ? Task.CompletedTask : current.End ??= FadeOut(current);

    async Task FadeOut(Music music)
    {
        music.Fading.Cancel();
        await Tween.Run(null, music.Cue.GetVolume(), 0, FadeDuration, Ease.OutQuad, value => music.Cue.SetVolume(value, updateAll: true));
        music.Sheet.Dispose();
        if (current == music) current = null;
    }

    sealed class Wish(string name, Action? onLoadFinished, bool isReplayed)
    {
        public string Name => name;

        public Action? OnLoadFinished => onLoadFinished;

        public bool IsReplayed => isReplayed;
    }

    sealed record Music(Wish Wish, CueSheetHandler Sheet, CueSheetHandler.CueHandler Cue)
    {
        public Task? End { get; set; }

        public CancellationTokenSource Fading { get; } = new();
    }
}
