using DALU2.Live.Character;

namespace DALU2;

/// <summary>
/// The scene's clock and its timelines. The branch on top of the others decides what is seen; when its time is over, the one below goes on
/// where the scene is then.
/// </summary>
[Runs(Animation = AnimationOrder.BranchClock)]
public sealed class LiveTimelineManager : StageSingleton<LiveTimelineManager>
{
    public const string CameraAnimationTrackName = "Camera", CharacterDirectorName = "Character", AudioTrackName = "Audio";
    public const int FramesPerSecond = 60;

    [Authored] DirectorSet _directorSet = new();
    [Authored] LiveTimelineBindingDatabase? _timelineBindingDatabase;

    readonly List<TimelineBranch> branches = [];
    readonly Stack<TimelineBranch> stack = [];
    bool autoUpdateTimelineBranch;

    public DirectorSet MVDirectorSet => _directorSet;

    public LiveTimelineBindingDatabase? TimelineBindingDatabase => _timelineBindingDatabase;

    /// <summary>All that are known, the whole show first.</summary>
    public IReadOnlyList<TimelineBranch> AllTimelineBranches => branches;

    public TimelineBranch? CurrentTimelineBranch => stack.TryPeek(out var current) ? current : null;

    /// <summary>Where the current branch begins; 0 without one.</summary>
    public int CurrentTimelineBranchStartFrame => CurrentTimelineBranch?.StartFrame ?? 0;

    public double CurrentTimelineBranchStartTime => ConvertFrameToTime(CurrentTimelineBranchStartFrame);

    /// <summary>Seconds; 0 without a branch.</summary>
    public double SceneTime
    {
        get => CurrentTimelineBranch?.SceneTime ?? 0;
        set
        {
            if (CurrentTimelineBranch is { } branch) branch.SceneTime = value;
        }
    }

    /// <summary>Which beat of the song that is.</summary>
    public RhythmManager? RhythmManager => LiveApplication.HasInstance ? LiveApplication.Instance.RhythmManager : null;

    public int SceneFrame => ConvertTimeToFrame(SceneTime);

    /// <summary>To the nearest frame; half a frame goes to the even one.</summary>
    public static int ConvertTimeToFrame(double time) => (int)Math.Round((double)((float)time * FramesPerSecond));

    public static double ConvertFrameToTime(int frame) => frame / (double)FramesPerSecond;

    /// <summary>Begins the show anew with the performers that are on stage, and with these props.</summary>
    /// <param name="trackLabels">For each performer the label of his tracks; without, the template chooses.</param>
    /// <param name="autoUpdateTimelineBranch">Branches come and go with the scene's time.</param>
    public void Initialize(IReadOnlyList<ILiveMotionPropModelData?> props, IReadOnlyList<string>? trackLabels,
        LiveDanceTemplate danceTemplate, bool autoUpdateTimelineBranch, DirectorWrap masterWrap)
    {
        foreach (var old in branches) old.PropManager.Clear();
        branches.Clear();
        stack.Clear();
        this.autoUpdateTimelineBranch = autoUpdateTimelineBranch;
        _directorSet.Initialize(masterWrap);
        int end = ConvertTimeToFrame(_directorSet.Master.Duration);
        var branch = new TimelineBranch(TimelineBranch.TypeEnum.MV, "MV", _directorSet, 0, end, danceTemplate);
        branch.PropManager.Create(props, LiveCharacterManager.Instance.CharactersRoot);
        branch.ActiveChanged += isActive =>
        {
            if (!isActive) return;
            LiveStageObjectManager.Instance.SetStageOffset(danceTemplate.stageOffset);
            if (CharacterLightingView.HasInstance) CharacterLightingView.Instance.ResetPersonalLighting();
        };
        branches.Add(branch);
        stack.Push(branch);
        branch.Start();
        branch.CameraShotManager.UpdateAngleDatas();
        CharacterTrackBinding.Bind(branch, danceTemplate, trackLabels);
    }

    public void Play() => CurrentTimelineBranch?.MasterDirector.Play();

    public void Pause() => CurrentTimelineBranch?.MasterDirector.Pause();

    public void Resume() => CurrentTimelineBranch?.MasterDirector.Resume();

    /// <summary>Shows a time at once, with all performers posed and placed.</summary>
    public void EvaluateTimelineManually(double sceneTime)
    {
        if (CurrentTimelineBranch is not { } branch) return;
        var performers = LiveCharacterManager.Instance;
        performers.ResetJoints();
        branch.SceneTime = sceneTime;
        branch.Update();
        branch.MasterDirector.Evaluate();
        performers.Place();
        LiveStageObjectManager.Instance.RunLateUpdates();
    }

