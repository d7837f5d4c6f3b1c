namespace DALU2.Live;

/// <summary>Marks the camera that hangs on an indoor stage's crane.</summary>
public sealed class LiveIndoorStageCraneCamera : Component;
