namespace Vemlo;

/// <summary>Takes pictures of the whole screen for the view that it belongs to.</summary>
public sealed class ScreenShotCameraView : View
{
    /// <param name="playSe">The shutter is heard.</param>
    /// <returns>Ended when the picture is taken: nothing of what comes then is in it.</returns>
    public async Task TakeScreenShot(string path, bool playSe)
    {
        await ScreenShotManager.TakeWholeAsync(path);
        if (playSe) OneshotSeManager.Instance.PlayShutterSE().Forget();
    }
}
