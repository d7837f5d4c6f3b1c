using System.Globalization;

namespace Content.Shows;

/// <summary>Light in the strips of lamps: through the tunnel behind the arch in time with the song, up the arch in builds and choruses. It needs no words.</summary>
sealed class LineLights : ShowPart
{
    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        ShowTrack tunnel = new("TextureMovie", "TunnelFilm"), arch = new("TextureMovie", "ArchFilm");
        foreach (var cue in show.Cues)
        {
            double speed = 1 / show.Beat;
            tunnel.Show(cue.Start, cue.Seconds, Film("Tunnel", 1, cue.Energy >= 3 ? speed : speed / 4, cue.Energy == 1 ? .5 : .8));
            arch.Show(cue.Start, cue.Seconds, cue.Section.IsBuild ? Film("Rise", Stage.LightArch.Length, speed, .6, "AdjustToClip='true'")
                : cue.Energy >= 4 ? Film("Shots", Stage.LightArch.Length, speed, .7) : "");
        }
        return [tunnel, arch];
    }

    /// <param name="length">Of the strip, in the unit in which its places are counted.</param>
    static string Film(string name, float length, double speed, double light, string more = "") => string.Create(CultureInfo.InvariantCulture,
        $"TextureMovieAsset='Screens/{name}' LutMode='XYtoUV' BlendMode='Add' CellScale='{length}, 1' Speed='{speed:0.####}' Lightness='{light}' {more}");
}
