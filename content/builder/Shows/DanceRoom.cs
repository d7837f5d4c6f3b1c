using System.Text;
using System.Xml.Linq;
using Content.Cast;
using Content.Motions;
using Content.Music;
using Content.Screens;
using DALU2;
using DALU2.Live;
using DALU2.Live.Character;
using Engine;

namespace Content.Shows;

/// <summary>
/// Makes the songs that several perform: what everybody does, how it is filmed, and the sections that take over. Each is a bundle of its own on the content
/// host; the game itself only knows which there are.
/// </summary>
public static class DanceRoom
{
    const string Sheets = "content/shows/dances.txt", All = "dances";

    static readonly string[] Sources =
        [Sheets, "content/cast", "content/songs", "content/builder/Shows", "content/words/songs.csv", "content/builder/Music/Score", "content/builder/Skeleton.cs"];

    public static string FolderOf(int song) => $"Dances/{song}";

    public static IEnumerable<Job> Jobs()
    {
        string[] motions = [.. MotionRoom.Jobs().Select(job => job.Name).Where(name => name != "motions/table")];
        yield return new(All, Sources, motions, (pack, made) =>
        {
            var songs = MusicRoom.Scores().Select(SongReader.Read).ToList();
            foreach (var dance in Dance.Read(TextLine.Read(Sheets), songs))
                new DanceWriter(dance, new([.. motions.Select(name => made[name])], pack, FolderOf(dance.Song.Id)), pack).Write();
        }, 3);
        yield return Take("dances/records", "Data") with { Destination = Destination.Game };
        foreach (int song in TextLine.Read(Sheets).Where(line => line.Keyword == "dance").Select(line => line.Whole(1)))
            yield return Take($"dances/{song}", FolderOf(song)) with { Destination = Destination.Bundle, Path = $"3dlive/shows/{song}" };

        static Job Take(string name, string folder) => new(name, ["content/builder/Shows/DanceRoom.cs"], [All], (pack, made) =>
        {
            foreach (var (asset, type) in made[All].Entries.Where(entry => entry.Name.StartsWith(folder + "/", StringComparison.Ordinal)))
                if (made[All].TryGet(asset, type, out var data)) pack.Add(asset, type, data.ToArray());
        }, .01f);
    }
}

/// <summary>Writes one dance with its records.</summary>
sealed class DanceWriter(Dance dance, DanceMoves moves, AssetPack pack)
{
    /// <summary>Seconds in which a movement takes over from the one before.</summary>
    const double Blend = .3;
    /// <summary>Seconds at the end that belong to the view over everything.</summary>
    const double Goodbye = 8.5;
    /// <summary>Metres to the side. Who has somebody nearer before him can't be seen from near.</summary>
    const float Elbowroom = 1.03f;
    const int FramesPerSecond = LiveTimelineManager.FramesPerSecond;

    readonly string folder = DanceRoom.FolderOf(dance.Song.Id);
    readonly int[] cast = [.. dance.Cast.Select(name => InstructorText.Read(Repository.PathOf($"content/cast/{name}.txt")).Id)];

    /// <summary>Somebody at his place, from a time on.</summary>
    sealed record Part(double Start, double Seconds, Vector3 Place, float Turn, DanceMoves.Step[] Steps);

    readonly Singing singing = new(dance.Song);
    readonly Singing.Phrase[] phrases = [.. new Singing(dance.Song).Phrases];

    double End => dance.Cues[^1].End;

