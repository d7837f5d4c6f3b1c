using System.Diagnostics;

namespace Engine;

/// <summary>Lets each frame begin in time.</summary>
sealed class FrameClock(Window window)
{
    /// <summary>Frames. After a late one, some may come early.</summary>
    const int Patience = 30;

    /// <summary>Frames a second of a minimised game, which may stay so for hours: enough for what loads, and for sounds that fade.</summary>
    const float RateUnseen = 20;

    long due = Stopwatch.GetTimestamp();
    (float Screen, int Wanted) rates;
    int earlyFrames;

    public Pace Pace { get; private set; }

    /// <summary>Waits until the next frame may begin, if the screen hasn't made the game wait long enough.</summary>
    public void Wait()
    {
        if (rates != (window.ScreenRate, Game.TargetFrameRate)) Choose();
        long now = Stopwatch.GetTimestamp(), step = (long)(Stopwatch.Frequency / (window.IsMinimised ? RateUnseen : Pace.Limit));
        due = Math.Max(due + step, now - step);
        // A minimised window shows nothing, so the screen can't make the game wait.
        earlyFrames = due > now && !window.IsMinimised ? earlyFrames + 1 : 0;
        // This driver doesn't keep the interval, or was told not to wait for the screen at all.
        if (earlyFrames > Patience) Pace = Pace with { Limit = rates.Wanted };
        WaitUntil(due);
    }

    void Choose()
    {
        rates = (window.ScreenRate, Game.TargetFrameRate);
        Pace = Pace.For(rates.Screen, rates.Wanted);
        window.SwapInterval = Pace.SwapInterval;
    }

    /// <summary>Sleeps while there is time, then looks at the clock: sleeping alone wakes up to a millisecond late.</summary>
    static void WaitUntil(long due)
    {
        while (true)
        {
            double left = Stopwatch.GetElapsedTime(Stopwatch.GetTimestamp(), due).TotalMilliseconds;
            if (left <= 0) return;
            if (left > 1.5) Thread.Sleep((int)(left - 1)); else Thread.SpinWait(50);
        }
    }
}
