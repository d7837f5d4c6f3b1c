using Engine;

namespace Tavit;

/// <summary>Finds tracks of a timeline.</summary>
public static class TimelineUtil
{
    /// <summary>The names from the root down to a track.</summary>
    public static List<string> GetTrackPath(Track? track)
    {
        var path = new List<string>();
        for (; track != null; track = track.Parent) path.Insert(0, track.Name);
        return path;
    }

    /// <summary>The track at a path of exact names. Among tracks of one name, the first that leads to the end counts.</summary>
    public static Track? FindTrackFromPath(TimelineAsset? timeline, ReadOnlySpan<string> path) => Find(timeline?.RootTracks ?? [], path);

    static Track? Find(IReadOnlyList<Track> tracks, ReadOnlySpan<string> path)
    {
        if (path.Length == 0) return null;
        foreach (var track in tracks)
        {
            if (track.Name != path[0]) continue;
            if (path.Length == 1) return track;
            if (Find(track.Children, path[1..]) is { } found) return found;
        }
        return null;
    }

    public static Track? GetRootTrackByName(TimelineAsset timeline, string trackName) => timeline.RootTracks.FirstOrDefault(t => t.Name == trackName);

    /// <summary>All tracks of a kind, siblings together, then what lies below them.</summary>
    public static List<T> GetAllTracksOfType<T>(TimelineAsset timeline) where T : Track
    {
        var found = new List<T>();
        Collect(timeline.RootTracks);
        return found;

        void Collect(IReadOnlyList<Track> tracks)
        {
            found.AddRange(tracks.OfType<T>());
            foreach (var track in tracks) Collect(track.Children);
        }
    }

    /// <summary>The object that a track moves, found by the track's name, or by that name and "_N".</summary>
    public static SceneObject? GetSceneObjectBoundToTrack(Director director, string trackName)
    {
        if (director.Asset is not { } timeline) return null;
        foreach (var track in GetAllTracksOfType<Track>(timeline))
        {
            if (!track.Name.Equals(trackName, StringComparison.OrdinalIgnoreCase)
                && !track.Name.Equals(trackName + "_N", StringComparison.OrdinalIgnoreCase)) continue;
            if (director.GetBinding(track) is { } target) return target as SceneObject ?? (target as Component)?.Object;
        }
        return null;
    }
}
