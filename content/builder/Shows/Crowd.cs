using Content.Music;

namespace Content.Shows;

/// <summary>What the people do. Those on the highest rows are too far away to be seen: there only their sticks move, by curves of their own.</summary>
sealed class Crowd : ShowPart
{
    /// <param name="Number">Of the movement, in the crowd's shader.</param>
    /// <param name="Swing">Of the far sticks, once through: what turns or rises, how often in a measure, how late some are.</param>
    sealed record Move(int Number, string Swing);

    static readonly Dictionary<string, Move> Moves = new()
    {
        ["still"] = new(0, "Speed='0.25' FrameDiffRate='1'><RotationZ>" + Wave(6)),
        ["swing"] = new(1, "Speed='0.5' FrameDiffRate='0.04'><RotationZ>" + Wave(34)),
        ["bounce"] = new(2, "Speed='4' FrameDiffRate='0.12'><PositionY>" + Wave(.07)),
        ["pump"] = new(3, "Speed='4' FrameDiffRate='0.12'><PositionY>" + Wave(.16)),
        ["ripple"] = new(4, "Speed='1' FrameDiffRate='0.8'><PositionY>" + Wave(.2)),
        ["clap"] = new(5, "Speed='2' FrameDiffRate='0.05'><RotationZ>" + Wave(24)),
    };

    /// <summary>There and back, softly.</summary>
    static string Wave(double height) => FormattableString.Invariant(
        $"<Key time='0' value='{-height}' /> <Key time='0.5' value='{height}' /> <Key time='1' value='{-height}' />");

    public override IEnumerable<string> OwnWords => Moves.Keys;

    public override string Usual(Section section) => section.Energy switch { 1 => "swing", 2 => section.IsBuild ? "clap" : "swing", 3 => "bounce", _ => "pump" };

    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        ShowTrack people = new("LiveTextureMovie", "CrowdMoves"), sticks = new("GlowStick", "CrowdSticks");
        foreach (var cue in show.Cues)
        {
            var (number, swing) = Moves[cue.Words[this]];
            people.Show(cue.Start, cue.Seconds, $"TextureMovieAsset='Stage/Spectators' Speed='0' FrameOffset='{number}'");
            string curve = swing[(swing.IndexOf('<') + 1)..swing.IndexOf('>', swing.IndexOf('<'))];
            sticks.Tell(cue.Start, cue.Seconds, $"", $"<Animation {swing}</{curve}></Animation>");
        }
        return [people, sticks];
    }
}
