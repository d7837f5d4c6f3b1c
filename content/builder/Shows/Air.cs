using Content.Music;

namespace Content.Shows;

/// <summary>What flies, falls or rises round the instructor. Each word is the name of an object on the stage.</summary>
sealed class Air : ShowPart
{
    const string Nothing = "clear";

    static readonly string[] Things = ["paper", "planes", "bubbles", "feathers", "drizzle", "stars", "buttons", "petals", "sparks", "leaves", "lanterns", "steam"];

    public override IEnumerable<string> OwnWords => Things.Prepend(Nothing);

    public override string Usual(Section section) => Nothing;

    public override IEnumerable<ShowTrack> Write(Show show)
    {
        foreach (string thing in Things)
        {
            var track = new ShowTrack("ParticleSystemActivation", $"{char.ToUpperInvariant(thing[0])}{thing[1..]}", timeline: "");
            for (int i = 0; i < show.Cues.Length; i++)
            {
                if (show.Cues[i].Words[this] != thing) continue;
                int first = i;
                while (i + 1 < show.Cues.Length && show.Cues[i + 1].Words[this] == thing) i++;
                // The air is full at once.
                track.Tell(show.Cues[first].Start, show.Cues[i].End - show.Cues[first].Start, $"SimulationTimeOffset='30'");
            }
            if (track.HasClips) yield return track;
        }
        yield return Mist(show);
        if (show.IsEvening)
        {
            yield return SunShafts(show);
            yield break;
        }
        foreach (string foot in new[] { "LeftFoot", "RightFoot" }) yield return Landings(show, foot);
        foreach (string hand in new[] { "LeftTrail", "RightTrail" }) yield return Trail(show, hand);
    }

    /// <summary>In the last chorus his hands throw sparks that cool down as they fall.</summary>
    static ShowTrack Trail(Show show, string hand)
    {
        var track = new ShowTrack("ParticleSystemControl", hand, timeline: "");
        var last = show.Cues.Last(cue => cue.Section.IsChorus);
        track.Tell(last.Start, last.Seconds, $"RateOverTime='0' RateOverDistance='26'",
            "<ColorOverLifetime Colors='FFFFFF FF9A6A' ColorTimes='0.2 1' Alphas='1 0' AlphaTimes='0.4 1' />");
        return track;
    }

    /// <summary>Lies over the grass in the evening, and at night while the music rests.</summary>
    static ShowTrack Mist(Show show)
    {
        var track = new ShowTrack("LiveAreaFogSetting", "Mist");
        foreach (var cue in show.Cues)
            track.Tell(cue.Start, cue.Seconds, $"SideViewZTestEnabled='true' SideViewSoftness='2' BlendRate='{(show.IsEvening ? .5 : cue.Energy switch { 1 => .3, 2 => .1, _ => 0 })}'");
        return track;
    }

    static ShowTrack SunShafts(Show show)
    {
        var track = new ShowTrack("ScreenSpaceLightShaftSetting", "SunShafts");
        track.Tell(0, show.Cues[^1].End, $"IsEnabled='true' Color='FFD9A8' Intensity='0.4' FadeDistance='45' DepthRange='82' KernelRadius='8'");
        return track;
    }

    /// <summary>In choruses sparks fly up where he lands after a jump.</summary>
    static ShowTrack Landings(Show show, string foot)
    {
        var track = new ShowTrack("ParticleSystemBurster", "Landings", timeline: "") { Settings = $"BodyType='{foot}'" };
        foreach (var cue in show.Cues.Where(cue => cue.Energy >= 4))
            track.Tell(cue.Start, cue.Seconds, $"ContactPositionOffset='0.03'", "<BurstOnTouchOn IsEnabled='true' SpeedMin='0.9' SpeedMax='3' ThrottleTime='0.3' BurstCount='14' />");
        return track;
    }
}
