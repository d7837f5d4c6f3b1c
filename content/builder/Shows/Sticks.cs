using Content.Music;
using DALU2.Live;

namespace Content.Shows;

/// <summary>What the crowd does with its glow sticks: what suits its movement, or a swing of their own.</summary>
sealed class Sticks : ShowPart
{
    const string Sheet = "content/shows/swings.txt";

    static readonly Dictionary<string, GlowStickAnimation> Swings = TextLine.Read(Sheet).ToDictionary(line => line.Word(1), Read);

    static GlowStickAnimation Read(TextLine line)
    {
        if (line.Keyword != "swing" || line.Words.Length < 7) throw line.Wrong("a swing has a name, a speed, a delay, and a way with two places at least");
        float[] places = [.. Enumerable.Range(5, line.Words.Length - 5).Select(i => (float)line.Value(i))];
        var swing = new GlowStickAnimation { Speed = (float)line.Value(2), FrameDiffRate = (float)line.Value(3) };
        switch (line.Word(4))
        {
            // It rests at each place.
            case "lean": swing.RotationZ = Way(0); break;
            // It never stops.
            case "turn": swing.RotationZ = Way(places[^1] - places[0]); break;
            case "rise": swing.PositionY = Way(0); break;
            default: throw line.Wrong("a stick can lean, turn or rise");
        }
        return swing;

        Curve Way(float slope) => new(places.Select((place, i) => new CurveKey(i / (places.Length - 1f), place, slope, slope)));
    }

    public override IEnumerable<string> OwnWords => Swings.Keys.Except(Crowd.Movements);

    public override IEnumerable<Track> Write(Show show)
    {
        if (show.IsEvening) return [];
        var sticks = new GlowStickTimelineTrack { Name = "CrowdSticks" };
        foreach (var cue in show.Cues)
            sticks.Add(cue.Start, cue.Seconds, new GlowStickTimelineClip
            {
                Animation = Swings.GetValueOrDefault(cue.Words[this]) ?? Swings[cue.WordOf<Crowd>()],
            });
        return [sticks];
    }
}
