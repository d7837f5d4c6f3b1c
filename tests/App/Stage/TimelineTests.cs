/*
 * Tests the timeline manager with its stack of branches, then the helpers that bind, mute and
 * watch tracks. The constructor builds a stage with a master and two sub-directors, whose main
 * branch is called "MV". Tests of branches add sections with start and end in frames, set times by
 * hand, update the stack or reset it to a time, and compare the branch on top. Tests of helpers
 * mostly build timelines of their own.
 */
using DALU2;
using DALU2.Live.Character;

namespace Tests.App.Stage;

/// <summary>Branches of the show, and how tracks find those who dance.</summary>
public sealed class TimelineTests : WorldTest
{
    readonly LiveTimelineManager timelines;

    public TimelineTests()
    {
        var root = new Template("""
            <Object name="Stage">
              <LiveApplication /> <LiveStageObjectManager /> <LiveCharacterManager />
              <LiveTimelineManager> <_directorSet _masterDirector="#master"> <_subDirectorInfos>
                <DirectorInfo _name="Lights" _director="#lights" _evaluateOnUpdate="true" /> <DirectorInfo _name="Dance" _director="#dance" />
              </_subDirectorInfos> </_directorSet> </LiveTimelineManager>
              <Object id="lights"> <Director /> </Object> <Object id="dance"> <Director /> </Object>
              <Object id="master"> <Director playsOnLoad="false"> <asset length="600" /> </Director> <Camera /> </Object>
            </Object>
            """, "stage").Instantiate();
        timelines = LiveTimelineManager.Instance;
        timelines.Initialize([], null, new(), autoUpdateTimelineBranch: false, DirectorWrap.Loop);
        LiveApplication.Instance.Initialize(new(), root.Find<Camera>()!);
        // The late functions of the stage don't run without this flag. It is static and one test
        // lowers it, so each set-up raises it anew.
        LiveApplication.Initialized = true;
    }

    static DirectorSet Directors()
    {
        var director = new SceneObject("section").Add<Director>();
        director.Asset = new() { Duration = 100 };
        return new(director);
    }

    /// <summary>
    /// Start and end are frames, 60 to the second. A section without a parent name can still take
    /// over from "MV". Parents are found whatever the case of their names, as "outer" finds
    /// "Outer".
    /// </summary>
    TimelineBranch Add(string name, int start, int end, string? parent = null)
    {
        var branch = new TimelineBranch(TimelineBranch.TypeEnum.TimelineBranch, name, Directors(), start, end, new()) { ParentName = parent };
        timelines.AddTimelineBranch(branch);
        return branch;
    }

    [Fact]
    public void Frames_are_rounded_to_the_nearest_and_halves_to_the_even_one()
    {
        // Halves show the rule: 1.5 and 2.5 both give 2, 0.5 and −0.5 give 0, and 36000.5 gives
        // 36000.
        Assert.Equal([0, 2, 2, 0, 36000], new[] { .5 / 60, 1.5 / 60, 2.5 / 60, -.5 / 60, 600 + .5 / 60 }.Select(LiveTimelineManager.ConvertTimeToFrame));
    }

    /// <summary>A section is seen from the frame before its first one is due, and comes only once.</summary>
    [Fact]
    public void Sections_take_over_at_their_time_and_give_back_at_the_scenes_time()
    {
        var outer = Add("Outer", 100, 400, "MV");
        var inner = Add("Inner", 150, 200, "outer");
        var log = new List<string>();
        outer.ActiveChanged += isActive => log.Add($"outer {isActive}");
        inner.Started += () => log.Add("inner starts");
        inner.Ended += () => log.Add("inner ends");

        // Frame 98 is one too early for a section that starts at 100. At 99 it takes over, and its
        // own time starts from 0.
        timelines.MVDirectorSet.Time = 98 / 60d;
        timelines.UpdateTimelineBranchStack();
        Assert.Equal("MV", timelines.CurrentTimelineBranch!.Name);
        timelines.MVDirectorSet.Time = 99 / 60d;
        timelines.UpdateTimelineBranchStack();
        Assert.Equal((outer, 0d), (timelines.CurrentTimelineBranch, outer.DirectorSet.Time));
        // SceneTime counts from the start of the show, not of the section: 149 is one frame before
        // the inner section's 150, which then becomes the current frame.
        outer.SceneTime = 149 / 60d;
        timelines.UpdateTimelineBranchStack();
        Assert.Equal((inner, 150), (timelines.CurrentTimelineBranch, timelines.SceneFrame));
        inner.SceneTime = 199 / 60d;
        timelines.UpdateTimelineBranchStack();
        Assert.Equal((outer, 200), (timelines.CurrentTimelineBranch, timelines.SceneFrame));
        // Frame 160 lies within the inner section, yet that has had its turn. Only the reset below
        // forgets this and enters it again.
        outer.SceneTime = 160 / 60d;
        timelines.UpdateTimelineBranchStack();
        Assert.Equal(outer, timelines.CurrentTimelineBranch);
        // The outer section is told that it rests before the inner one starts, and that it is
        // active again only after the inner one has ended.
        Assert.Equal("outer True, outer False, inner starts, inner ends, outer True", string.Join(", ", log));
        timelines.ResetTimelineBranchStack(160 / 60d);
        Assert.Equal(inner, timelines.CurrentTimelineBranch);
    }

