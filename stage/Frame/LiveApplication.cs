namespace DALU2.Live;

/// <summary>The root of the stage. What runs on it rests until it is <see cref="Initialized"/>.</summary>
public sealed class LiveApplication : StageSingleton<LiveApplication>
{
    [Authored] RhythmManager? _rhythmManager;

    LiveQualitySetting? qualitySetting;
    bool isInitialized;

    /// <summary>The player's own until a show brings another.</summary>
    public LiveQualitySetting QualitySetting => qualitySetting ??= LiveQualitySetting.LoadPreferences();

    /// <summary>The camera from which the stage is seen.</summary>
    public Camera MainCamera { get; private set; } = null!;

    /// <summary>What was chosen for the song that is shown; none while there is no song.</summary>
    public ILivePlaySetting? CurrentPlaySetting { get; set; }

    /// <summary>The beat of the song, for everything that moves to it.</summary>
    public RhythmManager? RhythmManager => _rhythmManager;

    /// <summary>The stage is set up and a timeline is current. Setting it without a stage has no effect.</summary>
    public static bool Initialized
    {
        get => HasInstance && Instance.isInitialized && LiveTimelineManager.HasInstance
            && LiveTimelineManager.Instance.CurrentTimelineBranch != null;
        set
        {
            if (HasInstance) Instance.isInitialized = value;
        }
    }

    public void Initialize(LiveQualitySetting qualitySetting, Camera mainCamera) =>
        (this.qualitySetting, MainCamera) = (qualitySetting, mainCamera);
}
