using DALU2.Live.Character;

namespace Content.Shows;

/// <summary>
/// What of a show falls on the instructor himself, without touching the light by which he is seen: the floor shines on his legs, the second light
/// glints in his eyes, and while the music rests the light behind him has his own colour. It needs no words.
/// </summary>
sealed class OwnLight : ShowPart
{
    public override IEnumerable<Track> Write(Show show)
    {
        if (show.IsEvening) return [];
        var legs = new PersonalKeyLightTimelineTrack { Name = "OwnLight" };
        var eyes = new PersonalEyeColorTimelineTrack { Name = "OwnLight" };
        var edge = new PersonalRimLightTimelineTrack { Name = "OwnLight" };
        foreach (var cue in show.Cues)
        {
            legs.Add(cue.Start, cue.Seconds, new PersonalKeyLightTimelineClip
            {
                OtherPropertiesEnabled = true, HeightGradationFactor = .5f, AdditiveColorRangeFrom = .6f, AdditiveColorRangeTo = 0,
                Weight = .07f * cue.Energy,
            });
            eyes.Add(cue.Start, cue.Seconds, new PersonalEyeColorTimelineClip { HighlightColorEnabled = true, Weight = .15f * cue.Energy });
            edge.Add(cue.Start, cue.Seconds, new PersonalRimLightTimelineClip { ColorEnabled = cue.Energy == 1, Weight = .7f });
        }
        return [legs, eyes, edge];
    }
}
