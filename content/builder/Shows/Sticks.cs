using Content.Music;
using static System.FormattableString;

namespace Content.Shows;

/// <summary>What the crowd does with its glow sticks: what suits its movement, or a swing of their own.</summary>
sealed class Sticks : ShowPart
{
    const string Sheet = "content/shows/swings.txt";

    /// <summary>As markup, by its name.</summary>
    static readonly Dictionary<string, string> Swings = TextLine.Read(Sheet).ToDictionary(line => line.Word(1), Read);

    static string Read(TextLine line)
    {
        if (line.Keyword != "swing" || line.Words.Length < 7) throw line.Wrong("a swing has a name, a speed, a delay, and a way with two places at least");
        string moved = line.Word(4) switch
        {
            "lean" or "turn" => "RotationZ",
            "rise" => "PositionY",
            _ => throw line.Wrong("a stick can lean, turn or rise"),
        };
        int last = line.Words.Length - 6;
        // Whoever turns never stops; others rest at each place.
        double slope = line.Word(4) == "turn" ? (line.Value(5 + last) - line.Value(5)) : 0;
        return Invariant($"<Animation Speed='{line.Value(2)}' FrameDiffRate='{line.Value(3)}'> <{moved}> ")
            + string.Concat(Enumerable.Range(0, last + 1).Select(i => Invariant($"<Key time='{(double)i / last:0.####}' value='{line.Value(5 + i)}' in='{slope}' out='{slope}' /> ")))
            + $"</{moved}> </Animation>";
    }

    public override IEnumerable<string> OwnWords => Swings.Keys.Except(Crowd.Movements);

    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        var sticks = new ShowTrack("GlowStick", "CrowdSticks");
        foreach (var cue in show.Cues) sticks.Tell(cue.Start, cue.Seconds, $"", Swings[cue.Words[this] is { Length: > 0 } own ? own : cue.Words[ShowPart.Words["still"]]]);
        return [sticks];
    }
}
