using DALU2.Live.Character;

namespace DALU2;

/// <summary>
/// A whole show: its performers, what they do, how they are filmed, and the sections that take over for a while. It keeps step with a song, and any
/// second of it can be shown.
/// </summary>
[Runs(Animation = AnimationOrder.BranchClock)]
public sealed class LiveSceneManager : StageSingleton<LiveSceneManager>
{
    /// <summary>Seconds. Less is not worth a step in all movements; more is no stumble of the song, but a jump.</summary>
    const double Drift = .04, Jump = 1;

    const int ClipsInFrame = 10, StepsToRest = 60;

    /// <summary>What one of the stage's directors plays in this show.</summary>
    public sealed class SceneTimeline
    {
        [Authored] public string Director = "";
        [Authored] public TimelineAsset Timeline = new();
    }

    [Authored] public LiveDanceTemplate DanceTemplate = null!;
    [Authored] List<SceneTimeline> _timelines = [];
    bool autoUpdateTimelineBranch, areSpringsPaused;

    public List<LiveSPPManager> SPPManagers { get; } = [];

    public List<TimelineBranchManager> TimelineBranchManagers { get; } = [];

    public ILivePlaySetting? CurrentPlaySetting => LiveApplication.Instance.CurrentPlaySetting;

    /// <summary>The seconds of the song that are heard. Without a song the show keeps its own time.</summary>
    public Func<float>? SongTime { get; set; }

    public bool IsPlaying { get; private set; }

    public float Duration => (float)Timelines.MVDirectorSet.Master.Duration;

    /// <summary>The second whose picture stays while the music fades.</summary>
    double LastPicture => Math.Max(Duration - 2d / LiveTimelineManager.FramesPerSecond, 0);

    static LiveTimelineManager Timelines => LiveTimelineManager.Instance;

    static LiveCharacterManager Performers => LiveCharacterManager.Instance;

    /// <summary>Seconds. Setting it jumps: everything looks as if it had been played until there, and sections that are switched on stay so.</summary>
    public float Time
    {
        get => (float)Timelines.SceneTime;
        set => Show(value, keepSwitched: true);
    }

    /// <param name="autoUpdateTimelineBranch">Sections come and go with the show's time.</param>
    /// <param name="forceActualScale">Each performer has his own size.</param>
    public void Initialize(ILivePlaySetting playSetting, bool autoUpdateTimelineBranch, bool forceActualScale)
    {
        var picture = LiveMainCameraEffect.Instance ?? throw new InvalidOperationException("No stage is open.");
        var application = LiveApplication.Instance;
        application.CurrentPlaySetting = playSetting;
        picture.Object.Find<PictureWatch>()!.Initialize(LiveQualitySetting.LoadPreferences());
        application.Initialize(picture.QualitySetting, picture.OpaqueCamera);
        Performers.Initialize(playSetting.LiveCharacters, playSetting.LiveSppPositions, DanceTemplate, forceActualScale);
        var directors = Timelines.MVDirectorSet;
        foreach (var part in _timelines)
        {
            var director = directors.GetSubDirector(part.Director) ?? throw new InvalidDataException($"The stage has no director \"{part.Director}\".");
            director.Asset = part.Timeline;
        }
        directors.Master.FixedDuration = _timelines.Select(part => part.Timeline.Duration).Append(0).Max();
        Timelines.Initialize(playSetting.LiveMotionProps, playSetting.LiveTrackLabels, DanceTemplate, autoUpdateTimelineBranch: false, DirectorWrap.Hold);
        this.autoUpdateTimelineBranch = autoUpdateTimelineBranch;
        BindCamera(directors);
        StageLooks.Instance.Renew();
        CreateSections(playSetting);
        ApplyObjectQualityFilters(picture.QualitySetting.Quality);
        if (StageShow.HasInstance) StageShow.Instance.IsFilmed = true;
        LiveApplication.Initialized = true;
        Show(0, keepSwitched: false);
    }

    void CreateSections(ILivePlaySetting playSetting)
    {
        RemoveSPPManager();
        RemoveTimelineBranchManagers();
        foreach (var info in playSetting.LiveSpps)
            if (Create<LiveSPPManager>(info.Template) is { } section)
            {
                SPPManagers.Add(section);
                section.Initialize(info);
            }
        foreach (var info in playSetting.LiveTimelineBranches)
            if (Create<TimelineBranchManager>(info.Template) is { } section)
            {
                TimelineBranchManagers.Add(section);
                section.Initialize(playSetting, info);
            }
    }

    T? Create<T>(Template? template) where T : SectionManager => template?.Instantiate(Transform).Get<T>();

    public void RemoveSPPManager() => Remove(SPPManagers);

    public void RemoveTimelineBranchManagers() => Remove(TimelineBranchManagers);

    static void Remove<T>(List<T> sections) where T : SectionManager
    {
        foreach (var section in sections) section.Object.Destroy();
        sections.Clear();
    }

    /// <summary>Shows or hides what belongs to certain qualities of the picture.</summary>
    public void ApplyObjectQualityFilters(QualityType qualityType)
    {
        foreach (var filter in Object.Scene.FindAll<ObjectQualityFilter>(inactive: true)) filter.Apply(qualityType);
    }

