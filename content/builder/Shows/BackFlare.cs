using DALU2.Live;

namespace Content.Shows;

/// <summary>Light that bursts out of the arch behind the instructor with every accent of a chorus. Small pictures do without, so it needs no words.</summary>
sealed class BackFlare : ShowPart
{
    static readonly FlareSetting Flare = new() { Depth = 9, Range = 10, Scale = .8f, BlendRate = .55f };

    public override IEnumerable<Track> Write(Show show)
    {
        if (show.IsEvening) return [];
        var track = new LiveSpaceEffectBackFlareTimelineTrack { Name = "SpaceEffects" };
        foreach (var cue in show.Cues)
            track.Add(cue.Start, cue.Seconds, new LiveSpaceEffectBackFlareTimelineClip
            {
                // It stays in the arch wherever the camera goes.
                AutoAttach = true, IsBackFlareEnabled = cue.Section.IsChorus, BackFlareSetting = Flare,
            });
        return [track];
    }
}
