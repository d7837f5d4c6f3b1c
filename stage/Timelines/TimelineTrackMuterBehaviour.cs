namespace Tavit;

/// <summary>A <see cref="TimelineTrackMuter"/> for a director of the scene.</summary>
public sealed class TimelineTrackMuterBehaviour : Component
{
    public sealed class TrackBinder
    {
        /// <summary>Names from a root track down.</summary>
        [Authored] public string[] trackPath = [];
        [Authored] public SceneObject? bindTarget;
    }

    /// <summary>Otherwise <see cref="Apply"/> has to be called.</summary>
    [Authored] public bool updateAutomatically = true;
    [Authored] public List<TrackBinder> TrackBinders { get; set; } = [];
    [Authored] public Director? Director { get; set; }

    readonly TimelineTrackMuter muter = new();
    /// <summary>The muter's number of each binder's track; -1 where there is none.</summary>
    int[] binderToMuterMap = [];

    public int BinderCount => TrackBinders.Count;

    /// <summary>Counts from the next <see cref="InitializeTrackBindings"/> on.</summary>
    public void SetBindTarget(int binderIndex, SceneObject? target) => TrackBinders[binderIndex].bindTarget = target;

    public Track? GetTrackAsset(int binderIndex) => binderToMuterMap[binderIndex] is >= 0 and var index ? muter.GetTrackAsset(index) : null;

    protected override void OnStarted() => InitializeTrackBindings();

    /// <summary>Looks for the tracks anew. What the director itself has bound stays until the first clip begins.</summary>
    public void InitializeTrackBindings()
    {
        FindTracks();
        for (int i = 0; i < binderToMuterMap.Length; i++) muter.BindTrack(binderToMuterMap[i], TrackBinders[i].bindTarget);
    }

    public void FindTracks()
    {
        muter.ClearTracks();
        binderToMuterMap = [.. TrackBinders.Select(_ => -1)];
        if (BinderCount == 0) return;
        if (Director.Alive() == null) Log.Error($"{this}: directorが指定されていません");
        else if (Director!.Asset is not { } timeline) Log.Error($"{this}: directorにタイムラインが当たっていません");
        else
            for (int i = 0; i < BinderCount; i++)
            {
                string[] path = TrackBinders[i].trackPath;
                binderToMuterMap[i] = muter.AddTrack(TimelineUtil.FindTrackFromPath(timeline, path));
                if (binderToMuterMap[i] < 0) Log.Error($"{this}: タイムラインにトラックが見つかりません\n{string.Join('/', path)}");
            }
    }

    public void Apply()
    {
        if (Director.Alive() is { } director) muter.Apply(director);
    }

    protected override void OnUpdate()
    {
        if (updateAutomatically) Apply();
    }
}
