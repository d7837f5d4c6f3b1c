/*
 * Checks how timeline tracks are found, bound, copied and played on the parts of a figure. Make
 * puts a man with two renderers and a stopped director into a scene, together with a test's own
 * tracks and further markup. A test then sets the director's time and evaluates or steps, or plays
 * it in running time. Clips mostly last from 1 to 2, so that moments before, within and after them
 * can be compared.
 */
namespace Tests.Stage;

/// <summary>Authored tracks and the things that they work on.</summary>
public sealed class TrackTests : WorldTest
{
    /// <summary>
    /// The further markup lands directly in the root object, so a component given there is found
    /// with Get on the scene.
    /// </summary>
    static SceneObject Make(string tracks, string rest = "") => new Template($"""
        <Object>
          <Object id="man"> <Animator /> <Object name="Hat"> <MeshRenderer /> </Object> <Object name="Coat"> <MeshRenderer /> </Object> </Object>
          <Object id="show"> <Director playsOnLoad="false"> <asset> <tracks> {tracks} </tracks> </asset> </Director> </Object>
          {rest}
        </Object>
        """, "show").Instantiate();

    [Fact]
    public void A_scene_says_who_is_moved_by_a_track_while_it_has_clips()
    {
        // Of two groups with one name, the second has the track.
        var scene = Make("""
            <GroupTrack name="Man" />
            <GroupTrack name="Man"> <children>
              <AnimationTrack name="Arms"> <clips> <TimelineClip start="1" duration="1"> <asset> <AnimationClipAsset /> </asset> </TimelineClip> </clips> </AnimationTrack>
            </children> </GroupTrack>
            """, """
            <TimelineTrackMuterBehaviour Director="#show">
              <TrackBinders> <TrackBinder trackPath="Man Legs" bindTarget="#show" /> <TrackBinder trackPath="Man Arms" bindTarget="#man" /> </TrackBinders>
            </TimelineTrackMuterBehaviour>
            """);
        var director = scene.Find<Director>()!;
        var muter = scene.Get<TimelineTrackMuterBehaviour>()!;
        foreach (var (time, isBound) in new[] { (.5, false), (1.5, true), (2.5, false) })
        {
            director.Time = time;
            // The binding is changed during the step, from the time set before it; setting the
            // time alone wouldn't be enough.
            Loop.Step();
            // The first binder names Man Legs, which no group has, and yields null without
            // disturbing the second one.
            Assert.Null(muter.GetTrackAsset(0));
            Assert.Equal(isBound ? scene.Find<Animator>() : null, director.GetBinding(muter.GetTrackAsset(1)!));
            // The track is called Arms: this search by name ignores case.
            Assert.Equal(isBound ? "man" : null, TimelineUtil.GetSceneObjectBoundToTrack(director, "arms")?.Name);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_a_clip_that_had_him_for_a_while_a_man_goes_on_with_what_he_did(bool byTimeline)
    {
        var scene = Make("<AnimationTrack name='Wave' />", """
            <Object id="walk"> <Director> <asset> <tracks> <AnimationTrack /> </tracks> </asset> </Director> </Object>
            <TimelineTrackMuterBehaviour Director="#show"> <TrackBinders> <TrackBinder trackPath="Wave" bindTarget="#man" /> </TrackBinders> </TimelineTrackMuterBehaviour>
            """);
        // The show comes before the walk in the scene, which fixes the order of the two directors.
        var (man, show, other) = (scene.Find<Animator>()!, scene.FindAll<Director>()[0], scene.FindAll<Director>()[1]);
        AnimationClip walk = Way(9, 9), wave = Way(1, -1);
        ((AnimationTrack)show.Asset!.RootTracks[0]).AddClip(wave, 1, 1);
        // The last moment looked at is 2.5, after the show's only clip has ended at 2, so the show
        // is given a longer duration.
        show.FixedDuration = 9;
        if (byTimeline)
        {
            ((AnimationTrack)other.Asset!.RootTracks[0]).AddClip(walk, 0, 9);
            other.Bind(other.Asset.RootTracks[0], man);
        }
        else man.Play(walk);
        show.Play();
        // The walk covers 1 per second. At 1.5 the wave is half done, at -.5. At 2.5 a walk run by
        // its own director has gone on unseen to 2.5, while one played by the animator waited
        // during the wave and is at 1.5.
        foreach (float place in new[] { .5f, -.5f, byTimeline ? 2.5f : 1.5f })
        {
            Run(place == .5f ? .5 : 1);
            Assert.Equal(place, man.Transform.Find("Hat")!.LocalPosition.X, .05f);
        }

        // With 1 / length samples per second, the two positions are exactly the clip's length
        // apart.
        static AnimationClip Way(float length, float end) =>
            new() { Length = length, Poses = [new("Hat", 1 / length) { Positions = [default, new(end, 0, 0)] }] };
    }

    [Theory]
    [InlineData("rendererNames='Coat'", true, false)]
    [InlineData("useAllRenderers='true'", false, false)]
    [InlineData("rendererNames='coat'", true, true)]
    public void Parts_of_a_figure_stay_as_the_last_clip_left_them(string which, bool hasHat, bool hasCoat)
    {
        var scene = Make($"""
            <EnableRendererTrack {which}> <clips> <TimelineClip start="1" duration="1"> <asset> <EnableRendererTrackAsset EnableRenderers="false" /> </asset> </TimelineClip> </clips> </EnableRendererTrack>
            """);
        var director = scene.Find<Director>()!;
        var renderers = scene.FindAll<Renderer>();
        // The track has to be given the scene's renderers before it is evaluated, as it isn't
        // bound to anything here.
        Assert.Single(TimelineUtil.GetAllTracksOfType<EnableRendererTrack>(director.Asset!)).CacheRenderers(scene);
        foreach (double time in new[] { .5, 1.5, 2.5 })
        {
            director.Time = time;
            director.Evaluate();
            // The expectation is the same within the clip and after it. Names of renderers must
            // match in case, so 'coat' leaves both parts on.
            Assert.Equal(time < 1 ? (true, true) : (hasHat, hasCoat), (renderers[0].Enabled, renderers[1].Enabled));
        }
    }

    [Fact]
    public void A_track_can_be_played_once_more_for_somebody_else()
    {
        var timeline = new TimelineAsset();
        var source = timeline.Add<AnimationTrack>("Dance");
        var clip = source.AddClip(new AnimationClip(), 1, 2);
        (clip.ClipIn, clip.TimeScale) = (.5, 2);
        var copy = TimelineUtil.DuplicateAnimationTrack(timeline, source, timeline.Add<GroupTrack>("Others"))!;
        Assert.Equal(["Others", "Dance"], TimelineUtil.GetTrackPath(copy));
        // The copy refers to the same animation and keeps the timing: it ends at 1 + 2 = 3, and
        // time 1.5 is .5 + (1.5 - 1) * 2 = 1.5 within the animation.
        Assert.Equal((TimelineUtil.GetAnimationClip(clip), 3, 1.5), (TimelineUtil.GetAnimationClip(copy.Clips[0]), copy.End, copy.Clips[0].ToLocalTime(1.5)));
        // A clip without an animation makes the duplication return null. The list below shows that
        // no half-made track is left in the timeline.
        source.AddClip(new NullTrackAsset(), 3, 1);
        Assert.Null(TimelineUtil.DuplicateAnimationTrack(timeline, source));
        Assert.Equal([source, copy], TimelineUtil.GetAllTracksByBindingType<Animator>(timeline));
    }
}
