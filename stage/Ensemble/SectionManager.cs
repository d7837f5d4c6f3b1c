using DALU2.Live.Character;

namespace DALU2.Live;

/// <summary>
/// The object of a section: the directors that play it, and what is on stage only while it is seen. Names of its tracks mean its own objects first and
/// the stage's afterwards.
/// </summary>
public abstract class SectionManager : Component
{
    [Authored] SceneObject? _stageOffset;
    [Authored] LiveDanceTemplate _danceTemplate = null!;
    [Authored] DirectorSet _directorSet = new();
    [Authored] LiveTimelineBindingDatabase? _timelineBindingDatabase;

    public LiveDanceTemplate DanceTemplate { get => _danceTemplate; set => _danceTemplate = value; }

    public DirectorSet DirectorSet => _directorSet;

    protected TimelineBranch? Branch { get; private set; }

    /// <summary>Lets the show know the section.</summary>
    /// <param name="labels">For each performer the label of his tracks; without, the dance chooses.</param>
    protected void Begin(TimelineBranch.TypeEnum type, string title, int startFrame, int endFrame, IReadOnlyList<ILiveMotionPropModelData?> props,
        IReadOnlyList<string>? labels, LiveTimelineSpeed? speed = null)
    {
        _directorSet.Initialize(DirectorWrap.Hold);
        _directorSet.Master.FixedDuration = LiveTimelineManager.ConvertFrameToTime(endFrame - startFrame);
        Branch = new(type, title, _directorSet, startFrame, endFrame, _danceTemplate)
        {
            ParentName = "MV", DefaultSwitchEnabled = type != TimelineBranch.TypeEnum.SPP, Speed = speed,
        };
        Branch.PropManager.Create(props, LiveCharacterManager.Instance.CharactersRoot);
        Branch.ActiveChanged += Show;
        LiveTimelineManager.Instance.AddTimelineBranch(Branch);
        BindTo(Object, _directorSet, _timelineBindingDatabase);
        foreach (var air in Object.FindAll<ParticleSystem>(inactive: true)) air.Clock = _directorSet.Master;
        CharacterTrackBinding.Bind(Branch, _danceTemplate, labels);
        LiveSceneManager.BindCamera(_directorSet);
        if (_stageOffset != null) _stageOffset.Active = false;
    }

    /// <summary>The section's own objects come before the stage's.</summary>
    internal static void BindTo(SceneObject section, DirectorSet directors, LiveTimelineBindingDatabase? names)
    {
        foreach (var place in (Transform[])[LiveTimelineManager.Instance.Transform, section.Transform])
            names?.SetTimelineBindings(place, directors.GetBindingDatabaseTargetDirectors());
    }

    void Show(bool isSeen)
    {
        if (_stageOffset != null) _stageOffset.Active = isSeen;
        if (!isSeen) return;
        if (_stageOffset != null) _stageOffset.Transform.LocalPosition = _danceTemplate.stageOffset;
        LiveStageObjectManager.Instance.SetStageOffset(_danceTemplate.stageOffset);
        if (CharacterLightingView.HasInstance) CharacterLightingView.Instance.ResetPersonalLighting();
    }

    protected override void OnDestroyed()
    {
        if (Branch == null || !LiveTimelineManager.HasInstance) return;
        LiveTimelineManager.Instance.RemoveTimelineBranch(Branch);
        Branch.PropManager.Clear();
    }
}

/// <summary>A section that takes over by itself at its time, with all performers.</summary>
public sealed class TimelineBranchManager : SectionManager
{
    public void Initialize(ILivePlaySetting playSetting, ILiveTimelineBranchInfo info) => Begin(TimelineBranch.TypeEnum.TimelineBranch, info.Title,
        info.StartFrame, info.EndFrame, playSetting.LiveMotionProps, playSetting.LiveTrackLabels);
}

/// <summary>
/// A section that takes over only after it was switched on. It has performers and props of its own, may be slower than the song, and shares directors
/// with others of its kind.
/// </summary>
public sealed class LiveSPPManager : SectionManager
{
    [Authored] LiveTimelineSpeed? _timelineSpeed;
    [Authored] LiveSPPCommon? _sppCommon;

    public ILiveSppInfo LiveSPP { get; private set; } = null!;

    /// <summary>The viewer wants to see it. A jump changes nothing about that.</summary>
    public bool IsSwitchedOn { get; private set; }

    public void Initialize(ILiveSppInfo liveSPP)
    {
        LiveSPP = liveSPP;
        var common = _sppCommon ?? Object.Find<LiveSPPCommon>() ?? liveSPP.CommonTemplate?.Instantiate(Transform).Get<LiveSPPCommon>();
        common?.Initialize(DirectorSet.Master);
        Begin(TimelineBranch.TypeEnum.SPP, liveSPP.Title, liveSPP.SppBeganAt, liveSPP.SppEndedAt, liveSPP.MotionProps, null, _timelineSpeed);
        if (common == null) return;
        common.Object.Active = false;
        Branch!.ActiveChanged += isSeen => common.Object.Active = isSeen;
    }

    public void Switch(bool isOn)
    {
        IsSwitchedOn = isOn;
        Branch!.SwitchEnabled = isOn;
    }
}

/// <summary>What sections of one kind share.</summary>
public sealed class LiveSPPCommon : Component
{
    [Authored] DirectorSet _directorSet = new();
    [Authored] LiveTimelineBindingDatabase? _timelineBindingDatabase;

    /// <summary>From now on it plays with a section.</summary>
    public void Initialize(Director section)
    {
        _directorSet.Initialize(DirectorWrap.Hold);
        SectionManager.BindTo(Object, _directorSet, _timelineBindingDatabase);
        section.Lead(_directorSet.Master);
    }
}
