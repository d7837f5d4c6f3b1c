using Content.Screens;
using DALU2;
using DALU2.Live;

namespace Content.Shows;

/// <summary>Writes one dance with its film and its record.</summary>
sealed class DanceWriter(Dance dance, DanceTracks tracks, DanceMoves moves)
{
    /// <summary>Seconds at the end that belong to the view over everything.</summary>
    const double Goodbye = 8.5;
    /// <summary>Metres to the side. A performer with another one nearer before him can't be seen from near.</summary>
    const float Elbowroom = 1.03f;

    readonly int[] cast = tracks.Cast;

    double End => dance.Cues[^1].End;

    public void Write()
    {
        string folder = tracks.Folder;
        DancePart[][] parts = [.. cast.Select((_, i) => dance.Cues.Select(cue => PartOf(cue, i)).ToArray())];
        tracks.Ship("Moves", tracks.Write(parts, 0));
        var shots = tracks.Film(folder, parts);
        Shoot(shots, parts);
        tracks.Ship("Camera", shots.ToTimeline(End, TimelineBranch.TypeEnum.MV));
        tracks.Ship("Shots", shots.ToList());
        tracks.Ship("Dance", DanceTracks.Template(dance.Song.Title, cast.Length));
        tracks.Ship("Scene", $"""
            <Object name="Show">
              <DALU2.LiveSceneManager DanceTemplate="{folder}/Dance">
                <_timelines>
                  <SceneTimeline Director="Character" Timeline="{folder}/Moves" />
                  <SceneTimeline Director="Camera" Timeline="{folder}/Camera" />
                </_timelines>
              </DALU2.LiveSceneManager>
              <Template name="Set" src="Live/Sets/Stars" />
              <Template name="Shadows" src="Live/SoftShadows" />
            </Object>
            """);

        string title = ScreenRoom.TitleOf(dance.Song.Id);
        var song = new LiveSongAsset
        {
            Id = dance.Song.Id, Title = dance.Song.Title, LiveSceneName = $"{folder}/Scene", DanceTemplateName = $"{folder}/Dance",
            CharacterCount = cast.Length, CharacterIds = cast,
            Lyrics = [.. tracks.Phrases.Select(phrase => new LyricsSegment
            {
                Text = title, StartFrame = DanceTracks.Frame(phrase.Start), EndFrame = DanceTracks.Frame(phrase.End),
            })],
        };
        var sections = new SectionWriter(dance, tracks, moves);
        for (int i = 0; i < dance.Interruptions.Length; i++) sections.Write(dance.Interruptions[i], dance.Song.Id * 100 + i, song);
        if (dance.Film is { } film) sections.WriteFilm(film.Name, film.Cue, dance.Song.Id * 100 + dance.Interruptions.Length, song);
        tracks.ShipRecord(LiveSongAsset.AssetDirectoryPath + dance.Song.Id, song);
    }

    DancePart PartOf(DanceCue cue, int who)
    {
        var (x, z) = Formation.All[cue.Formation](who, cast.Length);
        var steps = new List<DanceMoves.Step>();
        double seconds = cue.Seconds / cue.Moves.Length;
        for (int i = 0; i < cue.Moves.Length; i++)
        {
            string[] sides = cue.Moves[i].Split('/');
            string move = who == 0 ? sides[0] : sides[^1];
            bool isWave = move.EndsWith(Dance.Wave);
            steps.AddRange(moves.Perform(isWave ? move[..^1] : move, cast[who], cue.Start + i * seconds, seconds, dance.Song.BeatSeconds,
                isMirrored: x < 0 && Formation.Mirrored.Contains(cue.Formation), late: isWave ? who : 0));
        }
        return new(cue.Start, cue.Seconds, new((float)x, 0, (float)z), (float)x * -5, [.. steps]);
    }

    /// <summary>Two bars each, and four where it is quiet. Every section begins with all of them; then the camera looks for one.</summary>
    void Shoot(DanceFilm film, DancePart[][] parts)
    {
        (DanceCue Cue, int Number, double Start, double Seconds)[] shots = [.. dance.Cues.SelectMany(cue =>
        {
            int count = cue == dance.Cues[0] ? 1 : Math.Max(1, (int)Math.Round(cue.Seconds / ((cue.Section.Energy > 1 ? 8 : 16) * dance.Song.BeatSeconds)));
            return Enumerable.Range(0, count).Select(i => (cue, i, cue.Start + i * cue.Seconds / count, cue.Seconds / count));
        })];
        int last = Array.FindIndex(shots, shot => End - shot.Start <= Goodbye);
        film.Arrive(0, shots[1].Start);
        int portraits = 0;
        for (int i = 1; i < last; i++)
        {
            var (cue, number, start, seconds) = shots[i];
            // In a chorus the title is sung again with the third shot: then a face should be near.
            if (cue.Section.IsChorus ? number % 4 is 1 or 2 : number % 2 == 1) film.Portray(start, seconds, FirstInSight(parts, cue, portraits), portraits++);
            else if (number % 4 == 2 && Formation.Wide.Contains(cue.Formation)) film.PassBy(start, seconds, isToRight: i % 4 < 2);
            else film.Gather(start, seconds, i / 2);
        }
        film.Leave(shots[last].Start, End - shots[last].Start);
    }

    /// <summary>They take turns; a performer behind another one lets the next have it.</summary>
    int FirstInSight(DancePart[][] parts, DanceCue cue, int turn)
    {
        Vector3[] places = [.. parts.Select(his => his.First(part => part.Start == cue.Start).Place)];
        return Enumerable.Range(turn, cast.Length).Select(i => i % cast.Length)
            .First(i => !places.Any(other => other.Z > places[i].Z + .3f && MathF.Abs(other.X - places[i].X) < Elbowroom));
    }
}
