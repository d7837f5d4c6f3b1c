/*
 * Runs a BlendShapeRecorder from the frame loop. A request to record is only stored, and the next
 * late update carries it out, taking the first keys at time zero; each later one adds a sample.
 * Finishing drops a request that is still waiting and keeps the result of a running recording in
 * LastRecording.
 */
namespace Tavit;

/// <summary>Records a face from the next frame on, as it is after everything that moves it.</summary>
public sealed class BlendShapeRecorderBehaviour : Component
{
    [Authored] public Transform? rootObject;
    [Authored] public SkinnedRenderer? targetRenderer;
    [Authored] public int recordingCapacity;

    readonly BlendShapeRecorder recorder = new();
    Action? pendingStart;

    /// <summary>The last one that was finished.</summary>
    public BlendShapeRecorder.BlendShapeRecording? LastRecording { get; private set; }

    public bool IsRecording => recorder.IsRecording;

    public bool RestartRecording() => RestartRecording(rootObject, targetRenderer, recordingCapacity);

    public bool RestartRecording(Transform? newRootObject, SkinnedRenderer? newRenderer, int capacity)
    {
        string? fault = newRootObject == null ? "記録先レンダラーのルートオブジェクトが無効です"
            : newRenderer == null ? "記録先のレンダラーが無効です" : null;
        if (fault != null) Log.Error($"<b>{this}</b> : {fault}");
        else pendingStart = () => recorder.RestartRecording(newRootObject, newRenderer, capacity);
        return fault == null;
    }

    /// <returns>None when it was stopped before its first frame.</returns>
    public BlendShapeRecorder.BlendShapeRecording? FinishAndGetRecording()
    {
        // A waiting request makes the result null, even if an older recording is still running;
        // that one is then finished into LastRecording only.
        bool hasBegun = pendingStart == null;
        pendingStart = null;
        if (recorder.IsRecording) LastRecording = recorder.FinishAndGetRecording();
        return hasBegun ? LastRecording : null;
    }

    protected override void OnLateUpdate()
    {
        if (pendingStart is { } start)
        {
            // Cleared before the call, so a start that throws isn't tried again each frame.
            pendingStart = null;
            start();
        }
        else if (recorder.IsRecording) recorder.RecordState(Time.Delta);
    }
}
