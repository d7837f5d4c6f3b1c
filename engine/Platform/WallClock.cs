namespace Engine;

/// <summary>The date and time on the player's wall. Frames have their own clock, <see cref="Time"/>.</summary>
public static class WallClock
{
    /// <summary>Milliseconds.</summary>
    const int BetweenLooksAtZone = 2000;

    static Func<DateTime> source = Read;
    static long nextLook;

    /// <summary>Local time.</summary>
    public static DateTime Now => DateTime.SpecifyKind(source(), DateTimeKind.Local);

    /// <summary>For tests and tools: another clock, or null for the real one.</summary>
    public static void Set(Func<DateTime>? clock) => source = clock ?? Read;

    /// <summary>Laptops travel, and the system tells its new time zone only to those who ask anew.</summary>
    static DateTime Read()
    {
        if (Environment.TickCount64 >= nextLook)
        {
            nextLook = Environment.TickCount64 + BetweenLooksAtZone;
            TimeZoneInfo.ClearCachedData();
        }
        return DateTime.Now;
    }
}
