using Content.Music;
using DALU2.Live;

namespace Content.Shows;

/// <summary>What people do with their telephones: they hold up lights while it is quiet, and take pictures when the song is at its best.</summary>
sealed class Phones : ShowPart
{
    /// <summary>Each light goes through the brightnesses by itself, once in four measures.</summary>
    static readonly (string Word, Curve Brightness)[] Uses =
    [
        ("pockets", new(new CurveKey(0, 0))),
        ("phones", new(new(0, .35f), new(.5f, .6f), new(1, .35f))),
        ("photos", new(new(0, 1), new(.04f, .3f), new(.09f, 0), new(1, 0))),
    ];

    public override IEnumerable<string> OwnWords => Uses.Select(use => use.Word);

    public override string Usual(Section section) => section.Energy switch { 1 => "phones", 5 => "photos", _ => "pockets" };

    public override IEnumerable<Track> Write(Show show)
    {
        if (show.IsEvening) return [];
        var track = new LiveBillboardParticleTimelineTrack { Name = "Phones" };
        foreach (var cue in show.Cues)
        {
            int use = Array.FindIndex(Uses, known => known.Word == cue.Words[this]);
            track.Add(cue.Start, cue.Seconds, new LiveBillboardParticleTimelineClip
            {
                AnimationId = use, AdjustBPM = true, Speed = .25f, BrightnessAnimation = Uses[use].Brightness,
            });
        }
        return [track];
    }
}