    /// <summary>Its clips may move what belongs to the stage.</summary>
    [Fact]
    public void What_a_section_has_moved_is_back_when_the_show_goes_on()
    {
        var thing = new SceneObject("thing").Transform;
        var section = Add("Section", 100, 200);
        var track = section.MasterDirector.Asset!.Add<TransformTimelineTrack>("");
        track.AddClip(new TransformTimelineClip { LocalPosition = new(3, 0, 0) }, 0, 100);
        section.MasterDirector.Bind(track, thing.Object);
        // The thing has to be restored after a second visit just as after the first. The compared
        // pairs hold the round so that a failure names it.
        foreach (int round in new[] { 1, 2 })
        {
            timelines.ResetTimelineBranchStack(2);
            Loop.Step();
            Assert.Equal((round, 3), (round, thing.LocalPosition.X));
            // One frame before its end at 200 the section gives way, and the clip's x of 3 goes
            // with it.
            section.SceneTime = 199 / 60d;
            timelines.UpdateTimelineBranchStack();
            Assert.Equal((round, 0), (round, thing.LocalPosition.X));
        }
    }

    [Fact]
    public void A_section_without_its_parent_keeps_all_behind_it_away()
    {
        // Two seconds are frame 120, where these sections would be due. "Orphan" can't be entered
        // without its parent and blocks "Late" behind it. The count is 3 including "MV", since
        // "LATE" is taken for a second "Late" and left out.
        Add("Orphan", 100, 200, "Nobody");
        Add("Late", 100, 200);
        Add("LATE", 100, 200);
        timelines.ResetTimelineBranchStack(2);
        Assert.Equal(("MV", 3), (timelines.CurrentTimelineBranch!.Name, timelines.AllTimelineBranches.Count));
    }

    sealed class Counter : ClipAsset
    {
        public int Count;

        /// <summary>
        /// The behaviour counts on its asset, so a test can read the number without getting hold of
        /// the behaviour.
        /// </summary>
        protected override ClipBehaviour CreateBehaviour() => new Behaviour { Owner = this };

        sealed class Behaviour : ClipBehaviour
        {
            public required Counter Owner;

            protected override void OnFrame(in TimelineFrame frame) => Owner.Count++;
        }
    }

    /// <summary>Lights go on while the show rests.</summary>
    [Theory]
    [InlineData(false, 5, 0)]
    [InlineData(true, 5, 5)]
    public void Each_timeline_is_shown_once_a_frame_and_in_a_pause_only_those_that_want_it(bool isPlaying, int lights, int dance)
    {
        // The spread runs the lambda for both names here, so the directors have their assets
        // before the first step. Lower-case names find "Lights" and "Dance".
        Counter[] counters = [.. new[] { "lights", "dance" }.Select(name =>
        {
            var counter = new Counter();
            var director = timelines.MVDirectorSet.GetSubDirector(name)!;
            director.Asset = new();
            director.Asset.Add<CharacterSpringTimelineTrack>("").AddClip(counter, 0, 600);
            return counter;
        })];
        if (isPlaying) timelines.Play();
        for (int i = 0; i < 5; i++) Loop.Step();
        // Lights count 5 in either case: _evaluateOnUpdate shows them in a pause, and while the
        // show plays they must not be shown a second time.
        Assert.Equal([lights, dance], counters.Select(counter => counter.Count));
    }

