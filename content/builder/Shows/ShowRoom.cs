using Content.Music;
using DALU2.Live;
using Tavit;

namespace Content.Shows;

/// <summary>Ships what the stage does to each song.</summary>
public static class ShowRoom
{
    const string Folder = "content/shows", Sheets = $"{Folder}/songs.txt";

    /// <summary>Where the classes live that shows are written for: what is as usual there isn't written.</summary>
    internal static readonly string[] Written = ["stage", "client/Records", "engine/Timeline", "engine/Markup"];

    static readonly string[] Sources =
    [
        Folder, "content/songs", "content/builder/Shows", "content/builder/Screens", "content/builder/Music/Score",
        "content/builder/Pictures/PictureDrawing.cs", .. Written,
    ];

    public static IEnumerable<Job> Jobs() => [new("shows", Sources, Fill, 2) { Destination = Destination.Game }];

    static void Fill(AssetPack pack)
    {
        foreach (var part in ShowPart.All) part.Ship(pack);
        var songs = MusicRoom.Scores().Select(SongReader.Read).Where(song => !song.IsLoop).ToList();
        foreach (var show in Read(TextLine.Read(Sheets), songs))
            pack.AddMarkup(SongShow.ResourcesPath(show.Song.Id), Markup.WriteBriefly(Write(show)));
    }

    /// <exception cref="FormatException">A sheet asks for something that isn't there, or is missing; with file and line.</exception>
    internal static List<Show> Read(List<TextLine> lines, List<Song> songs)
    {
        var sheets = CueSheet.Read(lines);
        foreach (var sheet in sheets)
            if (!songs.Exists(song => song.Id == sheet.Song)) throw sheet.Line.Wrong($"there is no song {sheet.Song}");
        var shows = new List<Show>();
        foreach (var song in songs)
        {
            var sheet = sheets.Find(sheet => sheet.Song == song.Id) ?? throw song.Line.Wrong($"{Sheets} has no show for this song");
            var show = sheet.LayOver(song);
            if (shows.Find(show.IsLike) is { } twin) throw sheet.Line.Wrong($"\"{twin.Song.Title}\" has the same night and the same lamps in its chorus");
            shows.Add(show);
        }
        return shows;
    }

    static SongShow Write(Show show) => new()
    {
        Tempo = (float)show.Song.Tempo, LeadIn = (float)show.Song.LeadIn, IsConcert = !show.IsEvening,
        Timeline = new([WriteSections(show), .. ShowPart.All.SelectMany(part => part.Write(show))]),
    };

    /// <summary>They do nothing but guide the reader of a show.</summary>
    static NullTrack WriteSections(Show show)
    {
        var sections = new NullTrack { Name = "Sections" };
        foreach (var cue in show.Cues) sections.AddExactly(cue.Start, cue.Seconds, new NullTrackAsset(), cue.Section.Name);
        return sections;
    }
}
