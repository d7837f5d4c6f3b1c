using DALU2.Live;
using Engine;

namespace DALU2;

/// <summary>Knows the named places of the stage, and runs what others want done after each frame's updates.</summary>
public sealed class LiveStageObjectManager : StageSingleton<LiveStageObjectManager>
{
    [Authored] List<Transform> _stageOffsets = [];
    [Authored] Transform? _floorHeightTransform;
    /// <summary>Where performers stand at heights of their own, one for each; otherwise the common floor counts.</summary>
    [Authored] List<Transform> _eachCharacterFloorHeightTransforms = [];

    readonly List<Action> lateUpdates = [], nextLateUpdates = [];

    /// <summary>What moves when a dance wants the stage elsewhere.</summary>
    public IReadOnlyList<Transform> StageOffsets => _stageOffsets;

    public float GetCommonFloorHeight() => _floorHeightTransform.Alive()?.LocalPosition.Y ?? 0;

    public float GetFloorHeight(int characterIndex) => characterIndex >= 0 && characterIndex < _eachCharacterFloorHeightTransforms.Count
        ? _eachCharacterFloorHeightTransforms[characterIndex].LocalPosition.Y : GetCommonFloorHeight();

    public void SetStageOffset(Vector3 position)
    {
        foreach (var root in _stageOffsets) root.Position = position;
    }

    /// <summary>Every frame from now on; adding it again changes nothing.</summary>
    public void AddLateUpdateFunction(Action callback) => Add(lateUpdates, callback);

    /// <summary>Once.</summary>
    public void AddOneFrameLateUpdateFunction(Action callback) => Add(nextLateUpdates, callback);

    public void RemoveLateUpdateFunction(Action callback) => lateUpdates.Remove(callback);

    public void RunLateUpdates()
    {
        for (int i = 0; i < lateUpdates.Count; i++) lateUpdates[i]();
        for (int i = 0; i < nextLateUpdates.Count; i++) nextLateUpdates[i]();
        nextLateUpdates.Clear();
    }

    protected override void OnLateUpdate()
    {
        if (LiveApplication.Initialized) RunLateUpdates();
    }

    static void Add(List<Action> list, Action callback)
    {
        if (!list.Contains(callback)) list.Add(callback);
    }
}
