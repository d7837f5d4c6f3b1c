using Content.Music;

namespace Content.Shows;

/// <summary>
/// One thing of the stage that songs lead, such as its colours or its floor, and how a show is made:
/// 1. A cue sheet (content/shows) gives each section of a song some words. Every word belongs to one part; where none was given, the usual one counts.
/// 2. Each part turns the words of all sections into tracks of the stage's director "Stage": tracks and clips that can be written by hand as well.
/// 3. A track's name says which object of the stage it moves; content/views/Live/ShowBindings.xml lists them.
/// To give the stage something new, derive a part, give it its words and add it to <see cref="All"/>. At night and in the evening it may differ.
/// </summary>
abstract class ShowPart
{
    public static readonly ShowPart[] All =
    [
        new SongColours(),
        new Power(),
        new Lamps(),
        new Crowd(),
        new Sticks(),
        new Phones(),
        new SideScreens(),
        new Bulbs(),
        new LineLights(),
        new FloorLight(),
        new CameraRides(),
        new Air(),
        new Whirl(),
        new Drones(),
        new EdgeLight(),
        new OwnLight(),
        new Rings(),
        new BackFlare(),
    ];

    /// <summary>All words of the cue sheets, each with its part.</summary>
    public static readonly Dictionary<string, ShowPart> Words = All.SelectMany(part => part.OwnWords.Select(word => (word, part))).ToDictionary();

    /// <summary>The same for authors in search of a word: a line for each part.</summary>
    public static string Vocabulary =>
        string.Concat(All.Where(part => part.OwnWords.Any()).Select(part => $"\n  {part.GetType().Name}: {string.Join(' ', part.OwnWords)}"));

    /// <summary>None when it follows the music alone.</summary>
    public virtual IEnumerable<string> OwnWords => [];

    /// <summary>The word for a section of which the sheet says nothing.</summary>
    public virtual string Usual(Section section) => "";

    public abstract IEnumerable<Track> Write(Show show);

    /// <summary>Adds what the tracks of all songs name and no other room makes.</summary>
    public virtual void Ship(AssetPack pack) { }
}
