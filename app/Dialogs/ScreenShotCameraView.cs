using DaluFramework;
using Engine;

namespace Vemlo;

/// <summary>Keeps the next finished picture of the whole screen as a file.</summary>
public sealed class ScreenShotCameraView : View
{
    string? screenShotSavedPath;

    /// <summary>A file of that name appears only when it is complete; the one from before is gone at once.</summary>
    public void TakeScreenShot(string path, bool playSe)
    {
        File.Delete(path);
        screenShotSavedPath = path;
    }

    /// <summary>Nothing is waiting to be taken.</summary>
    public bool IsDone => screenShotSavedPath == null;

    protected override void OnEnabled() => Camera.Rendered += OnRendered;

    protected override void OnDisabled() => Camera.Rendered -= OnRendered;

    void OnRendered(Camera camera)
    {
        if (screenShotSavedPath is not { } path || camera.Object != Object) return;
        screenShotSavedPath = null;
        try
        {
            SafeFile.Write(path, Screen.Capture().ToPng());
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
