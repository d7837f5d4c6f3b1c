using DaluFramework;

namespace Vemlo;

/// <summary>Takes pictures of the whole screen for the view that it belongs to.</summary>
public sealed class ScreenShotCameraView : View
{
    /// <returns>Ended when the picture is taken: nothing of what comes then is in it.</returns>
    public Task TakeScreenShot(string path, bool playSe) => ScreenShotManager.TakeWholeAsync(path);
}
