/*
 * Checks how effects are shared out over groups of lamps, and how beams are coloured, aimed and
 * cut. Make builds a root with the lamps a to d and puts the test's own text after them, so
 * components in that text land on the root, beside the manager. Tests of clips bind a director's
 * first track to that root and evaluate it at its start, while the others call targets, lamps,
 * beams or a camera directly. Witness takes the place of an effect and writes down which place
 * each lamp was given.
 */
using DALU2.Live.LightObject;

namespace Tests.Stage;

/// <summary>Moving lamps, and the timelines that move them.</summary>
public sealed class LampTests : WorldTest
{
    sealed class Witness : ILightObjectApplicable
    {
        public readonly List<(string, int, int, bool)> Calls = [];

        public void ApplyLightObject(LightObjectView view, int index, int count, bool flip) => Calls.Add((view.Object.Name, index, count, flip));
    }

    static SceneObject Make(string rest) => new Template($"""
        <Object>
          <LightObjectManager />
          <Object id="a"> <LightObjectView /> </Object> <Object id="b"> <LightObjectView /> </Object>
          <Object id="c"> <LightObjectView /> </Object> <Object id="d"> <LightObjectView /> </Object>
          {rest}
        </Object>
        """, "lamps").Instantiate();

    /// <summary>
    /// Symmetric lamps form pairs that share an index, so four lamps make two places, and the
    /// second of a pair is mirrored. Among groups, a whole group takes one place, and two symmetric
    /// groups are one pair, hence 0/1 for both. With _applyGroupIndex off, lamps keep the index
    /// they have within their own group.
    /// </summary>
    [Theory]
    [InlineData("<LightObjectGroup _lightObjectViews='#a #b #c' />", "a 0/3, b 1/3, c 2/3")]
    [InlineData("<LightObjectGroup _symmetric='true' _lightObjectViews='#a #b #c #d' />", "a 0/2, b 0/2 mirrored, c 1/2, d 1/2 mirrored")]
    [InlineData("<LightObjectGroups _lightObjectGroups='#one #two' />", "a 0/2, b 0/2, c 1/2, d 1/2")]
    [InlineData("<LightObjectGroups _lightObjectGroups='#one #two' _symmetric='true' />", "a 0/1, b 0/1, c 0/1 mirrored, d 0/1 mirrored")]
    [InlineData("<LightObjectGroups _lightObjectGroups='#one #two' _applyGroupIndex='false' _symmetric='true' />",
        "a 0/2, b 1/2, c 0/2 mirrored, d 1/2 mirrored")]
    public void Each_lamp_of_a_bank_learns_its_place(string target, string expected)
    {
        var stage = Make($"""
            <Object id="one"> <LightObjectGroup _lightObjectViews="#a #b" /> </Object> <Object id="two"> <LightObjectGroup _lightObjectViews="#c #d" /> </Object>
            {target}
            """);
        var witness = new Witness();
        stage.Get<LightObjectAnimationTarget>()!.Apply(witness);
        Assert.Equal(expected, string.Join(", ", witness.Calls.Select(c => $"{c.Item1} {c.Item2}/{c.Item3}{(c.Item4 ? " mirrored" : "")}")));
    }

    /// <summary>Upright in their own space, where y is the way to the viewer: lamps of a pair lean apart, those of a row fan out.</summary>
    [Theory]
    [InlineData("LightObjectRotation", "RotationSystem='Gyro' GyroRotations='0,30'", -.5f, .5f)]
    [InlineData("LightObjectSpread", "Angles='60'", -.5f, .5f)]
    public void Lamps_lean_as_their_clip_says(string family, string values, float first, float second)
    {
        // The second of a symmetric pair is mirrored. Naming b first makes a the mirrored one, so
        // a leans by -30° and b by 30°, with sin 30° = .5. A spread of 60° over two lamps comes to
        // the same.
        string group = family == "LightObjectSpread" ? "_lightObjectViews='#a #b'" : "_symmetric='true' _lightObjectViews='#b #a'";
        var stage = Make($"""
            <LightObjectGroup {group} />
            <Object id="show"> <Director playsOnLoad="false"> <asset> <tracks>
              <{family}TimelineTrack> <clips> <TimelineClip duration="2"> <asset> <{family}TimelineClip {values} /> </asset> </TimelineClip> </clips> </{family}TimelineTrack>
            </tracks> </asset> </Director> </Object>
            """);
        var director = stage.Find<Director>()!;
        director.Bind(director.Asset!.OutputTracks.First(), stage);
        director.Evaluate();
        // Evaluate hands the clip's rotation to the lamps, and their transforms are read after the
        // step that follows.
        Loop.Step();
        var lamps = stage.FindAll<LightObjectView>();
        Assert.Equal(first, lamps[0].Transform.Forward.X, .001f);
        Assert.Equal(second, lamps[1].Transform.Forward.X, .001f);
    }

