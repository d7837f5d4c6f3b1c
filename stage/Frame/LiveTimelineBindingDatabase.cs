namespace DALU2;

/// <summary>Objects of the stage for tracks, by the names of both.</summary>
public sealed class LiveTimelineBindingAsset : DataAsset
{
    public sealed class BindingLink
    {
        /// <summary>The track's name. The first link that has it counts.</summary>
        [Authored] public string TrackId = "";
        /// <summary>From the scene's root down, as in "/Stage/Lamp".</summary>
        [Authored] public string ObjectPath = "";
    }

    [Authored] public List<BindingLink> BindingLinks = [];
}

/// <summary>Gives tracks the objects of the stage that they move, which no timeline knows when it is made.</summary>
public sealed class LiveTimelineBindingDatabase : Component
{
    [Authored] LiveTimelineBindingAsset? _timelineBindingAsset;

    public LiveTimelineBindingAsset? TimelineBindingAsset { get => _timelineBindingAsset; set => _timelineBindingAsset = value; }

    public string? FindObjectPathByTrackId(string trackId) =>
        _timelineBindingAsset?.BindingLinks.Find(link => link.TrackId == trackId)?.ObjectPath;

    /// <summary>Tracks without a link, and those whose object isn't there, keep what they have.</summary>
    public void SetTimelineBindings(IReadOnlyDictionary<string, SceneObject> objectPathMap, IEnumerable<Director> directors)
    {
        foreach (var director in directors)
            foreach (var track in director.Asset?.OutputTracks ?? [])
                if (FindObjectPathByTrackId(track.Name) is { } path && objectPathMap.TryGetValue(path, out var thing)) director.Bind(track, thing);
    }

    /// <summary>The same for one stage, with whose name the paths begin; only what has a link is looked for.</summary>
    public void SetTimelineBindings(Transform stage, IEnumerable<Director> directors)
    {
        string root = $"/{stage.Name}";
        var map = new Dictionary<string, SceneObject> { [root] = stage.Object };
        foreach (var link in _timelineBindingAsset?.BindingLinks ?? [])
            if (link.ObjectPath.StartsWith(root + "/", StringComparison.Ordinal) && stage.Find(link.ObjectPath[(root.Length + 1)..]) is { } place)
                map[link.ObjectPath] = place.Object;
        SetTimelineBindings(map, directors);
    }

    /// <param name="exceptionTransform">Left out with all that lies below it.</param>
    public static Dictionary<string, SceneObject> LoadObjectPathMap(Scene scene, Transform? exceptionTransform = null)
    {
        var map = new Dictionary<string, SceneObject>();
        foreach (var root in scene.Roots) Add(root.Transform);
        return map;

        void Add(Transform place)
        {
            if (place == exceptionTransform) return;
            string path = "/" + place.Object.Path;
            if (map.ContainsKey(path)) Log.Error("オブジェクトのパスが重複しています: " + path);
            map[path] = place.Object;
            foreach (var child in place.Children) Add(child);
        }
    }
}
