namespace DALU2.Live.CameraShot;

/// <summary>Knows all shots of a branch.</summary>
public sealed class CameraShotManager
{
    readonly List<CameraShotTimelineTrack> tracks;

    /// <param name="director">Plays the branch's cameras; a branch may have none.</param>
    public CameraShotManager(Director? director) => tracks = [.. director?.Asset?.OutputTracks.OfType<CameraShotTimelineTrack>() ?? []];

    /// <summary>Those of the main camera.</summary>
    public IReadOnlyList<TimelineClip> MainTimelineClips => tracks.Find(track => track.CameraIndex == 0)?.Clips ?? [];

    /// <summary>Fits all shots to the performers that are there now.</summary>
    public void UpdateAngleDatas()
    {
        foreach (var track in tracks)
        {
            if (LiveTimelineManager.Instance.GetTimelineBranch(track.TimelineBranchType) is not { } filmed) continue;
            foreach (var clip in track.Clips) (clip.Asset as CameraShotTimelineClip)?.CameraShot.UpdateAngleData(filmed);
        }
    }
}