    [Fact]
    public void A_gradation_leaves_lamps_without_a_face_alone()
    {
        var stage = Make("""
            <Object id="beam"> <ColorObject /> <LightObjectBeamView _colorObject="#beam" /> <LightObjectView BeamView="#beam" /> </Object>
            <LightObjectGroup _lightObjectViews="#beam" />
            <Object id="show"> <Director playsOnLoad="false"> <asset> <tracks> <LightObjectColorTimelineTrack> <clips> <TimelineClip duration="1"> <asset>
              <LightObjectColorTimelineClip SeparateColors="true" SourceColors="FFFFFF 000000">
                <Animation IsLineGradation="true" />
              </LightObjectColorTimelineClip>
            </asset> </TimelineClip> </clips> </LightObjectColorTimelineTrack> </tracks> </asset> </Director> </Object>
            """);
        var director = stage.Find<Director>()!;
        director.Bind(director.Asset!.OutputTracks.First(), stage);
        var faults = new List<string>();
        // Trouble is caught through the log during this one evaluation, not as an exception. Both
        // method groups make equal delegates, so the second takes off what the first put on.
        Log.Written += faults.Add;
        director.Evaluate();
        Log.Written -= faults.Add;
        Assert.Empty(faults);
    }

    [Theory]
    [InlineData(20, 35)]
    [InlineData(-70, 120)]
    [InlineData(0, 0)]
    [InlineData(180, 0)]
    public void A_head_with_two_axes_points_where_one_with_a_free_joint_would(float x, float y)
    {
        const string Head = "<Object id='pan'> <Object id='tilt' /> </Object>";
        var stage = Make($"<Object id='lamp'> <LightObjectView _horizontalRotationTransform='#pan' _verticalRotationTransform='#tilt' /> {Head} </Object>");
        // Make has already built the lamps a to d, so the one with the joints is the last.
        var lamp = stage.FindAll<LightObjectView>()[^1];
        lamp.Rotation.Rotation = Turn.FromAngles(x, y, 0);
        lamp.IsRotationChanged = true;
        Loop.Step();
        var (tilt, pan) = LightObjectView.SeparateMovingHeadRotationAngle(lamp.Rotation.Rotation);
        // Directions are compared, not angles: a tilt of t with a pan of p points the same way as
        // -t with p + 180°, and a turn about the beam itself doesn't change where it points. The
        // tilt about x has to be applied before the pan about z.
        var way = Vector3.Transform(Vector3.Transform(Vector3.UnitZ, Turn.About(Vector3.UnitX, tilt)), Turn.About(Vector3.UnitZ, pan));
        Assert.True(Vector3.Distance(way, Vector3.Transform(Vector3.UnitZ, lamp.Rotation.Rotation)) < .001f, $"{tilt} {pan} {way}");
    }

    [Fact]
    public void What_tints_a_lamp_tints_each_part_of_its_beam()
    {
        // The song's red multiplies what the parts bring: white × red is red, green × red is
        // black, and the third part, green again, is black too.
        var beam = Make("""
            <Object id="song"> <ColorObject _gammaColor="FF0000" /> </Object>
            <Object id="beam">
              <ColorObject _multiplyColor="#song" />
              <LightObjectBeamView _colorObject="#beam" SubBeamCount="3" IsSubBeamColorEnabled="true" SubBeamColors="FFFFFF 00FF00" />
            </Object>
            """).Find<LightObjectBeamView>()!;
        // The third one goes on with the last colour.
        Assert.Equal([new(1, 0, 0), new(0, 0, 0), new(0, 0, 0)], new[] { 0, 1, 2 }.Select(beam.ColorOf));
    }

    [Fact]
    public void Beams_of_the_stages_lamps_can_be_brighter_than_their_flares()
    {
        Content.ShipBuilt();
        var clip = new LightObjectSettingTimelineClip { BeamLightnessMultiplier = 2 };
        foreach (var lamp in Resources.Load<Template>("Stage/Lamps")!.Instantiate().FindAll<LightObjectView>())
        {
            clip.ApplyLightObject(lamp, 0, 1, flip: false);
            Assert.Equal((2, 1), (lamp.BeamView!.GetGammaColorMultiplier(), lamp.LensFlareView!.GetGammaColorMultiplier()));
        }
    }

    [Fact]
    public void A_beam_is_cut_where_the_picture_ends()
    {
        var camera = new SceneObject("eye").Add<Camera>();
        (camera.Near, camera.Far, camera.FieldOfView, camera.Aspect) = (1, 100, 90, 1);
        // At 90° and a square picture the view reaches 10 m to the side at a depth of 10 m. The
        // line from x = 0 to 40 leaves it at 10 / 40 = .25, as start and end are fractions of the
        // line. Behind the eye nothing of it is left and the result is false.
        Assert.True(camera.Frustum.TryClip(new(0, 0, 10), new(40, 0, 10), out float start, out float end));
        Assert.Equal((0, .25f), (start, MathF.Round(end, 3)));
        Assert.False(camera.Frustum.TryClip(new(0, 0, -10), new(40, 0, -10), out _, out _));
    }
}
