using Content.Music;

namespace Content.Shows;

/// <summary>What people do with their telephones: they hold up lights while it is quiet, and take pictures when the song is at its best.</summary>
sealed class Phones : ShowPart
{
    /// <summary>Each light goes through the brightnesses by itself, once in four measures.</summary>
    static readonly (string Word, string Brightness)[] Uses =
    [
        ("pockets", "<Key time='0' value='0' />"),
        ("phones", "<Key time='0' value='0.35' /> <Key time='0.5' value='0.6' /> <Key time='1' value='0.35' />"),
        ("photos", "<Key time='0' value='1' /> <Key time='0.04' value='0.3' /> <Key time='0.09' value='0' /> <Key time='1' value='0' />"),
    ];

    public override IEnumerable<string> OwnWords => Uses.Select(use => use.Word);

    public override string Usual(Section section) => section.Energy switch { 1 => "phones", 5 => "photos", _ => "pockets" };

    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        var track = new ShowTrack("LiveBillboardParticle", "Phones");
        foreach (var cue in show.Cues)
        {
            int use = Array.FindIndex(Uses, known => known.Word == cue.Words[this]);
            track.Tell(cue.Start, cue.Seconds, $"AnimationId='{use}' AdjustBPM='true' Speed='0.25'", $"<BrightnessAnimation> {Uses[use].Brightness} </BrightnessAnimation>");
        }
        return [track];
    }
}
