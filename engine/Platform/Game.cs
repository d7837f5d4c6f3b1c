using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The running program: one window, one loop.</summary>
public static class Game
{
    /// <summary>What takes longer was loading. The player didn't see it, so movements go on from where they were.</summary>
    const float LongestStep = .1f;
    /// <summary>A system that ends the game doesn't wait any longer.</summary>
    static readonly TimeSpan TimeToEnd = TimeSpan.FromSeconds(4);
    static FrameClock? clock;
    static bool isQuitting;

    /// <summary>The game's window; none in tests and tools that draw nothing.</summary>
    public static Window? Window { get; private set; }

    /// <summary>A build for its makers: faults are loud, changed files are read again.</summary>
    public static bool IsDevelopment =>
#if DEBUG
        true;
#else
        false;
#endif

    /// <summary>Raised once before the window closes; what has to be kept is written here.</summary>
    public static event Action? Ending;

    /// <summary>Frames a second at most.</summary>
    public static int TargetFrameRate { get; set => field = Math.Max(value, 1); } = Time.FrameRate;

    /// <summary>Frames a second when none is late: a slow screen shows fewer than wanted.</summary>
    public static float ExpectedFrameRate => clock?.Pace.Rate ?? TargetFrameRate;

    public static void Quit() => isQuitting = true;

    /// <summary>Gives tests and tools a window without running the loop, or takes it away again.</summary>
    public static void Open(Window? window) => (Window, clock) = (window, null);

    /// <summary>Runs frames until the window is closed, at most <see cref="TargetFrameRate"/> a second.</summary>
    /// <param name="start">Called in the first frame.</param>
    public static void Run(Window window, Action start)
    {
        Window = window;
        Loop.Begin();
        Loop.Post(start);
        // A session that ends leaves the game the time to write what it keeps.
        using var onTerminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
        using var onInterrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
        using var desktopWatch = new Timer(_ => { if (window.HasLostDesktop) EndInAnyCase(); }, null, 1000, 1000);
        long last = Stopwatch.GetTimestamp();
        clock = new(window);
        while (!isQuitting && !window.IsClosing)
        {
            window.ReadEvents();
            // The first picture of a new size takes longer than others.
            if (window.HasNewFrame && !window.IsMinimised) Screen.Cover(window);
            long now = Stopwatch.GetTimestamp();
            float passed = (float)Stopwatch.GetElapsedTime(last, now).TotalSeconds;
            last = now;
            float step = MathF.Min(passed, LongestStep);
            Loop.Step(step, passed - step);
            Sound.IsSilent = window.IsMinimised;
            if (!window.IsMinimised) window.Show();
            // The player's first sight of the game is a picture, not an empty window.
            if (Time.Frame == 1) window.Appear();
            clock.Wait();
        }
        try
        {
            Ending?.Invoke();
        }
        finally
        {
            Preferences.Flush();
            if (window.HasLostDesktop) EndInAnyCase();
        }
    }

    static void End(PosixSignalContext signal)
    {
        signal.Cancel = true;
        EndInAnyCase();
    }

    /// <summary>
    /// Ends the game in order, and without its own thread when that is caught in the desktop's code: a game that hangs would keep the
    /// player from starting it again.
    /// </summary>
    static async void EndInAnyCase()
    {
        Quit();
        await Task.Delay(TimeToEnd).ConfigureAwait(false);
        try
        {
            Preferences.Flush();
        }
        finally
        {
            Environment.Exit(0);
        }
    }
}
