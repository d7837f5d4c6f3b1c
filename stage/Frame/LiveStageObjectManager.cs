namespace DALU2;

/// <summary>The floor is equally high for all performers, or each stands on his own.</summary>
public enum FloorHeightType { Common = 0, EachCharacter = 1 }

/// <summary>Knows the named places of the stage, and runs what others want done after each frame's updates.</summary>
[Runs(Late = LateOrder.StageObjects)]
public sealed class LiveStageObjectManager : StageSingleton<LiveStageObjectManager>
{
    [Authored] List<Transform> _stageOffsets = [];
    [Authored] Transform? _spaceEffectTarget;
    [Authored] Transform? _floorHeightTransform;
    /// <summary>One for each performer.</summary>
    [Authored] List<Transform> _eachCharacterFloorHeightTransforms = [];

    [Authored] List<LiveFloorScreen> _floorScreens = [];
    [Authored] LiveGlowStickAnimationMaker? _glowStickAnimationMaker;

    readonly List<Action> lateUpdates = [], nextLateUpdates = [];
    FloorHeightType floorHeightType;

    /// <summary>What moves when a dance wants the stage elsewhere.</summary>
    public IReadOnlyList<Transform> StageOffsets => _stageOffsets;

    /// <summary>What glares and haze of the stage may follow.</summary>
    public Transform? SpaceEffectTarget => _spaceEffectTarget.Alive();

    /// <summary>Where the floor itself shines.</summary>
    public IReadOnlyList<LiveFloorScreen> FloorScreens => _floorScreens;

    public LiveGlowStickAnimationMaker? GlowStickAnimationMaker => _glowStickAnimationMaker.Alive();

    public void Add(LiveFloorScreen screen) => _floorScreens.Add(screen);

    public float GetCommonFloorHeight() => _floorHeightTransform.Alive()?.LocalPosition.Y ?? 0;

    /// <summary>A performer without a height of his own stands on the common floor.</summary>
    public float GetFloorHeight(int characterIndex) => floorHeightType == FloorHeightType.EachCharacter
        && _eachCharacterFloorHeightTransforms.ElementAtOrDefault(characterIndex) is { } own ? own.LocalPosition.Y : GetCommonFloorHeight();

    public void SetFloorHeightType(FloorHeightType type) => floorHeightType = type;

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
