namespace Tests.Stage;

/// <summary>Authored tracks and the things that they work on.</summary>
public sealed class TrackTests : WorldTest
{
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
            Loop.Step();
            Assert.Null(muter.GetTrackAsset(0));
            Assert.Equal(isBound ? scene.Find<Animator>() : null, director.GetBinding(muter.GetTrackAsset(1)!));
            Assert.Equal(isBound ? "man" : null, TimelineUtil.GetSceneObjectBoundToTrack(director, "arms")?.Name);
        }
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
        Assert.Single(TimelineUtil.GetAllTracksOfType<EnableRendererTrack>(director.Asset!)).CacheRenderers(scene);
        foreach (double time in new[] { .5, 1.5, 2.5 })
        {
            director.Time = time;
            director.Evaluate();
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
        Assert.Equal((TimelineUtil.GetAnimationClip(clip), 3, 1.5), (TimelineUtil.GetAnimationClip(copy.Clips[0]), copy.End, copy.Clips[0].ToLocalTime(1.5)));
        source.AddClip(new NullTrackAsset(), 3, 1);
        Assert.Null(TimelineUtil.DuplicateAnimationTrack(timeline, source));
        Assert.Equal([source, copy], TimelineUtil.GetAllTracksByBindingType<Animator>(timeline));
    }
}
