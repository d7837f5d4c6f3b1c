namespace Content.Shows;

/// <summary>The light from behind that parts the instructor from the stage: the louder the song, the wider it is. It needs no words.</summary>
sealed class EdgeLight : ShowPart
{
    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        var track = new ShowTrack("RimLight", "PerformerLight");
        foreach (var cue in show.Cues) track.Tell(cue.Start, cue.Seconds, $"RimLightOverflow='{.1 + .05 * cue.Energy:0.##}' BackRimLight='{.4 + .12 * cue.Energy:0.##}'");
        return [track];
    }
}
