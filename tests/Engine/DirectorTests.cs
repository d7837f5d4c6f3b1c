namespace Tests.Engine;

public sealed class DirectorTests : WorldTest
{
    public sealed class NoteBehaviour : ClipBehaviour
    {
        [Authored] public string Text = "";
        public List<string> Diary = [];

        protected override void OnEnter(in TimelineFrame frame) => Diary.Add($"+{Text}");
        protected override void OnLeave() => Diary.Add($"-{Text}");
        protected override void OnFrame(in TimelineFrame frame)
        {
            if (Text != "broken" || Diary[^1] is not ("+broken" or "failed")) return;
            bool isFirst = Diary[^1] == "+broken";
            Diary.Add(isFirst ? "failed" : "mended");
            if (isFirst) throw new InvalidOperationException("on purpose");
        }
    }

    public sealed class NoteClip : ClipAsset<NoteBehaviour>;

    public sealed class NoteTrack : Track;

    readonly List<string> diary = [];
    readonly TimelineAsset timeline = new();
    readonly Director director;

    public DirectorTests() => director = new SceneObject("director").Add<Director>();

    string Told()
    {
        string told = string.Join(" ", diary);
        diary.Clear();
        return told;
    }

    void AddNote(string text, double start, double duration) => (timeline.Find("notes") ?? timeline.Add<NoteTrack>("notes"))
        .AddClip(new NoteClip { Template = { Text = text, Diary = diary } }, start, duration);

    void AddSignals(params double[] times)
    {
        var track = timeline.Add<SignalTrack>("signals");
        var receiver = director.Object.Add<SignalReceiver>();
        foreach (double time in times)
        {
            var signal = new Signal();
            track.AddSignal(time, signal);
            receiver.Add(signal, () => diary.Add($"!{time}"));
        }
        director.Bind(track, receiver);
    }

    [Fact]
    public void Clips_begin_and_end_with_the_time_and_one_that_fails_harms_no_other_and_goes_on_when_it_can()
    {
        AddNote("a", 0, .5);
        AddNote("broken", .25, .5);
        AddNote("b", 1, 5);
        director.Asset = timeline;
        Run(1.1);
        Assert.Equal("+a +broken failed mended -a -broken +b", Told());
        director.Pause();
        Run(1);
        director.Time = .1;
        Run(.1);
        Assert.Equal("", Told());
        director.Evaluate();
        Assert.Equal("+a -b", Told());
    }

    [Fact]
    public void Signals_belong_to_playing_never_to_a_jump_and_come_once_after_a_small_correction()
    {
        AddSignals(0, .5, 1, 2, 3);
        director.FixedDuration = double.PositiveInfinity;
        director.Asset = timeline;
        Run(.6);
        Assert.Equal("!0 !0.5", Told());
        director.Time = .45;
        Run(.2);
        Assert.Equal("", Told());
        director.Time = 1.9;
        Run(.2);
        Assert.Equal("!2", Told());
        director.Time = 3;
        director.Evaluate();
        Assert.Equal("", Told());
        Run(.1);
        Assert.Equal("!3", Told());
        director.Time = 0;
        Run(.1);
        Assert.Equal("!0", Told());
    }

    [Fact]
    public void Whoever_keeps_the_time_himself_hears_everything_on_the_way_once()
    {
        AddSignals(.5, 1);
        var track = timeline.Add<AnimationTrack>("body");
        var figure = new SceneObject("figure");
        figure.Add<AnimatorTests.Listener>();
        director.Bind(track, figure.Add<Animator>());
        // Twice as fast: the events lie at 0.25 and 0.75.
        var clip = new AnimationClip { Length = 1, Events = [new(0, "StringEvent", "a"), new(1, "StringEvent", "b")] };
        track.AddClip(clip, .25, 1).TimeScale = 2;
        (director.PlaysOnLoad, director.FixedDuration, director.Asset) = (false, double.PositiveInfinity, timeline);
        foreach (double time in new[] { 0, .3, .26, .6, .55, .8, 1.2 }) director.PlayTo(time);
        Run(.5);
        Assert.Equal("!0.5 !1", Told());
        Assert.Equal(["a", "b"], figure.Get<AnimatorTests.Listener>()!.Heard);
        Assert.Equal(1.2, director.Time);
    }

