using Content.Music;
using Content.Screens;
using DALU2.Live;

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
    /// <summary>
    /// The cameras that show him, in turn. Small pictures cut him out of the stage's own picture instead, as large and as high as is said here.
    /// </summary>
    static readonly (float Size, float Height)[] CloseUps = [(3.8f, 0), (1.3f, .75f), (4.4f, -.1f)];
    /// <summary>Width ÷ height of the screens. People stand before their lower edge.</summary>
    const float Aspect = 1.5f;

    static readonly string[] Patterns = [.. ScreenPatterns.Names.Concat(ScreenMotifs.Names).Select(name => name.ToLowerInvariant())];

    public override IEnumerable<string> OwnWords => ["dark", "title", "cover", "face", "crane", .. Patterns.Where(name => name != Quiet)];

    public override string Usual(Section section) =>
        section.Energy switch { 1 => "face", 2 => section.IsBuild ? "arrows" : "title", 3 => "cover", _ => "rings" };

    public override IEnumerable<Track> Write(Show show)
    {
        if (show.IsEvening) return [];
        var pattern = new TextureMovieTimelineTrack { Name = "ScreenPattern" };
        var picture = new UvAnimationTimelineTrack { Name = "ScreenPicture" };
        var face = new CameraScreenTimelineTrack { Name = "ScreenFace" };
        int shots = 0;
        foreach (var cue in show.Cues)
            foreach (var (start, seconds, word) in TurnsOf(show, cue))
            {
                pattern.Add(start, seconds, new TextureMovieTimelineClip { Setting = PatternOf(show, cue, word) });
                picture.Add(start, seconds, new UvAnimationTimelineClip { Setting = PictureOf(show, word) });
                face.Add(start, seconds, new CameraScreenTimelineClip
                {
                    Setting = word == "face" ? CloseUp(shots++ % CloseUps.Length) : word == "crane" ? Crane : new(),
                });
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
    FullMovieTimelineTrack Film(Show show)
    {
        var track = new FullMovieTimelineTrack { Name = ShowFilmSetting.TrackName };
        foreach (var (cue, film) in new[] { (show.Cues[0], StageFilm.Arrival), (show.Cues[^1], StageFilm.Fireworks) })
        {
            double seconds = Math.Min(cue.Seconds, BeatsOfTurn * show.Beat), length = (double)StageFilm.Pictures / StageFilm.Framerate;
            if (cue.Words[this] != "dark") track.AddExactly(cue.Start, seconds, new FullMovieTimelineClip(), film).TimeScale = length / seconds;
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

    static TextureMovieSetting PatternOf(Show show, ShowCue cue, string word)
    {
        bool isAlone = IsPattern(word);
        string name = isAlone ? word : Quiet;
        return new()
        {
            TextureMovieAsset = new() { Name = $"Screens/{char.ToUpperInvariant(name[0])}{name[1..]}" }, LutMode = LutMode.XYtoUV,
            Lightness = word == "dark" ? .2f : isAlone ? Bulbs.AreWanted(cue) ? 1.5f : 1 : .6f, Speed = (float)(1 / show.Beat * (cue.Energy > 2 ? 1 : .5)),
        };
    }

    static UvAnimationSetting PictureOf(Show show, string word) => word switch
    {
        "title" => new() { Texture = Named($"Screens/Titles/{show.Song.Id}"), Position = new(.14f, .42f), Scale = new(.72f, .36f) },
        "cover" => new()
        {
            Texture = Named(DALU2.LiveSelectPath.Square1(show.Song.Id)), Position = new(.5f - .36f / Aspect, .22f), Scale = new(.72f / Aspect, .72f),
        },
        _ => new(),
    };

    /// <summary>Another room makes the picture.</summary>
    static Texture Named(string path) => new(1, 1) { Name = path };

    static CameraScreenSetting CloseUp(int shot) => new()
    {
        CameraIndex = shot + 1, TargetAspectRatio = Aspect, TrackingTargetScale = CloseUps[shot].Size, TrackingTargetPosition = new(0, CloseUps[shot].Height),
        // The stage's light dims the screen, which alone would make his skin grey. A little bluer than he is, or his outline would be lost before it.
        Color = Color.Parse("E6EAFF"), Lightness = 1.15f,
    };

    static CameraScreenSetting Crane => new() { CameraIndex = CloseUps.Length + 1, TargetAspectRatio = Aspect, IsTrackingEnabled = false };
}