    public void Write()
    {
        Part[][] parts = [.. cast.Select((_, i) => dance.Cues.Select(cue => PartOf(cue, i)).ToArray())];
        Ship("Moves", Moves(parts));
        var film = new DanceFilm(cast.Length, pack, folder, (who, time, body) => FindBody(parts[who], time, body));
        Shoot(film, parts);
        Ship("Camera", film.ToMarkup(End + Blend, nameof(TimelineBranch.TypeEnum.MV)));
        Ship("Shots", film.ToList());
        Ship("Dance", Template(dance.Song.Title, cast.Length));
        Ship("Scene", new("Object", new XAttribute("name", "Show"), new XElement("DALU2.LiveSceneManager", new XAttribute(nameof(LiveSceneManager.DanceTemplate), $"{folder}/Dance"),
            new XElement("_timelines", new[] { ("Character", "Moves"), ("Camera", "Camera") }.Select(part => new XElement(nameof(LiveSceneManager.SceneTimeline),
                new XAttribute(nameof(LiveSceneManager.SceneTimeline.Director), part.Item1), new XAttribute(nameof(LiveSceneManager.SceneTimeline.Timeline), $"{folder}/{part.Item2}")))))));
        var song = new XElement(nameof(LiveSongAsset), new XAttribute(nameof(LiveSongAsset.Id), dance.Song.Id), new XAttribute(nameof(LiveSongAsset.Title), dance.Song.Title),
            new XAttribute(nameof(LiveSongAsset.LiveSceneName), $"{folder}/Scene"), new XAttribute(nameof(LiveSongAsset.DanceTemplateName), $"{folder}/Dance"),
            new XAttribute(nameof(LiveSongAsset.CharacterCount), cast.Length), new XAttribute(nameof(LiveSongAsset.CharacterIds), string.Join(' ', cast)));
        string title = ScreenRoom.TitleOf(dance.Song.Id);
        song.Add(new XElement(nameof(LiveSongAsset.Lyrics), phrases.Select(phrase => new XElement(nameof(LyricsSegment), new XAttribute(nameof(LyricsSegment.Text), title),
            new XAttribute(nameof(LyricsSegment.StartFrame), Frame(phrase.Start)), new XAttribute(nameof(LyricsSegment.EndFrame), Frame(phrase.End))))));
        for (int i = 0; i < dance.Interruptions.Length; i++) Write(dance.Interruptions[i], dance.Song.Id * 100 + i, song);
        if (dance.Film is { } wanted) WriteFilm(wanted.Name, wanted.Cue, song);
        pack.Add(LiveSongAsset.AssetDirectoryPath + dance.Song.Id, AssetType.Markup, Encoding.UTF8.GetBytes(song.ToString()));
    }

    /// <summary>Two or four bars each. Every section begins with all of them; then the camera looks for somebody.</summary>
    void Shoot(DanceFilm film, Part[][] parts)
    {
        (DanceCue Cue, int Number, double Start, double Seconds)[] shots = [.. dance.Cues.SelectMany(cue =>
        {
            int count = Math.Max(1, (int)Math.Round(cue.Seconds / ((cue.Section.IsChorus ? 8 : 16) * dance.Song.BeatSeconds)));
            return Enumerable.Range(0, count).Select(i => (cue, i, cue.Start + i * cue.Seconds / count, cue.Seconds / count));
        })];
        int last = Array.FindIndex(shots, shot => End - shot.Start <= Goodbye);
        film.Arrive(0, shots[1].Start);
        for (int i = 1; i < last; i++)
        {
            var (cue, number, start, seconds) = shots[i];
            if (number % 2 == 0) film.Gather(start, seconds, i); else film.Portray(start, seconds, FirstInSight(parts, cue, i / 2), i);
        }
        film.Leave(shots[last].Start, End - shots[last].Start);
    }

    void WriteFilm(string name, DanceCue cue, XElement song)
    {
        int id = dance.Song.Id * 100 + dance.Interruptions.Length, from = Frame(cue.Start);
        pack.Add(LiveSPPAsset.AssetDirectoryPath + id, AssetType.Markup, Encoding.UTF8.GetBytes(new XElement(nameof(LiveSPPAsset), new XAttribute("Id", id), new XAttribute("Title", name),
            new XAttribute(nameof(LiveSPPAsset.LiveSongId), dance.Song.Id), new XAttribute(nameof(LiveSPPAsset.MovieAssetCode), name)).ToString()));
        song.Add(new XAttribute(nameof(LiveSongAsset.SPPBeganAt), from),
            new XAttribute(nameof(LiveSongAsset.SPPEndedAt), from + Frame(Math.Min(cue.Seconds, (double)StageFilm.Pictures / StageFilm.Framerate))));
    }

    /// <summary>They take turns; whoever has somebody before him lets the next one have it.</summary>
    int FirstInSight(Part[][] parts, DanceCue cue, int turn)
    {
        Vector3[] places = [.. parts.Select(his => his.First(part => part.Start == cue.Start).Place)];
        return Enumerable.Range(turn, cast.Length).Select(i => i % cast.Length)
            .First(i => !places.Any(other => other.Z > places[i].Z + .3f && MathF.Abs(other.X - places[i].X) < Elbowroom));
    }

