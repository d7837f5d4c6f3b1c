using R3;

namespace DALU2;

/// <summary>A sound that plays once. It may be stopped before it has been loaded; then it is never heard.</summary>
public sealed class AudioPlayback : IDisposable
{
    readonly Subject<Unit> playEnd = new();
    CueSheetHandler.CueHandler? cueHandler;
    CancellationTokenSource? cancellation;

    /// <summary>One event when the sound ends, then the stream ends.</summary>
    public Observable<Unit> PlayEndEvent => playEnd;

    public bool IsPlaying { get; private set; }

    internal bool WasStopped { get; private set; }

    /// <summary>The playback owns the cue and its whole sheet from now on.</summary>
    public void SetCueHandler(CueSheetHandler.CueHandler cueHandler) => this.cueHandler = cueHandler;

    public void Play()
    {
        if (cueHandler == null) return;
        cancellation = new();
        IsPlaying = true;
        cueHandler.Play(0);
        WaitForEnd(cueHandler, cancellation.Token).Forget();
    }

    public void Stop(bool callPlayEnd = false)
    {
        if (WasStopped) return;
        cueHandler?.Stop();
        End(callPlayEnd);
    }

    public void Dispose()
    {
        WasStopped = true;
        cancellation?.Cancel();
        cueHandler?.CueSheetHandler.Dispose();
        cueHandler = null;
    }

    async Task WaitForEnd(CueSheetHandler.CueHandler cue, CancellationToken token)
    {
        await cue.WaitForPlayEnd(token);
        End(isTold: true);
    }

    void End(bool isTold)
    {
        IsPlaying = false;
        Dispose();
        if (!isTold) return;
        playEnd.OnNext(Unit.Default);
        playEnd.OnCompleted();
    }
}
