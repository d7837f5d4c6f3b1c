using System.Globalization;
using System.Text;
using System.Xml.Linq;

namespace Gallery;

/// <summary>
/// Lets clips change things of a scene one after the other, two seconds each, with the things as they were made in between. "--only 3" keeps to
/// one of them.
/// </summary>
/// <remarks>
/// Clips are written as elements that are named after families of tracks. "on" is the thing's path below one of the scene's roots, "track" holds
/// what the track says, all else belongs to the clip.
/// </remarks>
public abstract class ClipsExhibit : StageExhibit
{
    const double Shown = 2, Pause = 1;

    Director director = null!;

    public IReadOnlyList<Track> Tracks { get; private set; } = [];

    /// <summary>What the scene shows before any other clip changes it.</summary>
    protected static void PlayAlways(string clips) => Direct(clips);

    protected void Offer(string clips)
    {
        director = Direct(clips);
        Tracks = [.. director.Asset!.OutputTracks];
        Play(null);
        var label = new Template("""
            <Box fill="0"> <InterfaceLayer />
              <Image at="M-280,B64 560x48" sprite="sheet"> <Text fill="0" text="" fontSize="18" weight="900" align="0.5,0.5" /> </Image>
            </Box>
            """, "label").Instantiate().Find<Text>()!;
        var only = Option("--only") is { } number ? Tracks[int.Parse(number, CultureInfo.InvariantCulture)] : null;
        Track? now = null;
        EachFrame(() =>
        {
            double turn = Time.Now / (Shown + Pause);
            var next = turn - Math.Floor(turn) > Shown / (Shown + Pause) ? null : only ?? Tracks[(int)turn % Tracks.Count];
            if (next != now) Play(now = next);
            label.Value = now == null ? "" : $"{now.Name}  {now.Clips[0].DisplayName}";
        });
    }

    /// <summary>Only this track; none leaves everything as it was made.</summary>
    /// <param name="from">Seconds of its clip.</param>
    public void Play(Track? wanted, double from = 0)
    {
        foreach (var track in Tracks) track.Muted = track != wanted;
        director.Rebuild();
        director.Time = from;
    }

    static Director Direct(string clips)
    {
        var wanted = XElement.Parse($"<clips> {clips} </clips>").Elements().ToArray();
        byte[] text = Encoding.UTF8.GetBytes($"{new XElement("TimelineAsset", new XElement("tracks", wanted.Select(Write)))}");
        var director = new SceneObject("Clips").Add<Director>();
        director.Asset = (TimelineAsset)Resources.Decode(typeof(TimelineAsset), text, "clips", Resources.Source)!;
        foreach (var (track, clip) in director.Asset.OutputTracks.Zip(wanted))
            if ((string?)clip.Attribute("on") is { } path) director.Bind(track, ThingAt(path));
        director.Wrap = DirectorWrap.Loop;
        director.Play();
        return director;
    }

    static XElement Write(XElement clip)
    {
        string family = clip.Name.LocalName;
        var settings = XElement.Parse($"<track {(string?)clip.Attribute("track")} />").Attributes();
        var asset = new XElement($"{family}TimelineClip", clip.Attributes().Where(a => a.Name != "on" && a.Name != "track"), clip.Elements());
        var written = new XElement(nameof(TimelineClip), new XAttribute("duration", Shown), new XElement("asset", asset));
        return new($"{family}TimelineTrack", new XAttribute("name", family), settings, new XElement("clips", written));
    }

    static SceneObject ThingAt(string path) => Scene.Active.Roots.Select(root => root.Transform.Find(path)).OfType<Transform>().First().Object;
}
