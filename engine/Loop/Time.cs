namespace Engine;

/// <summary>The clock of frames. It stands still within a frame.</summary>
public static class Time
{
    /// <summary>The rate that the game is made for: texts and old movements count frames.</summary>
    public const int FrameRate = 60;

    public const float FixedStep = .02f;

    /// <summary>Seconds since the last frame; the game counts a tenth at most.</summary>
    public static float Delta { get; private set; }

    /// <summary>Seconds since the last frame that the game doesn't count, because something was loading. Only what waits for a clock asks.</summary>
    public static float Lost { get; private set; }

    /// <summary>Seconds since the start.</summary>
    public static double Now { get; private set; }

    public static int Frame { get; private set; }

    /// <summary>How fast game time runs; it scales <see cref="Delta"/> and <see cref="Now"/>.</summary>
    public static float Scale { get; set; } = 1;

    internal static void Advance(float seconds, float lost)
    {
        (Delta, Lost) = (seconds * Scale, lost);
        Now += Delta;
        Frame++;
    }
}