    [Fact]
    public void A_section_that_waits_for_leave_begins_only_with_it_and_any_can_be_shown_alone()
    {
        var asked = new TimelineBranch(TimelineBranch.TypeEnum.SPP, "Asked", Directors(), 100, 200, new()) { DefaultSwitchEnabled = false };
        timelines.AddTimelineBranch(asked);
        timelines.ResetTimelineBranchStack(2);
        Assert.Equal("MV", timelines.CurrentTimelineBranch!.Name);
        asked.SwitchEnabled = true;
        // Push takes a frame where the reset takes seconds; both mean frame 120 here. The section
        // lies on top of "MV", which stays in the stack.
        timelines.PushTimelineBranchStack(120);
        Assert.Equal((asked, true), (timelines.CurrentTimelineBranch, timelines.ExistsInTimelineBranchStack("mv")));
        // The reset goes back to DefaultSwitchEnabled, so the leave given above is gone.
        timelines.ResetTimelineBranchStack(2);
        Assert.False(timelines.ExistsInTimelineBranchStack(TimelineBranch.TypeEnum.SPP));
        // Forcing needs no leave and keeps nothing beneath: the scene jumps to the section's first
        // frame, 100.
        timelines.ForceTimelineBranchStack("asked");
        Assert.Equal((asked, 100, false), (timelines.CurrentTimelineBranch, timelines.SceneFrame, timelines.ExistsInTimelineBranchStack("MV")));
    }

    [Fact]
    public void Tracks_are_bound_to_the_objects_of_the_stage_that_bear_their_names()
    {
        var set = new Template("""
            <Object name="Set"> <Object name="Lamp"> <Animator /> </Object> <Object name="Cables"> <Object name="Lamp" /> </Object> </Object>
            """, "set").Instantiate().Transform;
        var lamp = set.Find("Lamp")!.Object;
        var binder = new SceneObject("Binder").Add<LiveTimelineBindingDatabase>();
        // "Moves" has two links and the first decides. What a track gets depends on its kind: the
        // animation track gets the lamp's Animator, the other two the object itself. A path that
        // leads nowhere leaves null.
        binder.TimelineBindingAsset = new()
        {
            BindingLinks =
            {
                new() { TrackId = "Moves", ObjectPath = "/Set/Lamp" },
                new() { TrackId = "Moves", ObjectPath = "/Set" }, new() { TrackId = "All", ObjectPath = "/Set" },
                new() { TrackId = "Lost", ObjectPath = "/Gone" },
            },
        };
        var director = new SceneObject("director").Add<Director>();
        director.Asset = new();
        var moves = director.Asset.Add<AnimationTrack>("Moves");
        var settings = director.Asset.Add<CharacterSpringTimelineTrack>("Moves");
        var all = director.Asset.Add<TransformTimelineTrack>("All");
        var lost = director.Asset.Add<AnimationTrack>("Lost");
        // Cables is passed as the part to leave out, so the Lamp below it has no entry in the map.
        var map = LiveTimelineBindingDatabase.LoadObjectPathMap(Scene.Active, set.Find("Cables"));
        foreach (var bind in new[] { () => binder.SetTimelineBindings(map, [director]), () => binder.SetTimelineBindings(set, [director]) })
        {
            Track[] tracks = [moves, settings, all, lost];
            // Clearing the bindings keeps the second overload from passing on what the first has
            // bound.
            foreach (var track in tracks) director.Bind(track, null);
            bind();
            Assert.Equal([lamp.Get<Animator>(), lamp, set.Object, null], tracks.Select(director.GetBinding));
        }
        Assert.DoesNotContain("/Set/Cables/Lamp", map.Keys);
    }

