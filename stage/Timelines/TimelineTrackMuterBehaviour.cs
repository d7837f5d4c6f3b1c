using Engine;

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

    /// <summary>Otherwise somebody else calls <see cref="Apply"/>.</summary>
    [Authored] public bool updateAutomatically = true;
    [Authored] public List<TrackBinder> TrackBinders { get; set; } = [];
    [Authored] public Director? Director { get; set; }

    TimelineTrackMuter muter = new();

    protected override void OnStarted() => InitializeTrackBindings();

    /// <summary>Looks for the tracks anew. What the director itself has bound stays until the first clip begins.</summary>
    public void InitializeTrackBindings()
    {
        muter = new();
        if (TrackBinders.Count == 0) return;
        if (Director.Alive() == null) Log.Error($"{this}: directorが指定されていません");
        else if (Director!.Asset is not { } timeline) Log.Error($"{this}: directorにタイムラインが当たっていません");
        else
            foreach (var binder in TrackBinders)
            {
                if (TimelineUtil.FindTrackFromPath(timeline, binder.trackPath) is not { } track)
                {
                    Log.Error($"{this}: タイムラインにトラックが見つかりません\n{string.Join('/', binder.trackPath)}");
                    continue;
                }
                muter.AddTrack(track);
                if (binder.bindTarget.Alive() is { } target) muter.BindTrack(track, target);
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
