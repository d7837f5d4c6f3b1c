using DALU2.Live;

namespace Content.Shows;

/// <summary>
/// In some songs patterns on the screens beside the arch are made of coarse lamps, like those of an old stadium. Faces and words stay fine.
/// </summary>
sealed class Bulbs : ShowPart
{
    const string Word = "bulbs";
    /// <summary>Over the height of a screen.</summary>
    const int Lamps = 30;

    public override IEnumerable<string> OwnWords => [Word];

    public static bool AreWanted(ShowCue cue) => cue.WordOf<Bulbs>() == Word;

    public override IEnumerable<Track> Write(Show show) => show.IsEvening ? [] : new[] { "LeftScreen", "RightScreen" }.Select(screen =>
    {
        var track = new ScreenSettingTimelineTrack { Name = screen };
        foreach (var cue in show.Cues)
            foreach (var (start, seconds, word) in SideScreens.TurnsOf(show, cue))
                track.Add(start, seconds, new ScreenSettingTimelineClip
                {
                    GridEnabled = AreWanted(cue) && SideScreens.IsPattern(word), GridDivision = Lamps,
                });
        return track;
    });
}