    [Fact]
    public void Performers_stand_on_the_common_floor_until_each_gets_his_own()
    {
        var stage = new Template("""
            <Object> <LiveStageObjectManager _floorHeightTransform="#floor" _eachCharacterFloorHeightTransforms="#step" />
              <Object id="floor" LocalPosition="0,0.25,0" /> <Object id="step" LocalPosition="0,1,0" />
            </Object>
            """, "floors").Instantiate().Get<LiveStageObjectManager>()!;
        Assert.Equal(.25f, stage.GetFloorHeight(0));
        // There is only one floor of a performer's own, at height 1 for number 0. Performer 1 and
        // number −1 fall back to the common 0.25.
        stage.SetFloorHeightType(FloorHeightType.EachCharacter);
        // Props of the stage have the number -1.
        Assert.Equal([.25f, 1, .25f], new[] { -1, 0, 1 }.Select(stage.GetFloorHeight));
    }

    [Fact]
    public void What_others_want_done_after_a_frame_is_done_once_and_only_on_a_stage_that_runs()
    {
        var stage = LiveStageObjectManager.Instance;
        string log = "";
        Action always = () => log += "a", once = () => log += "1";
        // Each function is added twice but must run once. While the flag is down they are kept,
        // not dropped: the first frame after that runs both, the next only the lasting one, which
        // gives "a1a".
        for (int i = 0; i < 2; i++)
        {
            stage.AddLateUpdateFunction(always);
            stage.AddOneFrameLateUpdateFunction(once);
        }
        LiveApplication.Initialized = false;
        Loop.Step();
        Assert.Equal("", log);
        LiveApplication.Initialized = true;
        Loop.Step();
        Loop.Step();
        Assert.Equal("a1a", log);
    }

    /// <summary>From 10 s on at half the speed, from 12 s of the timeline on at a quarter, until the scene is at 20 s.</summary>
    [Fact]
    public void In_slow_motion_the_scene_goes_on_evenly_and_the_timeline_catches_up_at_the_end()
    {
        // The section starts at frame 300, so its director is 5 s behind the show. Scene 12 shows
        // 10 + 2 × 0.5 = 11, scene 18 shows 12 + 4 × 0.25 = 13, and scene 21, past the reset at
        // frame 1200, shows 21.
        var branch = new TimelineBranch(TimelineBranch.TypeEnum.TimelineBranch, "Slow", Directors(), 300, 6000, new())
        {
            Speed = new() { ResetFrame = 1200, SpeedChanges = { new() { Frame = 600, Speed = .5f }, new() { Frame = 720, Speed = .25f } } },
        };
        foreach (var (scene, shown) in new[] { (9d, 9d), (12, 11), (14, 12), (18, 13), (21, 21) })
        {
            branch.SceneTime = scene;
            Assert.Equal((shown - 5, scene), (branch.DirectorSet.Time, branch.SceneTime));
        }
        timelines.AddTimelineBranch(branch);
        timelines.ResetTimelineBranchStack(19);
        // Each round adds half a second: scene 19.5 shows 12 + 5.5 × 0.25 = 13.375, and at 20 the
        // slow motion ends with a jump. The tolerance allows for two frames.
        foreach (double shown in new[] { 13.375, 20, 20.5 })
        {
            for (int i = 0; i < 30; i++) Loop.Step();
            Assert.Equal(shown, branch.DirectorSet.Time + 5, .04);
        }
    }

    /// <summary>
    /// Tracks with the label replace the plain ones, which serve only when there are none. Case and
    /// what follows a colon don't matter, but the label must match as a whole, so "Dance_B2" isn't
    /// for "B".
    /// </summary>
    [Theory]
    [InlineData("B", "Dance,Dance:1,Dance_X,Lead_B", "Dance,Dance:1")]
    [InlineData("B", "Dance,Dance_B,dance_b:2,Dance_B2", "Dance_B,dance_b:2")]
    [InlineData("", "Dance,Dance_B", "Dance")]
    public void A_performer_gets_the_tracks_with_his_label_or_the_plain_ones(string label, string names, string expected)
    {
        var timeline = new TimelineAsset();
        foreach (string name in names.Split(',')) timeline.Add<AnimationTrack>(name);
        Assert.Equal(expected, string.Join(',', CharacterTrackBinding.GetTargetTracks(timeline.OutputTracks, "", "Dance", label).Select(t => t.Name)));
    }

