namespace DALU2;

/// <summary>Tells what turns to the viewer through which camera the stage is seen: one of its own, or else the stage's main camera.</summary>
public sealed class LiveSceneViewManager : StageSingleton<LiveSceneViewManager>
{
    [Authored] Camera? _mainCamera;

    public static Camera Viewer => HasInstance ? Instance.GetCurrentViewCamera() : LiveApplication.Instance.MainCamera;

    public Camera GetCurrentViewCamera() => _mainCamera.Alive() ?? LiveApplication.Instance.MainCamera;
}
