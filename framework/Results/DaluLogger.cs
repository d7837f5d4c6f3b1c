namespace DaluFramework;

/// <summary>
/// Takes what screens report and keeps none of it: such texts may hold the player's own data. Faults that makers need to see go to the
/// engine's log where they happen.
/// </summary>
public static class DaluLogger
{
    public static void Log(string text) { }

    public static void LogError(object? message) { }

    public static void LogWarning(string format, params object?[] args) { }
}
