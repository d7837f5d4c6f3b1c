using Content.Music;

namespace Content.Shows;

/// <summary>What the people do.</summary>
sealed class Crowd : ShowPart
{
    /// <summary>In the order that the crowd's shader knows.</summary>
    public static readonly string[] Movements = ["still", "swing", "bounce", "pump", "ripple", "clap"];

    public override IEnumerable<string> OwnWords => Movements;

    public override string Usual(Section section) => section.Energy switch { 1 => "swing", 2 => section.IsBuild ? "clap" : "swing", 3 => "bounce", _ => "pump" };

    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        var people = new ShowTrack("LiveTextureMovie", "CrowdMoves");
        foreach (var cue in show.Cues)
            people.Show(cue.Start, cue.Seconds, $"TextureMovieAsset='Stage/Spectators' Speed='0' FrameOffset='{Array.IndexOf(Movements, cue.Words[this])}'");
        return [people];
    }
}
