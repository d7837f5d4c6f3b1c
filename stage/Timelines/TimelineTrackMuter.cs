using Engine;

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

    /// <summary>Adding it again changes nothing.</summary>
    public void AddTrack(Track track)
    {
        if (Find(track) != null) return;
        entries.Add(new(track, [.. track.Clips.Select(clip => (clip.Start, clip.End)).OrderBy(range => range.Start)]));
    }

    /// <summary>Whoever wants the track to be free until its first clip takes away the director's own binding.</summary>
    public void BindTrack(Track track, object target)
    {
        if (Find(track) is { } entry) (entry.Target, entry.IsBound) = (target, false);
        else Log.Warning($"トラックが見つかりません: <b>{track.Name}</b>");
    }

    /// <summary>Once a frame, before the director: while it plays, it shows a frame later.</summary>
    public void Apply(Director director)
    {
        double time = director.Time + (director.State == DirectorState.Playing ? Time.Delta : 0);
        foreach (var entry in entries)
        {
            bool isInside = entry.Contains(time);
            if (isInside == entry.IsBound) continue;
            entry.IsBound = isInside;
            director.Bind(entry.Track, isInside ? entry.Target : null);
        }
    }

    Entry? Find(Track track)
    {
        foreach (var entry in entries)
            if (entry.Track == track) return entry;
        return null;
    }
}
