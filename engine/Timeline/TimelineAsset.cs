namespace Engine;

/// <summary>Tracks of clips over a common time. It may be authored, or put together and changed while the game runs.</summary>
public sealed class TimelineAsset : DataAsset
{
    [Authored] List<Track> tracks = [];
    [Authored] double length;

    public TimelineAsset() { }

    public TimelineAsset(IEnumerable<Track> tracks) => this.tracks = [.. tracks];

    /// <summary>The tracks that hang directly below the asset, groups included.</summary>
    public IReadOnlyList<Track> RootTracks => tracks;

    /// <summary>All tracks that hold clips, in the order of their evaluation: each group's tracks at its place.</summary>
    public IEnumerable<Track> OutputTracks => tracks.SelectMany(t => t.WithChildren()).Where(t => t is not GroupTrack);

    /// <summary>Where the latest clip ends, unless a length was given.</summary>
    public double Duration
    {
        get => length > 0 ? length : OutputTracks.Select(t => t.End).Append(0).Max();
        set => length = value;
    }

    public T Add<T>(string name, Track? parent = null) where T : Track, new() => Add(new T { Name = name }, parent);

    public T Add<T>(T track, Track? parent = null) where T : Track
    {
        if (parent == null) tracks.Add(track); else parent.Add(track);
        return track;
    }

    public void Remove(Track track)
    {
        if (!tracks.Remove(track)) track.Parent?.Remove(track);
    }

    public Track? Find(string name) => tracks.SelectMany(t => t.WithChildren()).FirstOrDefault(t => t.Name == name);
}