    [Fact]
    public void Override_tracks_have_their_target_only_within_their_clips()
    {
        var timeline = new TimelineAsset();
        // The first group of this name is empty, so the search by path has to go on to the second.
        timeline.Add<GroupTrack>("Group");
        var group = timeline.Add<GroupTrack>("Group");
        var track = timeline.Add<AnimationTrack>("Arms", group);
        track.AddClip(new AnimationClip(), 1, 1);
        var director = new SceneObject("director").Add<Director>();
        director.Asset = timeline;
        Assert.Equal(track, TimelineUtil.FindTrackFromPath(timeline, ["Group", "Arms"]));
        var muter = new TimelineTrackMuter();
        muter.AddTrack(track);
        muter.BindTrack(track, "target");
        // The clip runs from 1 to 2, and both ends count as within it.
        foreach (var (time, isBound) in new[] { (.9, false), (1d, true), (2d, true), (2.001, false) })
        {
            director.Time = time;
            muter.Apply(director);
            Assert.Equal(isBound, director.GetBinding(track) != null);
        }
    }

    sealed class Audience : CameraShotChangeTracker.IListener
    {
        public int Cuts;

        public void OnCameraShotChange(double newTime, double oldTime) => Cuts++;
    }

    [Fact]
    public void A_cut_is_told_whenever_another_shot_is_seen_never_for_a_gap()
    {
        var timeline = new TimelineAsset();
        var camera = timeline.Add<AnimationTrack>("Camera");
        // The clips are added latest first, so the tracker can't rely on their order. They cover 0
        // to 2 and 3 to 4.
        foreach (double start in new[] { 3, 1, 0 }) camera.AddClip(new AnimationClip(), start, 1);
        var director = new SceneObject("director").Add<Director>();
        var (tracker, audience) = (new CameraShotChangeTracker(), new Audience());
        tracker.RegisterCameraShots(timeline);
        tracker.AddListener(audience);
        // A listener added twice is still told once per cut.
        tracker.AddListener(audience);
        int cuts = 0;
        // At 1 the second shot wins over the first, which ends there. 2.5 and 2.2 lie in the gap
        // and are silent. Going back to 1.5 and to 0.1 counts as a cut just like going forward.
        foreach (var (time, isCut) in new[]
        {
            (.5, true), (.9, false), (1, true), (2.5, false), (3.2, true), (2.2, false), (1.5, true), (1.2, false), (.1, true),
        })
        {
            director.Time = time;
            tracker.PerformTracking(director);
            Assert.Equal((time, cuts += isCut ? 1 : 0), (time, audience.Cuts));
        }
    }

    sealed class Passer(CameraShotChangeTracker tracker) : CameraShotChangeTracker.IListener
    {
        public int Cuts;

        public void OnCameraShotChange(double newTime, double oldTime)
        {
            Cuts++;
            // Leaving during the call changes the listeners while the tracker goes through them;
            // the one behind must still be told.
            tracker.RemoveListener(this);
        }
    }

    [Fact]
    public void Who_leaves_at_a_cut_takes_it_from_nobody()
    {
        var tracker = new CameraShotChangeTracker();
        Passer[] passers = [new(tracker), new(tracker)];
        foreach (var passer in passers) tracker.AddListener(passer);
        tracker.RegisterClips([new(new AnimationClipAsset(), 0, 1, "")]);
        tracker.PerformTracking(new SceneObject("director").Add<Director>());
        Assert.Equal((1, 1), (passers[0].Cuts, passers[1].Cuts));
    }

    [Fact]
    public void Conditions_join_and_turn_round()
    {
        var performers = timelines.CurrentTimelineBranch!.CharacterManager;
        CharacterCondition always = new(), never = new() { Condition = CharacterConditionType.LargerThanOtherCharacter, OtherCharacterIndex = 3 };
        Assert.True(Match(CharacterConditionLogicType.Or, false, always, never));
        Assert.False(Match(CharacterConditionLogicType.And, false, always, never));
        Assert.True(Match(CharacterConditionLogicType.And, true, always, never));
        // Turning round isn't a plain negation of the outcome: alone, the failing condition still
        // fails, though together with one that holds it gives true. An empty list matches.
        Assert.False(Match(CharacterConditionLogicType.And, true, never));
        Assert.True(Match(CharacterConditionLogicType.And, true));

        bool Match(CharacterConditionLogicType logic, bool reverse, params CharacterCondition[] conditions) =>
            CharacterCondition.Match([.. conditions], logic, reverse, performers, 0);
    }
}
