using System.Text;
using System.Xml.Linq;
using Content.Music;
using DALU2.Live;
using Engine;
using Tavit;

namespace Content.Shows;

/// <summary>Ships what the stage does to each song.</summary>
public static class ShowRoom
{
    static readonly string[] Sources = ["content/songs", "content/builder/Shows", "content/builder/Music/Score"];

    public static IEnumerable<Job> Jobs() => [new("shows", Sources, Fill) { Destination = Destination.Game }];

    static void Fill(AssetPack pack)
    {
        foreach (var song in MusicRoom.Scores().Select(SongReader.Read).Where(song => !song.IsLoop))
            pack.Add(SongShow.ResourcesPath(song.Id), AssetType.Markup, Encoding.UTF8.GetBytes(Write(song).ToString()));
    }

    static XElement Write(Song song) => new(nameof(SongShow),
        new XAttribute(nameof(SongShow.Tempo), song.Tempo), new XAttribute(nameof(SongShow.LeadIn), song.LeadIn),
        new XElement(nameof(SongShow.Timeline), new XElement("tracks", WriteSections(song))));

    static XElement WriteSections(Song song) => new(nameof(NullTrack), new XAttribute("name", "Sections"),
        new XElement("clips", song.Form.Select(section => new XElement(nameof(TimelineClip), new XAttribute("displayName", section.Name),
            new XAttribute("start", song.TimeOf(section.FirstBeat)), new XAttribute("duration", section.Bars * 4 * song.BeatSeconds),
            new XElement("asset", new XElement(nameof(NullTrackAsset)))))));
}
