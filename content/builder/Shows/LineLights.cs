using DALU2.Live;

namespace Content.Shows;

/// <summary>
/// Light in the strips of lamps: through the tunnel behind the arch in time with the song, up the arch in builds and choruses. It needs no words.
/// </summary>
sealed class LineLights : ShowPart
{
    public override IEnumerable<Track> Write(Show show)
    {
        if (show.IsEvening) return [];
        TextureMovieTimelineTrack tunnel = new() { Name = "TunnelFilm" }, arch = new() { Name = "ArchFilm" };
        foreach (var cue in show.Cues)
        {
            double speed = 1 / show.Beat;
            tunnel.Add(cue.Start, cue.Seconds, Film("Tunnel", 1, cue.Energy >= 3 ? speed : speed / 4, cue.Energy == 1 ? .5f : .8f));
            arch.Add(cue.Start, cue.Seconds, cue.Section.IsBuild ? Film("Rise", Stage.LightArch.Length, speed, .6f, isWhole: true)
                : cue.Energy >= 4 ? Film("Shots", Stage.LightArch.Length, speed, .7f) : new());
        }
        return [tunnel, arch];
    }

    /// <param name="length">Of the strip, in the unit in which its places are counted.</param>
    /// <param name="isWhole">It is run through once.</param>
    static TextureMovieTimelineClip Film(string name, float length, double speed, float light, bool isWhole = false) => new()
    {
        Setting = new()
        {
            TextureMovieAsset = new() { Name = $"Screens/{name}" }, LutMode = LutMode.XYtoUV, BlendMode = ScreenBlendMode.Add,
            CellScale = new(length, 1), Speed = (float)speed, Lightness = light, AdjustToClip = isWhole,
        },
    };
}
