using Engine;
using Tests.Engine.Graphics;

namespace Tests.Engine;

/// <summary>Begins each test with an empty world whose frames it steps itself, and in which chance always falls out alike.</summary>
public abstract class WorldTest : IDisposable
{
    protected WorldTest()
    {
        HiddenWindow.Take();
        Loop.Begin();
        Clear();
        Chance.Seed(1);
    }

    public void Dispose()
    {
        Clear();
        Chance.Seed(null);
        HiddenWindow.Leave();
        GC.SuppressFinalize(this);
    }

    protected static void Run(double seconds)
    {
        for (int i = 0; i < Math.Round(seconds * 60); i++) Loop.Step();
    }

    static void Clear()
    {
        foreach (var scene in Scene.All.ToArray()) scene.Unload();
        foreach (var root in Scene.Lasting.Roots.ToArray()) root.DestroyNow();
        Shader.Globals.Clear();
        Shader.GlobalKeywords.Replace();
        Renderer.DrawsCoarsely = false;
        Loop.Step();
    }
}
