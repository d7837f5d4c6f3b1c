namespace Content.Music;

/// <summary>No two songs may be too much alike: in pace and key, in what the choruses are made of, or in how they come.</summary>
public static class VarietyRules
{
    public static IEnumerable<string> Broken(IReadOnlyList<Song> songs)
    {
        for (int i = 0; i < songs.Count; i++)
            for (int j = i + 1; j < songs.Count; j++)
            {
                var (a, b) = (songs[i], songs[j]);
                if (a.Key.Name == b.Key.Name && Math.Abs(a.Tempo - b.Tempo) < 8) yield return Say("key and pace");
                if (HookRhythm(a) == HookRhythm(b)) yield return Say("hook rhythm");
                if (Harmony(a) == Harmony(b)) yield return Say("chorus chords");
                if (!a.Form.Exists(s => s.IsChorus) || !b.Form.Exists(s => s.IsChorus)) continue;
                if (Figure(a, "kick") + Figure(a, "snare") == Figure(b, "kick") + Figure(b, "snare")) yield return Say("groove");
                if (Figure(a, "bass") == Figure(b, "bass")) yield return Say("bass figure");
                if (Doors(a) == Doors(b)) yield return Say("way into the choruses");

                string Say(string what) => b.Line.Wrong($"it has the same {what} as {a.Title}").Message;
            }
    }

    static Section Chorus(Song song) => song.Form.Where(s => s.Tune != "-").MaxBy(s => s.Energy)!;

    /// <summary>Four bars of what a part plays in the first chorus, without ghost notes and lengths.</summary>
    static string Figure(Song song, string part)
    {
        var chorus = Passage.All(song, Style.Read(song.Style)).First(passage => passage.Section.IsChorus);
        string[] bars = chorus.Lines().FirstOrDefault(line => line.Part == part)?.Bars ?? ["."];
        return string.Join('|', Enumerable.Range(0, 4).Select(bar => bars[bar % bars.Length].Replace('-', '.').Replace('o', '.').ToLowerInvariant()));
    }

    static string Doors(Song song) =>
        string.Join(' ', Passage.All(song, Style.Read(song.Style)).Where(passage => passage.Lifts).Select(passage => passage.Stops));

    static string HookRhythm(Song song) => string.Concat(song.Tunes[Chorus(song).Tune].FirstPass.Take(2).Select(TuneRules.Rhythm));

    /// <summary>The first four bars as distances from the tonic, "m" for minor.</summary>
    static string Harmony(Song song) => string.Join(' ', song.Chords[Chorus(song).Chords].Take(4).SelectMany(bar => bar)
        .Select(chord => (chord.Root - song.Key.Tonic + 12) % 12 + (chord.IsMinor ? "m" : "")));
}
