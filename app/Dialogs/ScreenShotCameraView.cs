using DaluFramework;
using Engine;

namespace Vemlo;

/// <summary>Keeps the next finished picture of the whole screen as a file.</summary>
public sealed class ScreenShotCameraView : View
{
    /// <summary>A file of that name appears only when it is complete; the one from before is gone at once.</summary>
    public void TakeScreenShot(string path, bool playSe)
    {
        File.Delete(path);
        KeepNextPicture(path).Forget();
    }

    static async Task KeepNextPicture(string path)
    {
        // What was changed in this frame is seen in the next.
        await Frames.Next();
        if (Game.Window == null) return;
        try
        {
            using var picture = Screen.Capture();
            SafeFile.Write(path, picture.ToPng());
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidOperationException)
        {
            Log.Error($"The picture \"{path}\" could not be kept.", e);
        }
    }
}

/// <summary>Hands the named events of an animation to whoever owns the view.</summary>
public sealed class StringEventNotifier : Component
{
    Action<string>? onAction;

    public void Initialize(Action<string> onAction) => this.onAction = onAction;

    public void StringEvent(string name) => onAction?.Invoke(name);
}