    public sealed class PassingTrack : Track
    {
        public List<float> Passed { get; } = [];

        protected override MixerBehaviour CreateMixer() => new Witness(Passed);

        sealed class Witness(List<float> passed) : MixerBehaviour
        {
            protected override void OnFrame(in TimelineFrame frame) => passed.Add(frame.Delta);
        }
    }

    /// <summary>So the fog of a song drifts, although its page says in each frame which second is heard.</summary>
    [Fact]
    public void Time_passes_also_when_somebody_sets_it_but_not_with_a_jump()
    {
        var track = timeline.Add<PassingTrack>("time");
        (director.PlaysOnLoad, director.Asset) = (false, timeline);
        foreach (double time in new[] { 7, 7.25, 7.25, 7.125, 2, 2.5 })
        {
            director.Time = time;
            director.Evaluate();
        }
        Assert.Equal([0, .25f, 0, -.125f, 0, .5f], track.Passed);
    }

    [Theory]
    [InlineData(DirectorWrap.Hold, "+a", 1, DirectorState.Playing)]
    [InlineData(DirectorWrap.None, "+a -a", 0, DirectorState.Paused)]
    [InlineData(DirectorWrap.Loop, "+a -a +a", .25, DirectorState.Playing)]
    public void The_end_is_held_stopped_at_or_begun_again(DirectorWrap wrap, string expected, double time, DirectorState state)
    {
        AddNote("a", 0, .99);
        timeline.Duration = 1;
        AddNote("", 0, 0);
        (director.Wrap, director.Asset) = (wrap, timeline);
        Run(1.25);
        Assert.Equal(time, director.Time, .001);
        Assert.Equal(state, director.State);
        Assert.StartsWith(expected, Told());
    }

    [Fact]
    public void Followers_play_pause_and_jump_along()
    {
        AddNote("a", 0, 10);
        director.Asset = timeline;
        director.PlaysOnLoad = false;
        var lead = new SceneObject("lead").Add<Director>();
        lead.FixedDuration = double.PositiveInfinity;
        lead.Lead(director);
        lead.Play();
        Run(.5);
        lead.Pause();
        Run(.5);
        Assert.Equal(.5, director.Time, .001);
        lead.Time = 3;
        lead.Resume();
        Run(.5);
        Assert.Equal(3.5, director.Time, .001);
        // They share its speed, and begin anew when it does.
        (lead.Speed, lead.FixedDuration, lead.Wrap) = (.5, 4, DirectorWrap.Loop);
        Run(.5);
        Assert.Equal(3.75, director.Time, .001);
        Run(1);
        Assert.Equal(.25, director.Time, .001);
    }

    /// <summary>A body that dances to the end, one clip over all of it, and one that fades in and moves the hand alone.</summary>
    [Theory]
    [InlineData(.5, 1, 1)]
    [InlineData(1.5, 2, 2)]
    [InlineData(2.5, 1, 1)]
    [InlineData(3.25, 1, 2)]
    [InlineData(3.75, 1, 3)]
    [InlineData(4.5, 1, 1)]
    [InlineData(6, 1, 1)]
    public void Tracks_of_one_figure_lie_over_each_other_at_any_time_that_is_shown(double time, float body, float hand)
    {
        var figure = new SceneObject("figure");
        var (trunk, palm) = (new SceneObject("body", figure.Transform).Transform, new SceneObject("hand", figure.Transform).Transform);
        var animator = figure.Add<Animator>();
        Add("dance", Pose(1, "body", "hand"), 0, 5);
        Add("over", Pose(2, "body", "hand"), 1, 1);
        Add("hand", Pose(3, "hand"), 3, 1).EaseIn = .5;
        (director.PlaysOnLoad, director.Wrap, director.Asset) = (false, DirectorWrap.Hold, timeline);
        foreach (double shown in new[] { 1.5, time })
        {
            director.Time = shown;
            director.Evaluate();
        }
        Assert.Equal((body, hand), (trunk.LocalPosition.X, palm.LocalPosition.X));
        director.Time = 0;
        director.Play();
        Run(time);
        Assert.Equal(body, trunk.LocalPosition.X, .001);
        Assert.Equal(hand, palm.LocalPosition.X, .1);

        TimelineClip Add(string name, AnimationClip clip, double start, double duration)
        {
            var track = timeline.Add<AnimationTrack>(name);
            director.Bind(track, animator);
            return track.AddClip(clip, start, duration);
        }

        static AnimationClip Pose(float x, params string[] parts) =>
            new() { Length = 1, Poses = [.. parts.Select(part => new PoseTrack(part, 1) { Positions = [new(x, 0, 0)] })] };
    }

