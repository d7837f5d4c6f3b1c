namespace Content.Shows;

/// <summary>Light that bursts out of the arch behind the instructor with every accent of a chorus. Small pictures do without, so it needs no words.</summary>
sealed class BackFlare : ShowPart
{
    const string Flare = "<BackFlareSetting Depth='9' Range='10' PositionX='0.5' PositionY='0.52' Scale='0.8' BlendRate='0.55' />";

    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        var track = new ShowTrack("LiveSpaceEffectBackFlare", "SpaceEffects");
        foreach (var cue in show.Cues) track.Tell(cue.Start, cue.Seconds, $"IsBackFlareEnabled='{(cue.Section.IsChorus ? "true" : "false")}'", Flare);
        return [track];
    }
}
