using System.Text;
using System.Xml.Linq;
using DaluFramework;
using Vemlo;

namespace Gallery;

/// <summary>
/// Lets clips change things of a scene one after the other, two seconds each, with the things as they were made in between. "--only 3" keeps to
/// one of them.
/// </summary>
public abstract class ClipsExhibit : StageExhibit
{
    const double Shown = 2, Pause = 1;

    Director director = null!;
    readonly List<Track> tracks = [];

    public IReadOnlyList<Track> Tracks => tracks;

    /// <summary>What the scene shows before any of the clips changes it.</summary>
    /// <param name="tracks">As markup, each with the name of the thing that it leads.</param>
    protected static void PlayAlways(string tracks, SceneObject things)
    {
        var player = new SceneObject("Always").Add<Director>();
        player.Asset = Read($"<TimelineAsset> <tracks> {tracks} </tracks> </TimelineAsset>");
        foreach (var track in player.Asset.OutputTracks) player.Bind(track, things.Transform.Find(track.Name)!.Object);
        player.Wrap = DirectorWrap.Loop;
        player.Play();
    }

    static TimelineAsset Read(string text) => (TimelineAsset)Resources.Decode(typeof(TimelineAsset), Encoding.UTF8.GetBytes(text), "clips", Resources.Source)!;

    /// <param name="clips">
    /// Elements named after families of tracks. "on" is the thing's path below one of the scene's roots, "track" holds what the track says, all else belongs to the clip.
    /// </param>
    protected void Offer(string clips)
    {
        var wanted = XElement.Parse($"<clips> {clips} </clips>").Elements().ToArray();
        var text = new XElement("TimelineAsset", new XElement("tracks", wanted.Select(Write)));
        var timeline = Read($"{text}");
        (director = new SceneObject("Clips").Add<Director>()).Asset = timeline;
        foreach (var (track, clip) in timeline.OutputTracks.Zip(wanted))
        {
            tracks.Add(track);
            if ((string?)clip.Attribute("on") is { } path) director.Bind(track, ThingAt(path));
        }
        director.Wrap = DirectorWrap.Loop;
        director.Play();
        Play(null);
        var label = new Template("""
            <Box fill="0"> <InterfaceLayer /> <Image at="M-280,B64 560x48" sprite="sheet"> <Text id="label" fill="0" text="" fontSize="18" weight="900" align="0.5,0.5" /> </Image> </Box>
            """, "label").Instantiate().Find<Text>()!;
        var only = Option("--only") is { } number ? tracks[int.Parse(number, System.Globalization.CultureInfo.InvariantCulture)] : null;
        Track? now = null;
        EachFrame(() =>
        {
            double turn = Time.Now / (Shown + Pause);
            var next = turn - Math.Floor(turn) > Shown / (Shown + Pause) ? null : only ?? tracks[(int)turn % tracks.Count];
            if (next != now) Play(now = next);
            label.Value = now == null ? "" : $"{now.Name}  {now.Clips[0].DisplayName}";
        });
    }

    static XElement Write(XElement clip)
    {
        string family = clip.Name.LocalName;
        var settings = XElement.Parse($"<t {(string?)clip.Attribute("track")} />").Attributes();
        return new($"{family}TimelineTrack", new XAttribute("name", family), settings, new XElement("clips", new XElement(nameof(TimelineClip), new XAttribute("duration", Shown),
            new XElement("asset", new XElement($"{family}TimelineClip", clip.Attributes().Where(a => a.Name != "on" && a.Name != "track"), clip.Elements())))));
    }

    static SceneObject ThingAt(string path) => Scene.Active.Roots.Select(root => root.Transform.Find(path)).OfType<Transform>().First().Object;

    /// <summary>Only this track; none leaves everything as it was made.</summary>
    /// <param name="from">Seconds of its clip.</param>
    public void Play(Track? wanted, double from = 0)
    {
        foreach (var track in tracks) track.Muted = track != wanted;
        director.Rebuild();
        director.Time = from;
    }
}
