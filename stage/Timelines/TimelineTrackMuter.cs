namespace Tavit;

/// <summary>Lets tracks move their targets only while the time lies within one of their clips. Outside, others have them.</summary>
public sealed class TimelineTrackMuter
{
    readonly List<Entry> entries = [];

    /// <param name="Ranges">Of the clips that the track had when it was added, by their start.</param>
    sealed record Entry(Track Track, (double Start, double End)[] Ranges)
    {
        public object? Target;
        public bool IsBound;

        public bool Contains(double time)
        {
            foreach (var (start, end) in Ranges)
            {
                if (start > time) return false;
                if (time <= end) return true;
            }
            return false;
        }
    }

    public int TrackCount => entries.Count;

    public Track GetTrackAsset(int index) => entries[index].Track;

    public void ClearTracks() => entries.Clear();

    /// <returns>The track's number, which stays the same when it is added again; -1 for none.</returns>
    public int AddTrack(Track? track)
    {
        if (track == null) return -1;
        int index = IndexOf(track);
        if (index >= 0) return index;
        entries.Add(new(track, [.. track.Clips.Select(clip => (clip.Start, clip.End)).OrderBy(range => range.Start)]));
        return entries.Count - 1;
    }

    /// <summary>To leave the track free until its first clip, take away the director's own binding.</summary>
    /// <returns>False when the track was never added.</returns>
    public bool BindTrack(Track track, object? target)
    {
        int index = IndexOf(track);
        if (index < 0) Log.Warning($"トラックが見つかりません: <b>{track.Name}</b>");
        BindTrack(index, target);
        return index >= 0;
    }

    public void BindTrack(int trackIndex, object? target)
    {
        if (trackIndex >= 0 && trackIndex < entries.Count) (entries[trackIndex].Target, entries[trackIndex].IsBound) = (target, false);
    }

    /// <summary>Once a frame, before the director: while it plays, it shows a frame later.</summary>
    public void Apply(Director director) => Apply(director, Time.Delta);

    public void Apply(Director director, float deltaTime)
    {
        double time = director.Time + (director.State == DirectorState.Playing ? deltaTime : 0);
        foreach (var entry in entries)
        {
            bool isInside = entry.Contains(time);
            if (isInside == entry.IsBound) continue;
            entry.IsBound = isInside;
            director.Bind(entry.Track, isInside ? entry.Target : null);
        }
    }

    int IndexOf(Track track)
    {
        for (int i = 0; i < entries.Count; i++)
            if (entries[i].Track == track) return i;
        return -1;
    }
}