    [Fact]
    public void The_latest_to_start_poses_an_animator_and_letting_go_keeps_the_last_pose()
    {
        var figure = new SceneObject("figure");
        var animator = figure.Add<Animator>();
        var track = timeline.Add<AnimationTrack>("body");
        track.AddClip(Stand(5), 0, .5);
        track.AddClip(Stand(6), 1, .5);
        director.Asset = timeline;
        director.Bind(track, animator);
        Run(.75);
        Assert.Equal(5, figure.Transform.LocalPosition.X);
        Run(.5);
        Assert.Equal(6, figure.Transform.LocalPosition.X);
        animator.Play(Stand(9), fadeSeconds: .5f);
        Run(.25);
        Assert.InRange(figure.Transform.LocalPosition.X, 7, 8);
        Run(.5);
        Assert.Equal(9, figure.Transform.LocalPosition.X);
        director.Object.DestroyNow();
        Run(.1);
        Assert.Equal(9, figure.Transform.LocalPosition.X);
    }

    [Fact]
    public void From_one_movement_into_the_next_a_hand_sets_out_and_arrives_gently()
    {
        var figure = new SceneObject("figure");
        var track = timeline.Add<AnimationTrack>("hand");
        track.AddClip(Stand(0), 0, 1.3);
        track.AddClip(Stand(1), 1, 1);
        (director.PlaysOnLoad, director.Asset) = (false, timeline);
        director.Bind(track, figure.Add<Animator>());
        float[] places = [.. Enumerable.Range(54, 30).Select(PlaceAt)];
        for (int i = 2; i < places.Length; i++) Assert.InRange(places[i] - 2 * places[i - 1] + places[i - 2], -.02f, .02f);

        float PlaceAt(int picture)
        {
            director.Time = picture / 60.0;
            director.Evaluate();
            return figure.Transform.LocalPosition.X;
        }
    }

    static AnimationClip Stand(float x) => new() { Length = 1, Poses = [new("", 1) { Positions = [new(x, 0, 0)] }] };

    public sealed class Lamp : TimelineTarget
    {
        [Authored] public float Light = 1;
        [Authored] public List<float> Row = [1, 2];
    }

    public sealed class LampTrack : Track<Lamp>;

    public sealed class LampClip : ClipAsset
    {
        protected override ClipBehaviour CreateBehaviour() => new Dimming();

        sealed class Dimming : ClipBehaviour
        {
            protected override void OnFrame(in TimelineFrame frame)
            {
                var lamp = (Lamp)frame.Target!;
                lamp.Light /= 2;
                lamp.Row.Clear();
            }
        }
    }

    [Theory]
    [InlineData("stopped")]
    [InlineData("replaced")]
    [InlineData("destroyed")]
    public void However_a_timeline_ends_what_it_led_is_as_before(string end)
    {
        var lamp = new SceneObject("lamp").Add<Lamp>();
        var track = timeline.Add<LampTrack>("lamp");
        track.AddClip(new LampClip(), 0, 1);
        director.Asset = timeline;
        director.Bind(track, lamp);
        for (int i = 0; i < 2; i++)
        {
            director.Evaluate();
            Assert.Equal((.5f, 0), (lamp.Light, lamp.Row.Count));
            if (end == "stopped") director.Stop();
            else if (end == "replaced") director.Asset = null;
            else director.DestroyNow();
            Assert.Equal((1, 2), (lamp.Light, lamp.Row.Count));
            if (end == "destroyed") return;
            director.Asset = timeline;
        }
    }
}
