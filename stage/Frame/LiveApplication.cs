using Engine;

namespace DALU2.Live;

/// <summary>The root of the stage. What runs on it rests until it is <see cref="Initialized"/>.</summary>
public sealed class LiveApplication : StageSingleton<LiveApplication>
{
    [Authored] RhythmManager? _rhythmManager;

    bool isInitialized;

    /// <summary>The camera from which the stage is seen.</summary>
    public Camera MainCamera { get; private set; } = null!;

    /// <summary>The beat of the song, for everything that moves to it.</summary>
    public RhythmManager? RhythmManager => _rhythmManager;

    /// <summary>The stage is set up and a timeline is current.</summary>
    public static bool Initialized => HasInstance && Instance.isInitialized && LiveTimelineManager.HasInstance
        && LiveTimelineManager.Instance.CurrentTimelineBranch != null;

    public void Initialize(Camera mainCamera) => (MainCamera, isInitialized) = (mainCamera, true);
}
