using DaluFramework;

namespace Vemlo;

/// <summary>Takes pictures of the whole screen for the view that it belongs to.</summary>
public sealed class ScreenShotCameraView : View
{
    /// <returns>Ended when the picture is taken: nothing of what comes then is in it.</returns>
    public Task TakeScreenShot(string path, bool playSe) => ScreenShotManager.TakeWholeAsync(path);
}

/// <summary>Hands the named events of an animation to whoever owns the view.</summary>
public sealed class StringEventNotifier : Component
{
    Action<string>? onAction;

    public void Initialize(Action<string> onAction) => this.onAction = onAction;

    public void StringEvent(string name) => onAction?.Invoke(name);
}
