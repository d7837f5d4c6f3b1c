namespace Tests.Engine.Graphics;

/// <summary>
/// Made for the first test that draws. From then on other tests may change pictures of that time, too, and what they tell the graphics card must
/// arrive, as the engine only sends differences: so each of them takes the window along to its thread.
/// </summary>
static class HiddenWindow
{
    static Window? window;

    public static Window Open() => window ??= new("Test", 640, 360);

    public static void Take()
    {
        if (window != null) window.IsDrawnHere = true;
    }

    public static void Leave()
    {
        if (window != null) window.IsDrawnHere = false;
    }
}
