namespace DALU2;

/// <summary>What plays the music at the moment. Its disposal silences it.</summary>
public interface IBgmHandler : IDisposable
{
    void Pause();

    void Resume();
}

/// <summary>There is one music at a time: a new handler silences the one before.</summary>
public sealed class BgmHandlerSwitcher
{
    public static BgmHandlerSwitcher Instance { get; } = new();

    public IBgmHandler? CurrentBgmHandler { get; private set; }

    /// <param name="bgmHandler">Null for silence.</param>
    public void SwitchBgmHandler(IBgmHandler? bgmHandler)
    {
        if (ReferenceEquals(bgmHandler, CurrentBgmHandler)) return;
        CurrentBgmHandler?.Dispose();
        CurrentBgmHandler = bgmHandler;
    }

    /// <summary>The current handler when it is of this kind, otherwise a new one in its place.</summary>
    public T SwitchBgmHandler<T>() where T : IBgmHandler, new()
    {
        if (CurrentBgmHandler is T current) return current;
        var handler = new T();
        SwitchBgmHandler(handler);
        return handler;
    }
}
