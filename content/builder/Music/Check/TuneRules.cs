namespace Content.Music;

/// <summary>Can one whistle it? The limits are those of songs that people remember.</summary>
public static class TuneRules
{
    public static IEnumerable<string> Broken(Song song)
    {
        foreach (var (name, tune) in song.Tunes)
        {
            foreach (string problem in Misspelt(tune)) yield return Say(tune, problem);
            int[] steps = [.. tune.FirstPass.SelectMany(bar => bar).Select(Tune.Step).OfType<int>()];
            // an answer may leap, a tune should not
            if (steps.Length < 2 || song.Form.Exists(s => s.Counter == name)) continue;
            int[] moves = [.. steps.Zip(steps[1..], (a, b) => Math.Abs(b - a))];
            int small = 100 * moves.Count(m => m <= 2) / moves.Length, span = steps.Max() - steps.Min() + 1;
            int rhythms = tune.FirstPass.Select(Rhythm).Distinct().Count();
            double breath = LongestBreath(tune);
            if (span > 11) yield return Say(tune, $"spans {span} steps, 11 are singable");
            if (small < 60) yield return Say(tune, $"only {small} % of its moves are small");
            if (moves.Max() > 7) yield return Say(tune, $"leaps over {moves.Max() + 1} steps, 8 are an octave");
            if (rhythms > tune.Bars.Length / 2 + 1) yield return Say(tune, $"{rhythms} rhythms in {tune.Bars.Length} bars are hard to remember");
            if (breath > 2.5) yield return Say(tune, $"no breath for {breath:0.0} bars");
        }
        foreach (string problem in ForeignNotes(song).Distinct()) yield return problem;
    }

    static string Say(Tune tune, string problem) => tune.Line.Wrong($"tune {tune.Line.Words[1]}: {problem}").Message;

    static IEnumerable<string> Misspelt(Tune tune)
    {
        for (int bar = 0; bar < tune.Bars.Length; bar++)
            foreach (string ending in tune.Bars[bar])
                if (ending.Length is not (4 or 8 or 12 or 16 or 24 or 32))
                    yield return $"bar {bar + 1} \"{ending}\" has {ending.Length} steps";
                else if (ending.Any(c => c is not ('.' or '-') && Tune.Step(c) == null))
                    yield return $"bar {bar + 1} \"{ending}\" has a strange step";
    }

    /// <summary>Where notes begin, in a grid that fits straight and triplet bars.</summary>
    public static string Rhythm(string bar)
    {
        char[] grid = new char[96];
        Array.Fill(grid, '.');
        for (int i = 0; i < bar.Length; i++)
            if (bar[i] is not ('.' or '-')) grid[i * grid.Length / bar.Length] = 'x';
        return new(grid);
    }

    /// <summary>Bars between rests or held quarter notes, where a singer can breathe.</summary>
    static double LongestBreath(Tune tune)
    {
        double longest = 0, since = 0, still = 0;
        foreach (string bar in tune.FirstPass)
            foreach (char c in bar)
            {
                double step = 1.0 / bar.Length;
                since += step;
                still = c is '.' or '-' ? still + step : 0;
                if (still < .17) longest = Math.Max(longest, since); else since = 0;
            }
        return longest;
    }

    /// <summary>Notes on strong beats that do not belong to the chord: allowed in passing, not when they are held or rub.</summary>
    static IEnumerable<string> ForeignNotes(Song song)
    {
        foreach (var section in song.Form.Where(s => s.Tune != "-"))
        {
            var tune = song.Tunes[section.Tune];
            for (int bar = 0; bar < Math.Min(section.Bars, tune.Bars.Length); bar++)
            {
                string pattern = song.TuneBar(section, tune, bar);
                foreach (int half in (int[])[0, pattern.Length / 2])
                {
                    if (song.IsLastBar(section, bar) || Tune.Step(pattern[half]) is not { } step) continue;
                    var chord = song.ChordAt(section, bar * 4 + half * 4.0 / pattern.Length);
                    int pitch = song.Key.Pitch(step, chord);
                    bool held = half + 3 < pattern.Length && pattern[(half + 1)..(half + 4)] == "---";
                    if (chord.Has(pitch) || !held && !chord.Has(pitch - 1)) continue;
                    yield return Say(tune, $"bar {bar + 1}: step {step} {(held ? "is held" : "rubs")} over {chord.Name}");
                }
            }
        }
    }
}
