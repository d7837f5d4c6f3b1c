namespace Engine;

/// <summary>The date and time on the player's wall. Frames have their own clock, <see cref="Time"/>.</summary>
public static class WallClock
{
    /// <summary>Milliseconds.</summary>
    const int BetweenLooksAtZone = 2000;

    static Func<DateTime> source = Read;
    static TimeZoneInfo zone = TimeZoneInfo.Local;
    static long nextLook;

    /// <summary>Local time.</summary>
    public static DateTime Now => DateTime.SpecifyKind(source(), DateTimeKind.Local);

    /// <summary>For tests and tools: another clock, or null for the real one.</summary>
    public static void Set(Func<DateTime>? clock) => source = clock ?? Read;

    /// <summary>
    /// Laptops travel, and the system tells its new time zone only to those who ask anew. That can take longer than a frame, so the game doesn't wait
    /// for it: on a Mac, and wherever the system has just a copy of the zone's file, .NET compares that with hundreds of others to learn its name.
    /// </summary>
    static DateTime Read()
    {
        if (Environment.TickCount64 >= nextLook)
        {
            nextLook = long.MaxValue;
            Task.Run(static () =>
            {
                TimeZoneInfo.ClearCachedData();
                zone = TimeZoneInfo.Local;
                nextLook = Environment.TickCount64 + BetweenLooksAtZone;
            });
        }
        return TimeZoneInfo.ConvertTimeFromUtc(DateTime.UtcNow, zone);
    }
}
