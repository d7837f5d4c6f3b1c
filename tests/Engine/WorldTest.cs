using Tests.Engine.Graphics;

namespace Tests.Engine;

/// <summary>Begins each test with an empty world whose frames it steps itself, and in which chance always falls out alike.</summary>
public abstract class WorldTest : IDisposable
{
    protected WorldTest()
    {
        HiddenWindow.Take();
        Loop.Begin();
        ProgramStart.Return();
    }

    public void Dispose()
    {
        ProgramStart.EmptyWorld();
        Chance.Seed(null);
        HiddenWindow.Leave();
        GC.SuppressFinalize(this);
    }

    protected static void Run(double seconds)
    {
        for (int i = 0; i < Math.Round(seconds * 60); i++) Loop.Step();
    }
}
