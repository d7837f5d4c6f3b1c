using SkiaSharp;

namespace Content.Motions;

/// <summary>
/// Makes the clips of all exercises and gestures from texts about bends and contacts: a bundle for each file, in which a clip's name is
/// its address.
/// </summary>
public static class MotionRoom
{
    static readonly string[] Code = ["content/builder/Motions", "content/builder/Skeleton.cs", "engine/Assets/AnimationClip.cs"];

    public static IEnumerable<Job> Jobs()
    {
        foreach (string file in Repertoire.Files("exercises")) yield return Make(file, Repertoire.Exercises, Repertoire.RoutesFile) with { Weight = 3 };
        foreach (string file in Repertoire.Files("instructors"))
            yield return Make(file, Repertoire.Gestures, [Repertoire.GesturesFile, .. RecordedFace.Sources(Path.GetFileNameWithoutExtension(file))]);
        foreach (string file in Repertoire.Files("stretches")) yield return Make(file, Repertoire.Stretches);
        foreach (var job in SetRoom.Jobs()) yield return job;
        foreach (string file in Repertoire.Files("dances")) yield return Make(file, Repertoire.Steps) with { Destination = Destination.Workshop };
        yield return new("motions/table", [Repertoire.Folder, .. Code], pack =>
        {
            pack.AddText("motions/table", MotionTable.ToText());
            pack.Add("props/hidden", AssetType.Clip, Props.Hidden.ToBytes());
        });
    }

    static Job Make(string file, Func<string, IEnumerable<Part>> read, params string[] others) =>
        new($"motions/{Path.GetFileNameWithoutExtension(file)}", [file, .. others, .. Code], pack => Fill(pack, read(file)))
        {
            Destination = Destination.Bundle, Path = $"3dlive/vemlomotions/{Path.GetFileNameWithoutExtension(file)}",
        };

    static void Fill(AssetPack pack, IEnumerable<Part> parts)
    {
        var faults = new List<string>();
        // Many gestures lead back to the same stance: that clip is made once and stands in the pack under all their names.
        var made = new Dictionary<Performance, (SkeletonPose[] Poses, byte[] Clip)>();
        foreach (var part in parts)
        {
            var performance = part.Performance.Value;
            if (!made.TryGetValue(performance, out var known))
            {
                var fresh = ClipMaker.Sample(performance);
                made[performance] = known = (fresh, ClipMaker.Make(part, fresh).ToBytes());
            }
            var (poses, clip) = known;
            faults.AddRange(ClipCheck.Find(part, poses));
            pack.Add($"motions/{part.Name}", AssetType.Clip, clip);
            // A thing lies there for both sides.
            if (part.Name.Contains("_r_")) continue;
            foreach (var thing in Props.Of(part.Motion))
                pack.Add($"props/{thing.Name}/{part.Name.Replace("_l_", "_")}", AssetType.Clip, Props.Make(thing, part, poses).ToBytes());
        }
        if (faults.Count > 0) throw new InvalidDataException(string.Join('\n', faults));
    }

    static IEnumerable<Part> Everything() =>
    [
        .. Repertoire.Files("exercises").SelectMany(Repertoire.Exercises), .. Repertoire.Files("instructors").SelectMany(Repertoire.Gestures),
        .. Repertoire.Files("stretches").SelectMany(Repertoire.Stretches), .. Repertoire.Files("dances").SelectMany(Repertoire.Steps),
    ];

    /// <summary>"check motions squat" tells what is wrong with some motions, or with all, without making the content.</summary>
    public static void Check(string[] names)
    {
        int count = 0;
        foreach (var part in Choose(names))
        {
            count++;
            foreach (string fault in ClipCheck.Find(part, ClipMaker.Sample(part.Performance.Value))) Console.WriteLine(fault);
        }
        Console.WriteLine($"{count} clips checked.");
    }

    /// <summary>By the name of a clip or the beginning of several.</summary>
    static IEnumerable<Part> Choose(string[] names) => Everything()
        .Where(part => names.Length == 0 || names.Any(name => part.Name == name || part.Name.StartsWith(name + "_")));

    /// <summary>
    /// Film strips for the people who write motions: "sheet motions" shows every exercise, "sheet motions squat" all of one motion from two
    /// sides, "sheet motions squat 400" the same with 400 pixels for a metre.
    /// </summary>
    public static void DrawSheets(string[] names)
    {
        string folder = Repository.PathOf("build/sheets");
        if (names.Length == 0)
        {
            var loops = Repertoire.Files("exercises").SelectMany(Repertoire.Exercises).Where(p => p.Kind == PartKind.Loop && !p.Name.Contains("_r_"));
            FilmStrip.Save(Strips(loops, part => [new(8, part.Motion.Keys[0].Posture == "stand" ? 30 : 65, 90)]), 2400, $"{folder}/motions.png");
            return;
        }
        int scale = names.Select(name => int.TryParse(name, out int number) ? number : 130).Max();
        foreach (string name in names.Where(name => !int.TryParse(name, out _)))
            FilmStrip.Save(Strips(Choose([name]), part => [new(Phases(part), 15, scale), new(Phases(part), 90, scale)]),
                2600, $"{folder}/motion-{name}.png");
    }

    static int Phases(Part part) => Math.Clamp((int)(part.Motion.Length / 3), 10, 28);

    static IEnumerable<SKBitmap> Strips(IEnumerable<Part> parts, Func<Part, Framing[]> framings) =>
        [.. parts.AsParallel().AsOrdered().WithDegreeOfParallelism(4).SelectMany(part =>
        {
            var clip = ClipMaker.Make(part, ClipMaker.Sample(part.Performance.Value));
            var actor = Actor.Get(part.Instructor);
            return framings(part).Select(framing => new FilmStrip(clip, framing).Draw(actor));
        })];
}
