using DaluFramework;
using Engine;
using SkiaSharp;

namespace Vemlo;

/// <summary>Keeps the next finished picture of the whole screen as a file.</summary>
public sealed class ScreenShotCameraView : View
{
    /// <summary>A file of that name appears only when it is complete; the one from before is gone at once.</summary>
    /// <returns>Ended when the picture is taken: nothing of what comes then is in it.</returns>
    public Task TakeScreenShot(string path, bool playSe)
    {
        File.Delete(path);
        return KeepNextPicture(path);
    }

    static async Task KeepNextPicture(string path)
    {
        // What was changed in this frame is seen in the next.
        await Frames.Next();
        if (Game.Window is not { Width: > 0 }) return;
        var picture = Screen.Capture();
        // Packing it takes longer than a frame.
        Task.Run(() => Write(picture, path)).Forget();
    }

    static void Write(SKBitmap picture, string path)
    {
        try
        {
            using (picture) SafeFile.Write(path, picture.ToPng());
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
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
