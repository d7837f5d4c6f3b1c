using Content.Music;
using Content.Screens;
using static System.FormattableString;

namespace Content.Shows;

/// <summary>
/// What the screens beside the arch show: a pattern, and over it the song's title, its cover or the instructor, from near by. Whatever a
/// section begins with, he comes between, each time seen by another camera; the loudest choruses show the whole stage from a crane instead.
/// </summary>
sealed class SideScreens : ShowPart
{
    const int BeatsOfTurn = 16;
    /// <summary>Behind something that is to be looked at.</summary>
    const string Quiet = "stripes";
    /// <summary>The cameras that show him, in turn. Small pictures cut him out of the stage's own picture instead, as large and as high as is said here.</summary>
    static readonly (double Size, double Height)[] CloseUps = [(3.8, 0), (1.3, .75), (4.4, -.1)];
    /// <summary>Width ÷ height of the screens. People stand before their lower edge.</summary>
    const float Aspect = 1.5f;

    static readonly string[] Patterns = [.. ScreenPatterns.Names.Concat(ScreenMotifs.Names).Select(name => name.ToLowerInvariant())];

    public override IEnumerable<string> OwnWords => ["dark", "title", "cover", "face", "crane", .. Patterns.Where(name => name != Quiet)];

    public override string Usual(Section section) => section.Energy switch { 1 => "face", 2 => section.IsBuild ? "arrows" : "title", 3 => "cover", _ => "rings" };

    public override IEnumerable<ShowTrack> Write(Show show)
    {
        if (show.IsEvening) return [];
        ShowTrack pattern = new("TextureMovie", "ScreenPattern"), picture = new("UvAnimation", "ScreenPicture"), face = new("CameraScreen", "ScreenFace");
        int shots = 0;
        foreach (var cue in show.Cues)
            foreach (var (start, seconds, word) in TurnsOf(show, cue))
            {
                pattern.Show(start, seconds, PatternOf(show, cue, word));
                picture.Show(start, seconds, PictureOf(show, word));
                face.Show(start, seconds, word == "face" ? CloseUp(shots++ % CloseUps.Length) : word == "crane" ? Crane : "");
            }
        return [pattern, picture, face, Film(show)];
    }

    /// <summary>What is shown one after the other in a section.</summary>
    public static IEnumerable<(double Start, double Seconds, string Word)> TurnsOf(Show show, ShowCue cue)
    {
        double turn = BeatsOfTurn * show.Beat;
        for (int i = 0; i * turn < cue.Seconds - .01; i++)
        {
            double start = cue.Start + i * turn;
            yield return (start, Math.Min(turn, cue.End - start), WordOf(cue, i));
        }
    }

    public static bool IsPattern(string word) => Patterns.Contains(word);

    /// <summary>Behind the song's title: first a flight over the whole stage that arrives with the first verse, and fireworks in the end.</summary>
    ShowTrack Film(Show show)
    {
        var track = new ShowTrack("FullMovie", DALU2.Live.ShowFilmSetting.TrackName);
        foreach (var (cue, film) in new[] { (show.Cues[0], StageFilm.Arrival), (show.Cues[^1], StageFilm.Fireworks) })
        {
            double seconds = Math.Min(cue.Seconds, BeatsOfTurn * show.Beat), length = (double)StageFilm.Pictures / StageFilm.Framerate;
            if (cue.Words[this] != "dark") track.Mark(cue.Start, seconds, film, length / seconds);
        }
        return track;
    }

    static string WordOf(ShowCue cue, int turn) => cue.WordOf<SideScreens>() switch
    {
        "dark" => "dark",
        var word when turn % 2 == 1 => cue.Energy == 5 && IsPattern(word) ? "crane" : "face",
        "cover" when turn % 4 == 2 => "title",
        var word => word,
    };

    static string PatternOf(Show show, ShowCue cue, string word)
    {
        bool isAlone = IsPattern(word);
        string name = isAlone ? word : Quiet;
        float light = word == "dark" ? .2f : isAlone ? Bulbs.AreWanted(cue) ? 1.5f : 1 : .6f;
        return Invariant($"TextureMovieAsset='Screens/{char.ToUpperInvariant(name[0])}{name[1..]}' LutMode='XYtoUV' Lightness='{light}' Speed='{1 / show.Beat * (cue.Energy > 2 ? 1 : .5):0.####}'");
    }

    static string PictureOf(Show show, string word) => word switch
    {
        "title" => Invariant($"Texture='Screens/Titles/{show.Song.Id}' Position='0.14, 0.42' Scale='0.72, 0.36'"),
        "cover" => Invariant($"Texture='{DALU2.LiveSelectPath.Square1(show.Song.Id)}' Position='{.5f - .36f / Aspect}, 0.22' Scale='{.72f / Aspect}, 0.72'"),
        _ => "",
    };

    /// <summary>Darker and bluer than he is, or his outline would be lost when he leans before it.</summary>
    static string CloseUp(int shot) => Invariant($"CameraIndex='{shot + 1}' Color='CCD8FF' Lightness='0.9' TargetAspectRatio='{Aspect}' TrackingTargetScale='{CloseUps[shot].Size}' TrackingTargetPosition='0, {CloseUps[shot].Height}'");

    static string Crane => Invariant($"CameraIndex='{CloseUps.Length + 1}' TargetAspectRatio='{Aspect}' IsTrackingEnabled='false'");
}
