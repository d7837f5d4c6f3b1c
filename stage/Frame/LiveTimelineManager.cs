using DALU2.Live;
using DALU2.Live.Character;
using Engine;

namespace DALU2;

/// <summary>
/// The scene's clock and its timelines. The branch on top of the others decides what is seen; when its time is over, the one below goes on
/// where the scene is then.
/// </summary>
[Runs(Update = UpdateOrder.BranchClock)]
public sealed class LiveTimelineManager : StageSingleton<LiveTimelineManager>
{
    public const string CameraAnimationTrackName = "Camera", CharacterDirectorName = "Character";
    public const int FramesPerSecond = 60;

    [Authored] DirectorSet _directorSet = new();

    readonly List<TimelineBranch> branches = [];
    readonly Stack<TimelineBranch> stack = [];
    bool autoUpdateTimelineBranch;

    public DirectorSet MVDirectorSet => _directorSet;

    /// <summary>All that are known, the whole show first.</summary>
    public IReadOnlyList<TimelineBranch> AllTimelineBranches => branches;

    public TimelineBranch? CurrentTimelineBranch => stack.TryPeek(out var current) ? current : null;

    /// <summary>Seconds; 0 without a branch.</summary>
    public double SceneTime => CurrentTimelineBranch?.SceneTime ?? 0;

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

    public void Play() => CurrentTimelineBranch?.DirectorSet.Master.Play();

    public void Pause() => CurrentTimelineBranch?.DirectorSet.Master.Pause();

    /// <summary>Shows a time at once, with everybody posed and placed.</summary>
    public void EvaluateTimelineManually(double sceneTime)
    {
        if (CurrentTimelineBranch is not { } branch) return;
        var performers = LiveCharacterManager.Instance;
        performers.ResetJoints();
        branch.SceneTime = sceneTime;
        branch.DirectorSet.Master.Evaluate();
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

    public TimelineBranch? GetTimelineBranch(TimelineBranch.TypeEnum type) => branches.Find(branch => branch.Type == type);

    public TimelineBranch? GetTimelineBranch(string name) => branches.Find(b => Has(b, name));

    static bool Has(TimelineBranch branch, string name) => branch.Name.Equals(name, StringComparison.OrdinalIgnoreCase);

    /// <summary>Begins anew at some time, with all branches that are due then.</summary>
    public void ResetTimelineBranchStack(double sceneTime)
    {
        while (stack.TryPop(out var branch)) branch.End();
        foreach (var branch in branches) branch.SwitchEnabled = true;
        PushDueBranches(ConvertTimeToFrame(sceneTime));
    }

    protected override void OnStarted() => Camera.Rendered += OnRendered;

    protected override void OnDestroyed() => Camera.Rendered -= OnRendered;

    protected override void OnUpdate()
    {
        if (!LiveApplication.Initialized || CurrentTimelineBranch is not { } branch) return;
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
        PushDueBranches(frame);
    }

    void PushDueBranches(int frame)
    {
        foreach (var branch in branches)
        {
            if (!branch.SwitchEnabled || stack.Contains(branch) || !branch.IsDue(frame)) continue;
            if (branch.ParentName is { } parent && stack.Count > 0)
            {
                while (stack.Count > 1 && !Has(stack.Peek(), parent)) stack.Pop().End();
                if (!Has(stack.Peek(), parent))
                {
                    Log.Error("Parent branch not found.");
                    return;
                }
            }
            if (stack.TryPeek(out var below)) below.SetActive(false);
            stack.Push(branch);
            branch.SwitchEnabled = false;
            branch.SceneTime = ConvertFrameToTime(frame + 1);
            branch.DirectorSet.Master.Play();
            branch.Start();
        }
    }

    static void Continue(TimelineBranch branch, int frame)
    {
        branch.SceneTime = ConvertFrameToTime(frame + 1);
        branch.DirectorSet.Master.Play();
        branch.SetActive(true);
    }
}
