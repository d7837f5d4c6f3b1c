namespace DALU2.Live.Character;

/// <summary>
/// Owns the performers. Before each animation step heads go back to rest; after it every performer gets his size and place, then the props,
/// then heads turn.
/// </summary>
[Runs(Update = UpdateOrder.PerformersEarly, Late = LateOrder.Performers)]
public sealed class LiveCharacterManager : StageSingleton<LiveCharacterManager>
{
    /// <summary>Frames. Where one begins, the time may be a trifle short of it.</summary>
    const double Rounding = .001;

    [Authored] Transform? _charactersRoot;

    /// <summary>Whose costume gave no performer leaves a gap, so that all others keep their places.</summary>
    readonly List<CharacterView?> views = [];

    public Transform CharactersRoot => _charactersRoot ?? Transform;

    /// <summary>Those of the whole show; behind them stand copies for sections in which a performer stands twice.</summary>
    public int MvCharactersCount { get; private set; }

    public int AllCharactersCount => views.Count;

    /// <summary>The performer at each place of the section that branches off.</summary>
    public List<int> LiveSppPositions { get; } = [];

    /// <summary>Limbs that may reach for something.</summary>
    public List<CharacterIK> CharacterIKs { get; } = [];

    public List<ICharacterLookAt> CharacterLookAts { get; } = [];

    /// <summary>In this frame no performer reaches for anything or looks at it, whatever clips ask.</summary>
    public bool IsReachOff { get; set; }

    /// <summary>All performers have the size for which dances are made, and shots film them so.</summary>
    public bool IsCharacterNormalScale
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            ApplyScale();
            foreach (var branch in LiveTimelineManager.Instance.AllTimelineBranches) branch.CameraShotManager.UpdateAngleDatas();
        }
    }

    /// <summary>The same while their poses are recorded, which nothing may correct then.</summary>
    public bool IsRecordingNormalScale { get; set; }

    static PropManager? Props => LiveTimelineManager.Instance.CurrentTimelineBranch?.PropManager;

    public CharacterView? GetCharacterView(int index) => index >= 0 && index < views.Count ? views[index].Alive() : null;

    /// <summary>Puts these performers on the stage in place of those before.</summary>
    /// <param name="forceActualScale">Every performer has his own size from now on.</param>
    public void Initialize(IReadOnlyList<ILiveCharacterModelData> characters, IReadOnlyList<int> sppPositions, LiveDanceTemplate danceTemplate,
        bool forceActualScale)
    {
        if (forceActualScale) IsCharacterNormalScale = false;
        foreach (var old in views) old?.Object.Destroy();
        views.Clear();
        for (int i = 0; i < characters.Count; i++) Add(i);
        MvCharactersCount = views.Count;
        LiveSppPositions.Clear();
        foreach (int character in sppPositions)
        {
            bool isTaken = LiveSppPositions.Contains(character);
            LiveSppPositions.Add(isTaken ? views.Count : character);
            if (isTaken) Add(character);
        }
        ApplyScale();

        void Add(int character)
        {
            bool withHeadset = danceTemplate.intercomPositions?.Contains(character) ?? true;
            views.Add(CharacterView.Create(views.Count, characters[character], CharactersRoot, withHeadset));
        }
    }

    /// <summary>Hair and clothes stand still in the middle of their swing.</summary>
    public void Pause(bool isPaused)
    {
        foreach (var view in views)
            if (view != null) view.Rig.IsPaused = isPaused || view.Hidden;
        Props?.Pause(isPaused);
    }

    public void WarmUpSpring(bool resetToAnimation, int updateDynamicsIterationCount)
    {
        foreach (var view in views) view?.Rig.WarmUp(resetToAnimation, updateDynamicsIterationCount);
        Props?.WarmupSpring(resetToAnimation, updateDynamicsIterationCount);
    }

    /// <summary>Before an animation step.</summary>
    public void ResetJoints()
    {
        foreach (var view in views) view?.ResetLimbs();
        foreach (var lookAt in CharacterLookAts) lookAt.Reset();
    }

    /// <summary>No performer reaches for anything or looks at it until a clip asks for it again.</summary>
    public void DisableCharacterIKAndLookAt()
    {
        foreach (var limb in CharacterIKs) limb.IsEnabled = false;
        foreach (var lookAt in CharacterLookAts) lookAt.IsEnabled = false;
    }

    /// <summary>After an animation step.</summary>
    public void Place()
    {
        ApplyScale();
        if (LiveTimelineManager.Instance.CurrentTimelineBranch is not { } branch) return;
        int frame = (int)Math.Floor(branch.DirectorSet.Time * LiveTimelineManager.FramesPerSecond + Rounding);
        branch.CharacterPositionManager.UpdateCharacterPositions(frame);
        branch.PropManager.UpdateProps();
        if (IsReachOff) DisableCharacterIKAndLookAt();
        IsReachOff = false;
        if (IsRecordingNormalScale) return;
        // All know where to go before the first one moves: hands that meet look at each other.
        foreach (var limb in CharacterIKs) limb.Aim();
        foreach (var view in views) view?.ReachWithLimbs();
        foreach (var limb in CharacterIKs) limb.CarryProp();
        foreach (var lookAt in CharacterLookAts) lookAt.Apply();
    }

    protected override void OnUpdate()
    {
        if (LiveApplication.Initialized) ResetJoints();
    }

    protected override void OnLateUpdate()
    {
        if (LiveApplication.Initialized) Place();
    }

    void ApplyScale()
    {
        foreach (var view in views) view?.ApplyScale(IsCharacterNormalScale || IsRecordingNormalScale);
    }
}
