using DALU2.Live.Character;

namespace Content.Shows;

/// <summary>The light from behind that parts the instructor from the stage: the louder the song, the wider it is. It needs no words.</summary>
sealed class EdgeLight : ShowPart
{
    public override IEnumerable<Track> Write(Show show)
    {
        if (show.IsEvening) return [];
        var track = new RimLightTimelineTrack { Name = "PerformerLight" };
        foreach (var cue in show.Cues)
            track.Add(cue.Start, cue.Seconds, new RimLightTimelineClip
            {
                RimLightOverflow = .1f + .05f * cue.Energy, BackRimLight = .4f + .12f * cue.Energy,
            });
        return [track];
    }
}
