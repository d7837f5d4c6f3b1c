using Content.Music;

namespace Content.Shows;

/// <summary>
/// How much light there is: little in breaks, all of it in the last chorus. Before a loud section the stage holds its breath as the band does,
/// and with its first beat everything comes at once. All of that follows from the score and needs no words.
/// </summary>
sealed class Power : ShowPart
{
    static readonly double[] ByEnergy = [0, .42, .58, .72, .92, 1];

    /// <summary>Who may play on while the music holds its breath.</summary>
    static readonly HashSet<string> Quiet = ["hat", "ohat", "shaker", "pad", "counter", "riser", "fx"];

    /// <summary>A flash that fades within a bar; nearly all of it is gone after two beats.</summary>
    const string Fade = "<Key time='0' value='1' out='-5.2' /> <Key time='0.25' value='0.27' in='-1.42' out='-1.42' /> <Key time='0.5' value='0.07' in='-0.38' out='-0.38' /> <Key time='1' value='0' />";

    public override IEnumerable<ShowTrack> Write(Show show) => show.IsEvening ? [SlowBreath(show)] : [Strength(show), Hits(show), Breaths(show)];

    static ShowTrack Strength(Show show)
    {
        var track = new ShowTrack("Lightness", "Power");
        foreach (var cue in show.Cues)
        {
            double now = ByEnergy[cue.Energy];
            // Builds grow on their way, and the end fades.
            double then = cue.Section.IsBuild ? now + .3 : cue == show.Cues[^1] ? now * .6 : now;
            track.Add(cue.Start, cue.Seconds, $"Lightnesses='{now:0.###} {then:0.###}'", "AdjustType='Clip'");
        }
        return track;
    }

    /// <summary>One at most in a bar: nothing flickers.</summary>
    static ShowTrack Hits(Show show)
    {
        var track = new ShowTrack("Lightness", "Hit");
        double bar = 4 * show.Beat;
        ShowCue? before = null;
        foreach (var cue in show.Cues)
        {
            bool isArrival = cue.Section.IsChorus && before?.Energy < cue.Energy;
            track.Add(cue.Start, bar, $"Lightnesses='0 {(isArrival ? 1 : .35)}'", "AdjustType='Clip' BlendType='Custom'", Fade);
            double accent = cue.Energy switch { 5 => .34, 4 => .24, _ => 0 };
            if (cue.Seconds > bar) track.Add(cue.Start + bar, cue.Seconds - bar, $"Lightnesses='0 {accent}'", "Speed='2' BlendType='Custom'", Fade);
            before = cue;
        }
        return track;
    }

    /// <summary>In and out within four bars, for those who stretch.</summary>
    static ShowTrack SlowBreath(Show show)
    {
        var track = new ShowTrack("Lightness", "Breath");
        track.Add(0, show.Cues[^1].End, $"Lightnesses='0 1'", "Speed='0.5' Lag='1' BlendType='SineInOut'");
        return track;
    }

    static ShowTrack Breaths(Show show)
    {
        var track = new ShowTrack("Lightness", "Breath");
        double[] attacks = [.. Arranger.Arrange(show.Song, Style.Read(show.Song.Style)).Stems.Where(stem => !Quiet.Contains(stem.Part))
            .SelectMany(stem => stem.Notes).Select(note => note.Beat).Order()];
        for (int i = 0; i < show.Cues.Length; i++)
        {
            var (cue, next) = (show.Cues[i], show.Cues.ElementAtOrDefault(i + 1));
            if (next == null || !next.Section.IsChorus || next.Energy <= cue.Energy)
            {
                track.Add(cue.Start, cue.Seconds, $"Lightnesses='0'");
                continue;
            }
            // As long as the band is silent; where it plays on, only a little.
            double silence = next.Section.FirstBeat - attacks.Last(beat => beat < next.Section.FirstBeat - .01);
            double beats = silence >= 2 ? 2 : 1, depth = silence >= .9 ? 1 : .33, start = next.Start - beats * show.Beat, way = show.Beat / 2;
            track.Add(cue.Start, start - cue.Start, $"Lightnesses='0'");
            track.Add(start, way, $"Lightnesses='0 {depth}'", "AdjustType='Clip' BlendType='SineInOut'");
            track.Add(start + way, next.Start - start - way, $"Lightnesses='{depth}'");
        }
        return track;
    }
}
