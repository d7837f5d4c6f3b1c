using DALU2.Live.CameraShot;
using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>
/// A stretch of the show with a timeline of its own: all of it, or a section that takes over for a while. Each has its own view of the
/// performers, and props of its own.
/// </summary>
public sealed class TimelineBranch
{
    public enum TypeEnum { MV = 1, SPP = 2, TimelineBranch = 4 }

    public TimelineBranch(TypeEnum type, string name, DirectorSet directorSet, int startFrame, int endFrame, LiveDanceTemplate danceTemplate)
    {
        (Type, Name, DirectorSet, StartFrame, EndFrame) = (type, name, directorSet, startFrame, endFrame);
        CharacterManager = new(type, danceTemplate);
        var cameras = directorSet.GetSubDirector(LiveTimelineManager.CameraAnimationTrackName);
        CharacterPositionManager = new(CharacterManager, cameras);
        CharacterPositionManager.UpdateClipDatas();
        CameraShotManager = new(cameras);
        PropManager = new(name, CharacterManager, CharacterPositionManager);
    }

    public TypeEnum Type { get; }

    /// <summary>Letter case doesn't count.</summary>
    public string Name { get; }

    /// <summary>The branch over which it lies.</summary>
    public string? ParentName { get; init; }

    public DirectorSet DirectorSet { get; }

    /// <summary>It carries the branch's time.</summary>
    public Director MasterDirector => DirectorSet.Master;

    public CharacterManager CharacterManager { get; }

    public CharacterPositionManager CharacterPositionManager { get; }

    public CameraShotManager CameraShotManager { get; }

    public PropManager PropManager { get; }

    /// <summary>Where its timeline doesn't keep step with the scene.</summary>
    public LiveTimelineSpeed? Speed { get; init; }

    /// <summary>Frames of the scene.</summary>
    public int StartFrame { get; }

    public int EndFrame { get; }

    /// <summary>It begins by itself at its time; otherwise it has to be allowed.</summary>
    public bool DefaultSwitchEnabled { get; init => field = SwitchEnabled = value; } = true;

    /// <summary>It still may begin; each does so once.</summary>
    public bool SwitchEnabled { get; set; } = true;

    public event Action? Started, Updated, Ended;

    /// <summary>It is seen from now on, or not any more.</summary>
    public event Action<bool>? ActiveChanged;

    /// <summary>Seconds of the scene.</summary>
    public double SceneTime
    {
        get => Speed?.ToSceneTime(ShownTime) ?? ShownTime;
        set => ShownTime = Speed?.FromSceneTime(value) ?? value;
    }

    /// <summary>The same unless the timeline has a speed of its own.</summary>
    double ShownTime
    {
        get => DirectorSet.Time + LiveTimelineManager.ConvertFrameToTime(StartFrame);
        set => DirectorSet.Time = value - LiveTimelineManager.ConvertFrameToTime(StartFrame);
    }

    public bool CompareName(string? branchName) => Name.Equals(branchName, StringComparison.OrdinalIgnoreCase);

    /// <summary>The next frame after this one lies in its window.</summary>
    internal bool IsDue(int sceneFrame) => sceneFrame >= StartFrame - 1 && sceneFrame < EndFrame - 1;

    internal void Start()
    {
        Started?.Invoke();
        SetActive(true);
    }

    internal void SetActive(bool isActive)
    {
        if (!isActive) MasterDirector.Pause();
        else CharacterManager.SwitchCharacters();
        PropManager.SwitchProps(isActive);
        ActiveChanged?.Invoke(isActive);
    }

    /// <summary>What its timelines have led is again as it was before.</summary>
    internal void End()
    {
        SetActive(false);
        MasterDirector.Stop();
        Ended?.Invoke();
    }

    /// <summary>How fast the timeline, and what swings, goes on in the coming frame.</summary>
    internal void KeepSpeed()
    {
        if (Speed == null) return;
        if (Speed.IsOver(ShownTime)) ShownTime = Speed.ToSceneTime(ShownTime);
        MasterDirector.Speed = Speed.GetSpeed(ShownTime);
        CharacterManager.SetSpringSpeed((float)MasterDirector.Speed);
        PropManager.SetSpringSpeed((float)MasterDirector.Speed);
    }

    internal void Update() => Updated?.Invoke();
}
