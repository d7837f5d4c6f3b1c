/*
 * Plays clips on timeline tracks and checks what reaches the bound object: a transform, a
 * rotation, materials, a number or a material property. Play builds a director with one track,
 * binds the target and evaluates at once, so the tests can look at the result as soon as it
 * returns. Those about the end of a timeline keep the director and stop it. The lyrics test builds
 * its own timeline, because it looks at the clips and binds nothing.
 */
using DALU2;

namespace Tests.Stage;

/// <summary>Tracks that set plain values.</summary>
public sealed class PlainTrackTests : WorldTest
{
    /// <summary>
    /// Evaluate comes last, as it applies the clip to what is bound by then. The clip begins at 0,
    /// so a director that has not been moved already stands on it.
    /// </summary>
    static Director Play<T>(ClipAsset clip, object target) where T : Track, new()
    {
        var director = new SceneObject("Director").Add<Director>();
        var timeline = new TimelineAsset();
        var track = timeline.Add<T>("");
        track.AddClip(clip, 0, 1);
        director.Asset = timeline;
        director.Bind(track, target);
        director.Evaluate();
        return director;
    }

    [Fact]
    public void A_thing_is_placed_in_the_world_or_beside_its_parent_but_its_size_is_its_own()
    {
        var parent = new SceneObject("Parent");
        (parent.Transform.LocalPosition, parent.Transform.LocalScale) = (new(1, 0, 0), new(2));
        var thing = new SceneObject("Thing", parent.Transform);
        Play<TransformTimelineTrack>(new TransformTimelineClip { LocalPosition = new(3, 0, 0), LocalScale = new(4) }, thing);
        // The parent's scale counts for the position, 1 + 2 * 3 = 7, but not for the size, which
        // stays the clip's 4 as a local scale.
        Assert.Equal((new Vector3(7, 0, 0), new Vector3(4)), (thing.Transform.Position, thing.Transform.LocalScale));
        Play<TransformTimelineTrack>(new TransformTimelineClip { IsLocalSpace = false, LocalPosition = new(3, 0, 0), ApplyScale = false }, thing);
        // In world space the parent is left out, so 3 stays 3. The 4 is left from the first clip,
        // since this one does not apply its scale.
        Assert.Equal((new Vector3(3, 0, 0), new Vector3(4)), (thing.Transform.Position, thing.Transform.LocalScale));
    }

    /// <summary>So does another one with the same timeline.</summary>
    [Theory]
    [InlineData(false, 90)]
    [InlineData(true, 0)]
    public void A_thing_faces_the_camera_until_its_timeline_ends(bool hasEnded, float angle)
    {
        // The camera sits on an object turned by 90 degrees about Y, so 90 is the angle that a
        // thing following it must take.
        var stage = new Template("<Object LocalRotation='0, 90, 0'> <LiveApplication /> <LiveStageObjectManager /> <Camera /> </Object>", "stage").Instantiate();
        LiveApplication.Instance.Initialize(new(), stage.Get<Camera>()!);
        SceneObject thing = new("Thing"), other = new("Other");
        var clip = new RotationTimelineClip { FollowCamera = true };
        var director = Play<RotationTimelineTrack>(clip, thing);
        Play<RotationTimelineTrack>(clip, other);
        // Stopping comes before the late updates, where following takes place. The stopped thing
        // therefore stays at 0, while the other, played from the same clip by its own director,
        // still turns to 90.
        if (hasEnded) director.Stop();
        LiveStageObjectManager.Instance.RunLateUpdates();
        Assert.Equal(angle, Turn.ToAngles(thing.Transform.Rotation).Y, .01f);
        Assert.Equal(90, Turn.ToAngles(other.Transform.Rotation).Y, .01f);
    }

    [Fact]
    public void A_thing_has_its_own_material_again_when_the_timeline_ends()
    {
        Material wood = new(Shader.Find("Plain", "#pass Surface"), "wood"), edge = new(wood, "edge"), snow = new(wood, "snow");
        var renderer = new SceneObject("Floor").Add<MeshRenderer>();
        renderer.Materials = [wood, edge];
        var director = Play<MaterialTimelineTrack>(new MaterialTimelineClip { Material = snow }, renderer.Object.Add<RendererGroup>());
        // The clip replaces just the first material; the second stays in its slot.
        Assert.Equal([snow, edge], renderer.Materials);
        director.Stop();
        Assert.Equal([wood, edge], renderer.Materials);
    }

    [Fact]
    public void Authors_read_what_is_sung_on_the_clips()
    {
        var timeline = new TimelineAsset();
        var track = timeline.Add<LyricsTimelineTrack>("");
        foreach (string text in (string[])["ラ・ラ・ラ", ""]) track.AddClip(new LyricsTimelineClip { Text = text }, 0, 1);
        var director = new SceneObject("Director").Add<Director>();
        director.Asset = timeline;
        director.Evaluate();
        Assert.Equal(["ラ・ラ・ラ", "-"], track.Clips.Select(clip => clip.DisplayName));
    }

    [Fact]
    public void Numbers_reach_what_waits_for_them()
    {
        var number = new SceneObject("Number").Add<FloatState>();
        Play<FloatTimelineTrack>(
            (FloatTimelineClip)Resources.Decode(
                typeof(FloatTimelineClip), "<FloatTimelineClip _value='2.5' />"u8.ToArray(), "clip", Resources.Source)!, number.Object);
        Assert.Equal(2.5f, number.Get());

        var renderer = new SceneObject("Floor").Add<MeshRenderer>();
        var group = renderer.Object.Add<RendererGroup>();
        Play<MaterialPropertyTimelineTrack>(
            new MaterialPropertyTimelineClip { PropertyName = "_Pattern", Type = MaterialPropertyType.Float, FloatValue = 3 },
            group.Object);
        // This clip gives no Type, and its 5 must not arrive: the 3 of the clip before is still
        // there after a frame.
        Play<MaterialPropertyTimelineTrack>(new MaterialPropertyTimelineClip { PropertyName = "_Pattern", FloatValue = 5 }, group.Object);
        Loop.Step();
        Assert.Equal(3, renderer.Values.GetFloat("_Pattern"));
    }
}
