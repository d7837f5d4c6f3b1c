/*
 * Stages a touch of hands between two performers on an empty training stage. Build gives the
 * camera director the film from Film, then takes a dance template whose own timeline moves the
 * arms, adds a body track for each performer to it, and lets the master of the whole show lead its
 * director. With "--clips", LetClipsLead first swaps the arm tracks for ones that share a single
 * target. While the show runs, the shot tracker passes camera cuts on to the performers' spring
 * managers. Playing comes last, when all tracks are bound.
 */
using DALU2;
using DALU2.Live.Character;

namespace Gallery;

/// <summary>
/// "--who 9,24": any two instructors. Their hands meet, whatever their sizes, and their hair is calm when the camera cuts. With "--clips on" the
/// timeline's clips say where, and one setting serves for any touch.
/// </summary>
public sealed class HighFive : StageExhibit
{
    public override string About => "Any two instructors give each other a high five, whatever their sizes.";

    /// <summary>
    /// The master's duration, the clip of places and the end of the second camera shot are all
    /// taken from this, so they end together.
    /// </summary>
    const float Length = 4.6f;

    readonly CameraShotChangeTracker cuts = new();

    public override async Task Build()
    {
        await OpenEmptyStage(LiveSceneType.Training);
        var performers = await LoadPerformers((Option("--who") ?? "9,24").Split(',').Select(int.Parse));
        var timelines = LiveTimelineManager.Instance;
        var (whole, cameras) = (timelines.MVDirectorSet, timelines.MVDirectorSet.GetSubDirector("Camera")!);
        whole.Master.FixedDuration = Length;
        cameras.Asset = Film();
        PutOnStage(performers);

        var dance = Resources.Load<Template>("Live/Dances/HighFive")!.Instantiate();
        var reach = dance.Get<Director>()!;
        // A track's name is the path of the object it drives. The body tracks are added after this
        // loop because they are bound to the performers' animators, not to objects of the dance.
        foreach (var track in reach.Asset!.OutputTracks) reach.Bind(track, dance.Transform.Find(track.Name)!.Object);
        if (Option("--clips") != null) LetClipsLead(dance, reach);
        AnimationClip[] slaps = [await Load<AnimationClip>("motions/highfive_1"), await Load<AnimationClip>("motions/lowfive_1")];
        // The clips and the places go by index, so "--who" may name two men at most: the first
        // gets highfive_1, the second lowfive_1.
        for (int i = 0; i < performers.Length; i++)
        {
            var (view, place) = (LiveCharacterManager.Instance.GetCharacterView(i)!, dance.Transform.Find($"Place {i}")!);
            view.Transform.SetPlace(place.Position, place.Rotation);
            var body = reach.Asset.Add<AnimationTrack>($"Body {i}");
            body.AddClip(slaps[i], 0, slaps[i].Length);
            reach.Bind(body, view.Animator);
        }
        whole.Master.Lead(reach);

        var springs = new CameraShotSpringManagerUpdater();
        springs.SetSpringManagers(performers.Select((_, i) => LiveCharacterManager.Instance.GetCharacterView(i)!.CharacterRoot.Object.Get<SpringManager>()!));
        cuts.RegisterCameraShots(cameras.Asset);
        cuts.AddListener(springs);
        EachFrame(() => cuts.PerformTracking(cameras));
        timelines.Play();
    }

    /// <summary>Each hand keeps its way to the point where they touch; the point rises and sinks with both men.</summary>
    static void LetClipsLead(SceneObject dance, Director reach)
    {
        // The shared target is the mark that stands exactly over the middle and higher than 1;
        // moving it sideways in the template would leave nothing to find here.
        var touch = dance.Transform.Children.First(mark => mark.LocalPosition is { X: 0, Z: 0, Y: > 1 });
        // ToArray takes a copy first, as the loop adds tracks to the asset it reads from.
        foreach (var old in reach.Asset!.OutputTracks.OfType<LiveCharacterIKTimelineTrack>().ToArray())
        {
            var limb = dance.Transform.Find(old.Name)!.Object.Get<CharacterIK>()!;
            // Without this the old track would still be bound to the limb that the new one drives.
            reach.Bind(old, null);
            var setting = new CharacterIKSettingV2();
            AuthoredMember.Find(typeof(CharacterIKSettingV2), "_targetPosition")!.Set(setting, touch);
            limb._characterIKSettings = [setting];
            var track = reach.Asset.Add<CharacterIKTimelineTrack>(old.Name);
            // The clip runs from 0.6 to 1.9. With its easing it has full weight from 0.95 to 1.6,
            // so the slap has to fall between these.
            var clip = track.AddClip(new CharacterIKTimelineClip
            {
                Setting = { Enabled = true, PivotType = CharacterIKSettingV2.PivotType.Character, PositionCharacterWeights = [.5f, .5f] },
            }, .6, 1.3);
            (clip.EaseIn, clip.EaseOut) = (.35, .3);
            reach.Bind(track, limb);
        }
    }

    /// <summary>From the side, then nearer while they part.</summary>
    static TimelineAsset Film()
    {
        var timeline = new TimelineAsset();
        timeline.Add<CharacterPositionTimelineTrack>("Places").AddClip(new CharacterPositionTimelineClip(), 0, Length);
        var way = timeline.Add<AnimationTrack>("Camera");
        way.AddClip(Fly(new(-.3f, 1.3f, 4), new(.2f, 1.3f, 3.7f), new(0, 1.1f, 0)), 0, 2);
        // The camera jumps at second 2, from X 0.2 to X 1.5, which is the cut the springs have to
        // hear of.
        way.AddClip(Fly(new(1.5f, 1.7f, 2.3f), new(1.3f, 1.6f, 2.1f), new(0, 1.35f, 0)), 2, Length - 2);
        var camera = LiveApplication.Instance.MainCamera;
        camera.FieldOfView = 34;
        LiveTimelineManager.Instance.MVDirectorSet.GetSubDirector("Camera")!.Bind(way, camera.Object.GetOrAdd<Animator>());
        return timeline;
    }

    /// <summary>
    /// The rotations are worked out from both end points, so the camera faces lookAt at the start
    /// and at the end of its way.
    /// </summary>
    static AnimationClip Fly(Vector3 from, Vector3 to, Vector3 lookAt) => new()
    {
        Length = 2, Poses = [new("", .5f) { Positions = [from, to], Rotations = [Turn.Look(lookAt - from), Turn.Look(lookAt - to)] }],
    };
}
