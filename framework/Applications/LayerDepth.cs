namespace DaluFramework;

/// <summary>The order of the interface's layers: higher numbers lie above and take the pointer first.</summary>
public enum LayerDepth
{
    Background = 0,
    RoomMain = 5,
    RoomOverlay = 8,
    UIContentsBackground = 10,
    UIContentsMain = 20,
    UIContentsForeground = 30,
    UICommonOverlay = 50,
    TransitionMask = 80,
    ModalBase = 100,
    Modal1Background = 100,
    Modal1Main = 101,
    Modal1Character2d = 102,
    Modal2Background = 110,
    Modal2Main = 111,
    LoadingOverlay = 150,
    TouchEffect = 200,
    Debug = 300,
}
