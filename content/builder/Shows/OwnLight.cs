namespace Content.Shows;

/// <summary>
/// What of a show falls on the instructor himself, without touching the light by which he is seen: the floor shines on his legs, the second light
/// glints in his eyes, and while the music rests the light behind him has his own colour. It needs no words.
/// </summary>
sealed class OwnLight : ShowPart
{
    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        ShowTrack legs = new("PersonalKeyLight", "OwnLight"), eyes = new("PersonalEyeColor", "OwnLight"), edge = new("PersonalRimLight", "OwnLight");
        foreach (var cue in show.Cues)
        {
            legs.Tell(cue.Start, cue.Seconds, $"OtherPropertiesEnabled='true' HeightGradationFactor='0.5' AdditiveColorRangeFrom='0.6' AdditiveColorRangeTo='0' Weight='{.07 * cue.Energy:0.##}'");
            eyes.Tell(cue.Start, cue.Seconds, $"HighlightColorEnabled='true' Weight='{.15 * cue.Energy:0.##}'");
            edge.Tell(cue.Start, cue.Seconds, $"ColorEnabled='{(cue.Energy == 1 ? "true" : "false")}' Weight='0.7'");
        }
        return [legs, eyes, edge];
    }
}
