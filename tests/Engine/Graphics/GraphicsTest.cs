namespace Tests.Engine.Graphics;

/// <summary>Begins each test with an empty world and a hidden window to draw in.</summary>
public abstract class GraphicsTest : WorldTest, IDisposable
{
    protected GraphicsTest() => Game.Open(HiddenWindow.Open());

    public new void Dispose()
    {
        base.Dispose();
        Game.Open(null);
    }

    /// <summary>
    /// Loads what pictures are compared of. Beams and dust drift by the clock, which begins anew each hour: they are where they were the last time, whatever
    /// ran before and however long it takes to load.
    /// </summary>
    protected static async Task<T> LoadAtFullHour<T>(Func<Task<T>> load)
    {
        Loop.Step((float)(3600 - Time.Now % 3600));
        var loading = load();
        while (!loading.IsCompleted) Loop.Step(0);
        return await loading;
    }

    /// <summary>Two colours as seen on screen, compared as bytes.</summary>
    protected static void AssertColor(Color expected, Vector4 pixel, int tolerance = 1)
    {
        var difference = Vector4.Abs(expected.Vector - pixel) * 255;
        Xunit.Assert.True(MathF.Max(MathF.Max(difference.X, difference.Y), difference.Z) <= tolerance + .01f,
            $"Expected {expected.Vector * 255}, was {pixel * 255}.");
    }
}
