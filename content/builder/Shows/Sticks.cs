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
        string way = line.Word(4), moved = way switch
        {
            "lean" or "turn" => "RotationZ",
            "rise" => "PositionY",
            _ => throw line.Wrong("a stick can lean, turn or rise"),
        };
        double[] places = [.. Enumerable.Range(5, line.Words.Length - 5).Select(line.Value)];
        // Whoever turns never stops; others rest at each place.
        double slope = way == "turn" ? places[^1] - places[0] : 0;
        var keys = places.Select((place, i) => Invariant($"<Key time='{(double)i / (places.Length - 1):0.####}' value='{place}' in='{slope}' out='{slope}' />"));
        return Invariant($"<Animation Speed='{line.Value(2)}' FrameDiffRate='{line.Value(3)}'> <{moved}> {string.Join(' ', keys)} </{moved}> </Animation>");
    }

    public override IEnumerable<string> OwnWords => Swings.Keys.Except(Crowd.Movements);

    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        var sticks = new ShowTrack("GlowStick", "CrowdSticks");
        foreach (var cue in show.Cues) sticks.Tell(cue.Start, cue.Seconds, parts: Swings.GetValueOrDefault(cue.Words[this]) ?? Swings[cue.WordOf<Crowd>()]);
        return [sticks];
    }
}
