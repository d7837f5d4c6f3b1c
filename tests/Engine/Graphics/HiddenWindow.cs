namespace Tests.Engine.Graphics;

/// <summary>
/// Every test has it, as the game would, whether it draws or not: what a stage looks like follows from the graphics card, and the engine only tells the
/// card what has changed since the last test.
/// </summary>
static class HiddenWindow
{
    static Window? window;

    public static Window Open() => window ??= new("Test", 640, 360);

    public static void Take() => Open().IsDrawnHere = true;

    public static void Leave()
    {
        if (window != null) window.IsDrawnHere = false;
    }
}
