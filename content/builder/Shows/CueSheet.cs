using Content.Music;

namespace Content.Shows;

/// <summary>What an author wishes for a song; see the beginning of the sheets' file for how it is written.</summary>
sealed class CueSheet(TextLine line)
{
    readonly List<TextLine> wishes = [];
    Color[] colours = [];

    /// <summary>That says "show".</summary>
    public TextLine Line => line;

    public int Song { get; } = line.Whole(1);

    public static List<CueSheet> Read(List<TextLine> lines)
    {
        var sheets = new List<CueSheet>();
        foreach (var line in lines)
            if (line.Keyword == "show") sheets.Add(new(line));
            else if (sheets.Count == 0) throw line.Wrong("a sheet begins with \"show\"");
            else if (line.Keyword == "colours") sheets[^1].colours = ReadColours(line);
            else sheets[^1].wishes.Add(line);
        return sheets;
    }

    static Color[] ReadColours(TextLine line)
    {
        if (line.Words.Length is not (4 or 5)) throw line.Wrong("a song has three or four colours");
        try
        {
            return [.. line.Words[1..].Select(Color.Parse)];
        }
        catch (FormatException e)
        {
            throw line.Wrong(e.Message);
        }
    }

    /// <exception cref="FormatException">It speaks of something that the song or the stage doesn't have; with file and line.</exception>
    public Show LayOver(Song song)
    {
        if (colours.Length == 0) throw line.Wrong("the show has no colours");
        var words = song.Form.Select(section => ShowPart.All.ToDictionary(part => part, part => part.Usual(section))).ToArray();
        foreach (var wish in wishes)
        {
            bool isLast = wish.Keyword == "last";
            string name = wish.Word(isLast ? 1 : 0);
            int[] meant = [.. Enumerable.Range(0, song.Form.Count).Where(i => name == "all" || song.Form[i].Name == name)];
            if (meant.Length == 0) throw wish.Wrong($"\"{song.Title}\" has no \"{name}\"");
            foreach (string word in wish.Words[(isLast ? 2 : 1)..])
            {
                var part = ShowPart.Words.GetValueOrDefault(word)
                    ?? throw wish.Wrong($"no show knows \"{word}\". A section can have one word of each line:{ShowPart.Vocabulary}");
                foreach (int i in isLast ? meant[^1..] : meant) words[i][part] = word;
            }
        }
        return new(song, colours, [.. song.Form.Select((section, i) =>
            new ShowCue(section, song.TimeOf(section.FirstBeat), section.Bars * 4 * song.BeatSeconds, words[i]))]);
    }
}