    /// <summary>The track "Camera" moves the camera through which the stage is seen; others there change its lens.</summary>
    public static void BindCamera(DirectorSet directors)
    {
        if (directors.GetSubDirector(LiveTimelineManager.CameraAnimationTrackName) is not { Asset: { } timeline } director) return;
        if (timeline.OutputTracks.FirstOrDefault(track => track.Name == LiveTimelineManager.CameraAnimationTrackName) is not { } way) return;
        director.Bind(way, LiveApplication.Instance.MainCamera.Object.GetOrAdd<Animator>());
        Timelines.TimelineBindingDatabase?.SetTimelineBindings(Timelines.Transform, [director]);
        director.Rebuild();
    }

    public void Play()
    {
        IsPlaying = true;
        areSpringsPaused = false;
        Performers.Pause(isPaused: false);
        Timelines.Play();
    }

    /// <param name="pauseSpring">Hair and clothes stop in the middle of their swing.</param>
    public void Pause(bool pauseSpring)
    {
        IsPlaying = false;
        areSpringsPaused = pauseSpring;
        Performers.Pause(pauseSpring);
        Timelines.Pause();
    }

    /// <summary>Shows a time as if the show had just been opened: no section is switched on.</summary>
    public void Reset(float time)
    {
        foreach (var section in SPPManagers) section.Switch(false);
        Show(time, keepSwitched: false);
    }

    /// <summary>Lets a section take over at its next time.</summary>
    /// <param name="sppTitle">Empty for the first one.</param>
    public void SwitchSPP(string sppTitle)
    {
        var wanted = SPPManagers.Find(section => sppTitle == "" || section.LiveSPP.Title.Equals(sppTitle, StringComparison.OrdinalIgnoreCase));
        if (wanted != null) wanted.Switch(true); else Log.Error("SPP Manager not found.");
    }

    void Show(double time, bool keepSwitched)
    {
        time = Math.Clamp(time, 0, LastPicture);
        Timelines.ClearTimelineBranchStack();
        foreach (var section in SPPManagers)
            if (keepSwitched && section.IsSwitchedOn) section.Switch(true);
        Timelines.PushTimelineBranchStack(LiveTimelineManager.ConvertTimeToFrame(time));
        // A section is due a frame before its first picture.
        Timelines.EvaluateTimelineManually(Math.Max(time, Timelines.CurrentTimelineBranchStartTime));
        Performers.WarmUpSpring(resetToAnimation: true, StepsToRest);
        if (IsPlaying) return;
        Timelines.Pause();
        Performers.Pause(areSpringsPaused);
    }

    /// <summary>Shows every shot of every section once, so that nothing has to get ready while the show plays.</summary>
    public async Task WarmUpDirectors(IProgress<float>? progress = null)
    {
        TimelineBranch[] branches = [.. Timelines.AllTimelineBranches];
        int done = 0, all = branches.Sum(branch => branch.CameraShotManager.MainTimelineClips.Count);
        foreach (var branch in branches)
        {
            Timelines.ForceTimelineBranchStack(branch.Name);
            foreach (var clip in branch.CameraShotManager.MainTimelineClips)
            {
                if (done % ClipsInFrame == 0)
                {
                    progress?.Report((float)done / all);
                    await Frames.Next();
                }
                branch.DirectorSet.Time = clip.Start + .1;
                branch.MasterDirector.Evaluate();
                done++;
            }
        }
        Reset(0);
        progress?.Report(1);
        await Frames.Next();
    }

    protected override void OnUpdate()
    {
        if (!IsPlaying || Timelines.CurrentTimelineBranch == null) return;
        if (SongTime != null) Follow(Math.Min(SongTime() - Engine.Time.Delta, LastPicture));
        if (Timelines.SceneTime + Engine.Time.Delta >= LastPicture)
        {
            Timelines.SceneTime = LastPicture;
            Timelines.Pause();
        }
        else if (autoUpdateTimelineBranch)
        {
            var (seen, time) = (Timelines.CurrentTimelineBranch, Timelines.SceneTime);
            Timelines.UpdateTimelineBranchStack();
            // The next picture is one frame after the last one, not two.
            if (Timelines.CurrentTimelineBranch != seen) Continue(time);
        }
    }

    void Follow(double heard)
    {
        double lead = Math.Abs(heard - Timelines.SceneTime);
        if (lead > Jump) Show(heard, keepSwitched: true);
        else if (lead > Drift) Continue(heard);
    }

    /// <summary>
    /// From a time to which this frame still adds its step. A section begins only once: if the song steps back just then, its first picture waits.
    /// </summary>
    static void Continue(double time) => Timelines.SceneTime = Math.Max(time, Timelines.CurrentTimelineBranchStartTime - Engine.Time.Delta);

    /// <summary>Lights and screens go on with the song while a section lies over the rest of the show.</summary>
    protected override void OnAnimate()
    {
        if (Timelines.CurrentTimelineBranch is null or { Type: TimelineBranch.TypeEnum.MV }) return;
        if (Timelines.MVDirectorSet.GetSubDirector(StageShow.DirectorName) is not { } lights) return;
        lights.Time = Timelines.SceneTime;
        lights.Evaluate();
    }

    protected override void OnDestroyed()
    {
        if (StageShow.HasInstance) StageShow.Instance.IsFilmed = false;
        if (LiveApplication.HasInstance) LiveApplication.Instance.CurrentPlaySetting = null;
    }
}
