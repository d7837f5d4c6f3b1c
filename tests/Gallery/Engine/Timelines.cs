/*
 * Plays a looping timeline of six seconds that moves a figure sideways and names each second as it
 * passes. Build makes the tracks, binds them to the animator and to a signal receiver, and only
 * then hands the asset to the director. The slider and the director are tied both ways: a drag
 * sets the director's time, and Playhead brings the slider after it in each frame.
 */
namespace Gallery;

public sealed class Timelines : EngineExhibit
{
    /// <summary>
    /// The last clip ends here, at 4 + 2, and the slider's maximum in the markup is the same
    /// number. All three have to change together.
    /// </summary>
    const double Length = 6;

    public override string About => "A timeline plays clips on a track, which blend where they overlap, and raises signals. Drag the time.";

    public override Task Build()
    {
        var page = Show("""
            <Image name="Figure" at="M-70,150 140x140" sprite="bib"> <Animator /> <Image fill="24" sprite="icon.star" paint="coral" /> </Image>
            <Text name="Signal" at="M-300,330 600x60" fontSize="36" weight="900" align="0.5,0.5" paint="yellow" />
            <Box name="Tracks" at="M-500,420 1000x120" />
            <NumberSlider at="M-500,570 1000x44" maximum="6" />
            """);
        var (timeline, director) = (new TimelineAsset(), page.Add<Director>());
        var figure = timeline.Add<AnimationTrack>("figure");
        director.Bind(figure, page.Find<Animator>()!);
        // Each clip begins where the one before ends, and the last leads back to 0, so the loop
        // closes without a jump. The overlaps run from 2 to 2.5 and from 4 to 4.5.
        figure.AddClip(Go("left", 0, -400), 0, 2.5);
        figure.AddClip(Go("right", -400, 400), 2, 2.5);
        figure.AddClip(Go("back", 400, 0), 4, 2);
        AddSignals(timeline, director, page.Transform.Find("Signal")!.Object.Get<Text>()!);
        DrawTracks(figure, page.Transform.Find("Tracks")!);
        (director.Wrap, director.Asset) = (DirectorWrap.Loop, timeline);
        var slider = page.Find<Slider>()!;
        slider.Changed += seconds => director.Time = seconds;
        page.Add<Playhead>().Slider = slider;
        return Task.CompletedTask;
    }

    static AnimationClip Go(string name, float from, float to) => new()
    {
        Name = name,
        Length = 2,
        Values = [new("", "RectTransform.Offset.x", new([new(0, from, 0, 0), new(2, to, 0, 0)]))],
    };

    static void AddSignals(TimelineAsset timeline, Director director, Text told)
    {
        var (track, receiver) = (timeline.Add<SignalTrack>("signals"), director.Object.Add<SignalReceiver>());
        director.Bind(track, receiver);
        foreach (int second in (int[])[0, 1, 2, 3, 4, 5])
        {
            var signal = new Signal($"Signal {second}");
            track.AddSignal(second, signal);
            receiver.Add(signal, () => told.Value = signal.Name);
        }
    }

    static void DrawTracks(Track track, Transform place)
    {
        string[] paints = ["coral", "mint", "yellow"];
        for (int i = 0; i < track.Clips.Count; i++)
        {
            // Seconds become parts of a strip 1000 wide: the second clip, from 2 for 2.5, stands
            // at 333 and is 417 wide. Odd clips go one row down, so that overlapping neighbours
            // don't cover each other. Each clip needs an entry in paints.
            var clip = track.Clips[i];
            new Template($"""
                <Image at="{clip.Start / Length * 1000:0},{i % 2 * 60} {clip.Duration / Length * 1000:0}x52" sprite="pill" paint="{paints[i]}">
                  <Text fill="20,0,20,0" text="{clip.DisplayName}" align="0.5,0.5" fontSize="24" />
                </Image>
                """, "clip").Instantiate(place);
        }
    }

    sealed class Playhead : Component
    {
        public Slider Slider = null!;

        /// <summary>
        /// Set silently, so that following the director isn't taken for a drag that sets its time
        /// again.
        /// </summary>
        protected override void OnUpdate() => Slider.SetSilently((float)Object.Get<Director>()!.Time);
    }
}
