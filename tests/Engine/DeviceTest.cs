using Tests.Engine.Graphics;

namespace Tests.Engine;

/// <summary>Begins each test on a device that has never seen the game.</summary>
public abstract class DeviceTest : IDisposable
{
    protected DeviceTest()
    {
        HiddenWindow.Take();
        ProgramStart.Return();
        Folder = Directory.CreateTempSubdirectory("vemlo").FullName;
        DataFolder.MoveTo(Folder);
        Preferences.Reload();
    }

    protected string Folder { get; }

    public virtual void Dispose()
    {
        // Nothing may write into a folder that is gone.
        Preferences.Reload();
        Directory.Delete(Folder, recursive: true);
        HiddenWindow.Leave();
        GC.SuppressFinalize(this);
    }
}
