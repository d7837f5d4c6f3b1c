using Content.Music;
using Content.Shows;

namespace Tests.App.Stage;

/// <summary>What is known of songs without playing them.</summary>
static class ShowTexts
{
    /// <summary>Numbers of all songs that have a show.</summary>
    public static long[] Songs { get; } = [.. CueSheet.Read(TextLine.Read("content/shows/songs.txt")).Select(sheet => sheet.Song)];

    /// <summary>
    /// When sections begin that light the stage like none before them: by how loud they are, whether they come as a surprise, and what the
    /// lamps do.
    /// </summary>
    public static IEnumerable<(long Song, float[] Starts)> KindsOfLight()
    {
        var known = new HashSet<(int, bool, string)>();
        var songs = MusicRoom.Scores().Select(SongReader.Read).Where(song => !song.IsLoop).ToList();
        foreach (var show in ShowRoom.Read(TextLine.Read("content/shows/songs.txt"), songs))
            yield return (show.Song.Id, [.. show.Cues.Where((cue, i) =>
                known.Add((cue.Energy, i > 0 && show.Cues[i - 1].Energy < cue.Energy, cue.WordOf<Lamps>()))).Select(cue => (float)cue.Start)]);
    }
}
