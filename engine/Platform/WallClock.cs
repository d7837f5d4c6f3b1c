namespace Engine;

/// <summary>The date and time on the player's wall. Frames have their own clock, <see cref="Time"/>.</summary>
public static class WallClock
{
    static Func<DateTime> source = static () => DateTime.Now;

    /// <summary>Local time.</summary>
    public static DateTime Now => DateTime.SpecifyKind(source(), DateTimeKind.Local);

    /// <summary>For tests and tools: another clock, or null for the real one.</summary>
    public static void Set(Func<DateTime>? clock) => source = clock ?? (static () => DateTime.Now);
}