    void Write(Interruption interruption, int id, XElement song)
    {
        var (cue, who) = (interruption.Cue, interruption.Who);
        bool isSlow = interruption.IsSlow;
        string name = $"{interruption.Kind}_{id}", title = $"{interruption.Kind} {dance.Cast[who]}";
        int from = Frame(cue.Start), to = Frame(cue.End);
        // His own timeline begins with the section.
        Part[][] parts = isSlow ? [[Solo(who, interruption.Move, default)]]
            : [.. cast.Select((_, i) => new[] { i == who ? Solo(i, interruption.Move, new(0, 0, 1.1f)) : Solo(i, "clapping", Aside(i < who ? i : i - 1)) })];
        Ship($"{name}/Moves", Moves(parts, cue.Start));
        var film = new DanceFilm(parts.Length, pack, $"{folder}/{name}", (person, time, body) => FindBody(parts[person], time, body));
        int star = isSlow ? 0 : who;
        if (isSlow) film.Portray(0, cue.Seconds / 3, star, 0); else film.Descend(0, cue.Seconds / 3);
        if (isSlow) film.Portray(cue.Seconds / 3, cue.Seconds / 3, star, 2); else film.Gather(cue.Seconds / 3, cue.Seconds / 3, 2);
        film.Portray(cue.Seconds * 2 / 3, cue.Seconds / 3, star, 1);
        Ship($"{name}/Camera", film.ToMarkup(cue.Seconds, isSlow ? nameof(TimelineBranch.TypeEnum.SPP) : nameof(TimelineBranch.TypeEnum.TimelineBranch)));
        if (isSlow) Ship($"{name}/Dance", Template(title, 1));
        Ship($"{name}/Section", Section(name, isSlow, from, to));
        var record = new XElement(isSlow ? nameof(LiveSPPAsset) : nameof(TimelineBranchAsset), new XAttribute("Id", id), new XAttribute("Title", title),
            new XAttribute("LiveSongId", dance.Song.Id), new XAttribute("TemplatePath", $"{folder}/{name}/Section"));
        if (isSlow)
        {
            record.Add(new XAttribute(nameof(LiveSPPAsset.DefaultLiveSppPositions), who));
            if (interruption.Prop != 0) record.Add(new XAttribute(nameof(LiveSPPAsset.CommonTemplatePath), "Live/Sections/Slowly"), new XElement(nameof(LiveSPPAsset.MotionPropInfos),
                new XElement(nameof(LiveMotionPropInfo), new XAttribute(nameof(LiveMotionPropInfo.Id), interruption.Prop), new XAttribute(nameof(LiveMotionPropInfo.ParentBoneName), "RightHand"))));
            song.Add(new XAttribute(nameof(LiveSongAsset.SPPBeganAt), from), new XAttribute(nameof(LiveSongAsset.SPPEndedAt), to));
        }
        else record.Add(new XAttribute(nameof(TimelineBranchAsset.StartFrame), from), new XAttribute(nameof(TimelineBranchAsset.EndFrame), to));
        pack.Add((isSlow ? LiveSPPAsset.AssetDirectoryPath : TimelineBranchAsset.AssetDirectoryPath) + id, AssetType.Markup, Encoding.UTF8.GetBytes(record.ToString()));

        // The others leave the middle free.
        static Vector3 Aside(int i) => new((i % 2 == 0 ? 1 : -1) * (1.05f + i / 2 * .95f), 0, -.7f - i / 2 * .25f);

        Part Solo(int person, string move, Vector3 place) =>
            new(0, cue.Seconds, place, 0, [.. moves.Perform(move, cast[person], 0, cue.Seconds, dance.Song.BeatSeconds)]);
    }

    XElement Section(string name, bool isSlow, int from, int to)
    {
        var manager = new XElement(isSlow ? nameof(LiveSPPManager) : nameof(TimelineBranchManager), new XAttribute("_danceTemplate", isSlow ? $"{folder}/{name}/Dance" : $"{folder}/Dance"),
            XElement.Parse($"""
                <_directorSet _masterDirector="#master"><_subDirectorInfos>
                  <DirectorInfo _name="Character" _director="#moves" /> <DirectorInfo _name="Camera" _director="#camera" />
                  {(isSlow ? "" : "<DirectorInfo _name='Air' _director='#air/Drift' _bindingDatabaseEnabled='true' />")}
                </_subDirectorInfos></_directorSet>
                """));
        var things = new XElement("Object", new XAttribute("name", "Section"), manager, Director("master", null), Director("moves", "Moves"), Director("camera", "Camera"));
        if (isSlow)
        {
            // Half a second as always, then time stretches; the last second catches up.
            manager.Add(XElement.Parse($"<_timelineSpeed ResetFrame='{to - FramesPerSecond}'><SpeedChanges><SpeedChange Frame='{from + FramesPerSecond / 2}' Speed='.35' /></SpeedChanges></_timelineSpeed>"));
            return things;
        }
        manager.Add(new XAttribute("_timelineBindingDatabase", "#air"), new XAttribute("_stageOffset", "#air"));
        things.Add(new XElement("Template", new XAttribute("id", "air"), new XAttribute("name", "Air"), new XAttribute("src", "Live/Sections/Alone")));
        return things;

        XElement Director(string id, string? timeline) => new("Object", new XAttribute("id", id), new XElement(nameof(Engine.Director), new XAttribute("playsOnLoad", false),
            timeline == null ? null : new XAttribute("asset", $"{folder}/{name}/{timeline}")));
    }

    static int Frame(double seconds) => (int)Math.Round(seconds * FramesPerSecond);

