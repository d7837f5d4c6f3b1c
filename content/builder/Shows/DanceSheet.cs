using Content.Music;
using Content.Screens;

namespace Content.Shows;

/// <summary>What a cast does in one section of a song.</summary>
/// <param name="Moves">They take turns; a slash parts what the one in the middle does from what all others do.</param>
sealed record DanceCue(Section Section, double Start, double Seconds, string Formation, string[] Moves)
{
    public double End => Start + Seconds;
}

/// <summary>A section that takes over.</summary>
/// <param name="Kind">"alone", "slowly" or "together".</param>
/// <param name="Who">The performer's place in the cast.</param>
/// <param name="Prop">The number of what he holds; 0 for nothing.</param>
sealed record Interruption(string Kind, DanceCue Cue, int Who, string Move, int Prop)
{
    public const string Alone = "alone", Slowly = "slowly", Together = "together";

    /// <summary>The viewer has to switch it on.</summary>
    public bool IsSlow => Kind == Slowly;
}

/// <summary>A song with its dance; see the beginning of the dances' file for how it is written.</summary>
/// <param name="Film">Which one takes the stage's place, and where it begins; the viewer has to switch it on.</param>
sealed record Dance(Song Song, string[] Cast, DanceCue[] Cues, Interruption[] Interruptions, (string Name, DanceCue Cue)? Film)
{
    /// <summary>Behind a movement: one begins it after the other.</summary>
    public const char Wave = '~';

    const string Usual = "row", UsualMove = "steptouch", FilmLine = "film";
    static readonly string[] Kinds = [Interruption.Alone, Interruption.Slowly, Interruption.Together];
    /// <summary>Their records lie in content/views/Data/LiveMotionProps.</summary>
    static readonly Dictionary<string, int> Props = new() { ["sparkler"] = 1 };

    /// <exception cref="FormatException">It speaks of something that isn't there; with file and line.</exception>
    public static List<Dance> Read(List<TextLine> lines, List<Song> songs)
    {
        var dances = new List<Dance>();
        for (int i = 0; i < lines.Count;)
        {
            if (lines[i].Keyword != "dance") throw lines[i].Wrong("a block begins with \"dance\"");
            int end = lines.FindIndex(i + 1, line => line.Keyword == "dance");
            if (end < 0) end = lines.Count;
            var song = songs.Find(song => song.Id == lines[i].Whole(1)) ?? throw lines[i].Wrong("there is no such song");
            dances.Add(Read(lines[i], lines[(i + 1)..end], song));
            i = end;
        }
        return dances;
    }

    static Dance Read(TextLine title, List<TextLine> lines, Song song)
    {
        var cast = lines.Find(line => line.Keyword == "cast") ?? throw title.Wrong("nobody dances");
        string[] names = cast.Words[1..];
        if (names.Length is < 3 or > 5) throw cast.Wrong("three to five dance together");
        var cues = song.Form.Select(section =>
            new DanceCue(section, song.TimeOf(section.FirstBeat), section.Bars * 4 * song.BeatSeconds, Usual, [UsualMove])).ToArray();
        var interruptions = new List<Interruption>();
        (string, DanceCue)? film = null;
        if (lines.FindAll(line => line.Keyword is Interruption.Slowly or FilmLine) is [_, var second, ..])
            throw second.Wrong("a dance has one section at most that somebody has to switch on: a slow one or a film");
        foreach (var line in lines)
        {
            if (line == cast) continue;
            if (line.Keyword == FilmLine)
            {
                film = (StageFilm.All.Contains(line.Word(3)) ? line.Word(3) : throw line.Wrong($"there is no film \"{line.Word(3)}\""), FindCue(line));
                continue;
            }
            if (Kinds.Contains(line.Keyword))
            {
                var cue = FindCue(line);
                int who = Array.IndexOf(names, line.Word(3));
                int prop = line.Words.Length < 6 ? 0 : Props.TryGetValue(line.Word(5), out int number) ? number
                    : throw line.Wrong($"there is no \"{line.Word(5)}\" to hold");
                interruptions.Add(new(line.Keyword, cue, who < 0 ? throw line.Wrong($"{line.Word(3)} isn't in the cast") : who, line.Word(4), prop));
                continue;
            }
            bool isLast = line.Keyword == "last";
            string name = line.Word(isLast ? 1 : 0);
            int[] meant = [.. Enumerable.Range(0, cues.Length).Where(i => name == "all" || cues[i].Section.Name == name)];
            if (meant.Length == 0) throw line.Wrong($"\"{song.Title}\" has no \"{name}\"");
            string[] wishes = line.Words[(isLast ? 2 : 1)..];
            if (wishes.Length < 2 || !Formation.All.ContainsKey(wishes[0]))
                throw line.Wrong($"a formation is missing: {string.Join(", ", Formation.All.Keys)}");
            foreach (int i in isLast ? meant[^1..] : meant) cues[i] = cues[i] with { Formation = wishes[0], Moves = wishes[1..] };
        }
        return new(song, names, cues, [.. interruptions], film);

        DanceCue FindCue(TextLine line) =>
            cues.Where(cue => cue.Section.Name == line.Word(1)).ElementAtOrDefault(line.Whole(2) - 1)
            ?? throw line.Wrong($"\"{song.Title}\" has no such section");
    }
}

/// <summary>Where a cast stands, seen from the front: metres to the right and towards the camera, for the first, the second and so on.</summary>
static class Formation
{
    public static readonly Dictionary<string, Func<int, int, (double X, double Z)>> All = new()
    {
        ["row"] = static (i, _) => (Side(i) * 1.15, 0),
        ["wedge"] = static (i, _) => (Side(i) * 1.05, .55 - .7 * Rank(i)),
        ["arc"] = static (i, _) => (Side(i) * 1.1, .32 * Rank(i) - .5),
        ["pairs"] = static (i, count) => ((i / 2 - count / 4d + .5) * 2 + (i % 2 == 0 ? -.5 : .5), i % 2 == 0 ? .25 : -.55),
        ["slant"] = static (i, count) => ((i - (count - 1) / 2d) * 1.05, ((count - 1) / 2d - i) * .5),
        // One behind the other.
        ["file"] = static (i, _) => (0, .95 - .75 * i),
    };

    /// <summary>A camera can pass by them.</summary>
    public static readonly string[] Wide = ["row", "arc", "slant"];

    /// <summary>In these both sides dance towards each other.</summary>
    public static readonly string[] Mirrored = ["wedge"];

    /// <summary>0 in the middle, then 1 and -1, 2 and -2.</summary>
    static int Side(int i) => i % 2 == 1 ? (i + 1) / 2 : -i / 2;

    static int Rank(int i) => (i + 1) / 2;
}
