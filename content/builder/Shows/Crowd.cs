using Content.Music;
using DALU2.Live;

namespace Content.Shows;

/// <summary>What the people do.</summary>
sealed class Crowd : ShowPart
{
    /// <summary>In the order that the crowd's shader knows.</summary>
    public static readonly string[] Movements = ["still", "swing", "bounce", "pump", "ripple", "clap"];

    public override IEnumerable<string> OwnWords => Movements;

    public override string Usual(Section section) =>
        section.Energy switch { 1 => "swing", 2 => section.IsBuild ? "clap" : "swing", 3 => "bounce", _ => "pump" };

    public override IEnumerable<Track> Write(Show show)
    {
        if (show.IsEvening) return [];
        var people = new LiveTextureMovieTimelineTrack { Name = "CrowdMoves" };
        var spectators = new LiveTextureMovieAsset { Name = "Stage/Spectators" };
        foreach (var cue in show.Cues)
            people.Add(cue.Start, cue.Seconds, new LiveTextureMovieTimelineClip
            {
                Setting = new() { TextureMovieAsset = spectators, Speed = 0, FrameOffset = Array.IndexOf(Movements, cue.Words[this]) },
            });
        return [people];
    }
}