    /// <summary>A branch that has no name, or one that is taken, isn't added.</summary>
    public void AddTimelineBranch(TimelineBranch branch)
    {
        if (branch.Name == "") Log.Error("TimelineBranch名を指定してください。");
        else if (GetTimelineBranch(branch.Name) == null)
        {
            branches.Add(branch);
            branch.CameraShotManager.UpdateAngleDatas();
        }
    }

    /// <summary>It won't begin any more; if it is seen now, it still goes on to its end.</summary>
    public void RemoveTimelineBranch(TimelineBranch branch) => branches.Remove(branch);

    public TimelineBranch? GetTimelineBranch(TimelineBranch.TypeEnum type) => branches.Find(branch => branch.Type == type);

    public TimelineBranch? GetTimelineBranch(string name) => branches.Find(branch => branch.CompareName(name));

    public List<TimelineBranch> GetAllTimelineBranches(TimelineBranch.TypeEnum type) => branches.FindAll(branch => branch.Type == type);

    /// <summary>It is seen, or lies below the one that is.</summary>
    public bool ExistsInTimelineBranchStack(TimelineBranch.TypeEnum type) => stack.Any(branch => branch.Type == type);

    public bool ExistsInTimelineBranchStack(string name) => stack.Any(branch => branch.CompareName(name));

    /// <summary>Nothing is current then, and every branch may begin again.</summary>
    public void ClearTimelineBranchStack()
    {
        foreach (var branch in branches) branch.SwitchEnabled = branch.DefaultSwitchEnabled;
        while (stack.TryPop(out var branch)) branch.End();
    }

    /// <summary>Begins anew at some time, with all branches that are due then.</summary>
    public void ResetTimelineBranchStack(double sceneTime)
    {
        ClearTimelineBranchStack();
        PushTimelineBranchStack(ConvertTimeToFrame(sceneTime));
    }

    /// <summary>Shows the beginning of one branch alone, whether it is due or not.</summary>
    public void ForceTimelineBranchStack(string name)
    {
        var branch = GetTimelineBranch(name) ?? throw new ArgumentException($"There is no branch \"{name}\".");
        ClearTimelineBranchStack();
        branch.SceneTime = ConvertFrameToTime(branch.StartFrame);
        stack.Push(branch);
        branch.Start();
    }

    protected override void OnStarted() => Camera.Rendered += OnRendered;

    protected override void OnDestroyed() => Camera.Rendered -= OnRendered;

    protected override void OnAnimate()
    {
        if (!LiveApplication.Initialized || CurrentTimelineBranch is not { } branch) return;
        branch.KeepSpeed();
        branch.Update();
        branch.DirectorSet.Update();
    }

    /// <summary>Branches change between two pictures.</summary>
    void OnRendered(Camera camera)
    {
        if (!autoUpdateTimelineBranch || !LiveApplication.Initialized) return;
        if (camera == LiveApplication.Instance.MainCamera) UpdateTimelineBranchStack();
    }

    /// <summary>Ends what is over, goes on with what lies below, and begins what is due.</summary>
    public void UpdateTimelineBranchStack()
    {
        int frame = SceneFrame;
        bool hasEnded = false;
        while (stack.Count > 1 && !stack.Peek().IsDue(frame))
        {
            stack.Pop().End();
            hasEnded = true;
        }
        if (hasEnded) Continue(stack.Peek(), frame);
        PushTimelineBranchStack(frame);
    }

    /// <summary>Ends what lies over a branch. The lowest one always stays.</summary>
    public void PopOtherTimelineBranches(string name)
    {
        while (stack.Count > 1 && !stack.Peek().CompareName(name)) stack.Pop().End();
    }

    /// <summary>Begins all branches that are due.</summary>
    public void PushTimelineBranchStack(int frame)
    {
        foreach (var branch in branches)
        {
            if (!branch.SwitchEnabled || stack.Contains(branch) || !branch.IsDue(frame)) continue;
            if (branch.ParentName is { } parent && stack.Count > 0)
            {
                PopOtherTimelineBranches(parent);
                if (!stack.Peek().CompareName(parent))
                {
                    Log.Error("Parent branch not found.");
                    return;
                }
            }
            if (stack.TryPeek(out var below)) below.SetActive(false);
            stack.Push(branch);
            branch.SwitchEnabled = false;
            branch.SceneTime = ConvertFrameToTime(frame + 1);
            branch.MasterDirector.Play();
            branch.Start();
        }
    }

    static void Continue(TimelineBranch branch, int frame)
    {
        branch.SceneTime = ConvertFrameToTime(frame + 1);
        branch.MasterDirector.Play();
        branch.SetActive(true);
    }
}
