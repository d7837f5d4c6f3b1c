namespace Content.Music;

/// <summary>No two songs may be too much alike in tempo and key, hook rhythm or chorus harmony.</summary>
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

                string Say(string what) => b.Line.Wrong($"it has the same {what} as {a.Title}").Message;
            }
    }

    static Section Chorus(Song song) => song.Form.Where(s => s.Tune != "-").MaxBy(s => s.Energy)!;

    static string HookRhythm(Song song) => string.Concat(song.Tunes[Chorus(song).Tune].FirstPass.Take(2).Select(TuneRules.Rhythm));

    /// <summary>The first four bars as distances from the tonic, "m" for minor.</summary>
    static string Harmony(Song song) => string.Join(' ', song.Chords[Chorus(song).Chords].Take(4).SelectMany(bar => bar)
        .Select(chord => (chord.Root - song.Key.Tonic + 12) % 12 + (chord.IsMinor ? "m" : "")));
}