    Part PartOf(DanceCue cue, int who)
    {
        var (x, z) = Formation.All[cue.Formation](who, cast.Length);
        var steps = new List<DanceMoves.Step>();
        for (int i = 0; i < cue.Moves.Length; i++)
        {
            string[] sides = cue.Moves[i].Split('/');
            string move = who == 0 ? sides[0] : sides[^1];
            bool isWave = move.EndsWith(Dance.Wave);
            steps.AddRange(moves.Perform(isWave ? move[..^1] : move, cast[who], cue.Start + i * cue.Seconds / cue.Moves.Length, cue.Seconds / cue.Moves.Length,
                dance.Song.BeatSeconds, x < 0 && Formation.Mirrored.Contains(cue.Formation), isWave ? who : 0));
        }
        return new(cue.Start, cue.Seconds, new((float)x, 0, (float)z), (float)x * -5, [.. steps]);
    }

    static Vector3 FindPlace(Part part, Vector3 body) => part.Place + Vector3.Transform(body, Turn.FromAngles(0, part.Turn, 0));

    Vector3 FindBody(Part[] parts, double time, CharacterBodyType body)
    {
        var part = parts.LastOrDefault(part => part.Start <= time + 1e-6) ?? parts[0];
        var step = part.Steps.LastOrDefault(step => step.Start <= time + 1e-6) ?? part.Steps[0];
        return FindPlace(part, moves.FindBody(step, Math.Max(time, step.Start), body));
    }

    /// <summary>A track of movements for each performer, and one for his place that lies over it.</summary>
    /// <param name="start">Seconds of the song at which they begin.</param>
    XElement Moves(Part[][] parts, double start = 0) => new(nameof(TimelineAsset), new XElement("tracks", parts.SelectMany((his, i) =>
    {
        XElement steps = new("clips"), places = new("clips");
        foreach (var part in his)
        {
            string place = PlaceClip(part);
            places.Add(ShowTrack.Clip(part.Start, part.Seconds, new(nameof(AnimationClipAsset), new XAttribute(nameof(AnimationClipAsset.Clip), place))));
            foreach (var step in part.Steps)
            {
                var clip = ShowTrack.Clip(step.Start, step.Seconds + Blend, new(nameof(AnimationClipAsset), new XAttribute(nameof(AnimationClipAsset.Clip), moves.PathOf(step.Clip))));
                clip.Add(new XAttribute("clipIn", Math.Round(step.From, 5)), new XAttribute("timeScale", Math.Round(step.Speed, 5)));
                steps.Add(clip);
            }
        }
        return new[] { Track($"P{i}", steps), Track($"P{i}:2", places), Track($"P{i}:3", Song(start, his[^1].Start + his[^1].Seconds)) };
    })));

    /// <summary>Everybody sings along.</summary>
    XElement Song(double start, double length)
    {
        var clips = new XElement("clips");
        foreach (var phrase in phrases.Where(phrase => phrase.Start >= start && phrase.End <= start + length))
        {
            var mouth = singing.Mouth(phrase);
            string name = $"{folder}/Singing/{Frame(phrase.Start)}";
            if (!pack.TryGet(name, AssetType.Clip, out _)) pack.Add(name, AssetType.Clip, mouth.ToBytes());
            clips.Add(ShowTrack.Clip(phrase.Start - start, mouth.Length, new(nameof(AnimationClipAsset), new XAttribute(nameof(AnimationClipAsset.Clip), name))));
        }
        return clips;
    }

    static XElement Track(string name, XElement clips) => new(nameof(AnimationTrack), new XAttribute("name", name), clips);

    string PlaceClip(Part part)
    {
        string name = FormattableString.Invariant($"{folder}/Places/{part.Place.X:0.00} {part.Place.Z:0.00}");
        if (!pack.TryGet(name, AssetType.Clip, out _))
            pack.Add(name, AssetType.Clip, new AnimationClip
            {
                Name = "Place", Length = 1, Poses = [new("Reference", 1) { Positions = [part.Place], Rotations = [Turn.FromAngles(0, part.Turn, 0)] }],
            }.ToBytes());
        return name;
    }

    static XElement Template(string title, int people) => new(nameof(LiveDanceTemplate), new XAttribute(nameof(LiveDanceTemplate.displayName), title),
        new XElement(nameof(LiveDanceTemplate.characterBindings), Enumerable.Range(0, people).Select(i =>
            new XElement(nameof(LiveDanceTemplate.CharacterAnimatorBinding), new XAttribute(nameof(LiveDanceTemplate.CharacterAnimatorBinding.track), $"P{i}")))));

    void Ship(string name, XElement markup) => pack.Add($"{folder}/{name}", AssetType.Markup, Encoding.UTF8.GetBytes(markup.ToString(SaveOptions.DisableFormatting)));
}
