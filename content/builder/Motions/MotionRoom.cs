using Engine;

namespace Content.Motions;

/// <summary>Makes the clips of all exercises and gestures from texts about bends and contacts.</summary>
public static class MotionRoom
{
    static readonly string[] Code = ["content/builder/Motions", "content/builder/Skeleton.cs", "engine/Assets/AnimationClip.cs"];

    public static IEnumerable<Job> Jobs()
    {
        foreach (string file in Repertoire.Files("exercises")) yield return Make(file, Repertoire.Exercises, Repertoire.RoutesFile);
        foreach (string file in Repertoire.Files("instructors")) yield return Make(file, Repertoire.Gestures, Repertoire.GesturesFile);
        foreach (string file in Repertoire.Files("stretches")) yield return Make(file, Repertoire.Stretches);
    }

    static Job Make(string file, Func<string, IEnumerable<Part>> read, params string[] others) =>
        new($"motions/{Path.GetFileNameWithoutExtension(file)}", [file, .. others, .. Code], pack =>
        {
            foreach (var part in read(file))
                pack.Add($"motions/{part.Name}", AssetType.Clip, ClipMaker.Make(part.Name, part.Performance.Value).ToBytes());
        }, 4);

    static IEnumerable<Part> Everything() =>
    [
        .. Repertoire.Files("exercises").SelectMany(Repertoire.Exercises), .. Repertoire.Files("instructors").SelectMany(Repertoire.Gestures),
        .. Repertoire.Files("stretches").SelectMany(Repertoire.Stretches),
    ];

    /// <summary>
    /// Film strips for the people who write motions: "sheet motions" shows every loop, "sheet motions squat" all of one motion from three
    /// sides.
    /// </summary>
    public static void DrawSheets(string[] names)
    {
        var parts = Everything().ToArray();
        string folder = Repository.PathOf("build/sheets");
        if (names.Length == 0)
        {
            var loops = parts.Where(p => p.Kind is PartKind.Loop or PartKind.Whole && !p.Name.Contains("_r_"));
            FilmStrip.Save(Strips(loops, 8, [35], 90), 2400, $"{folder}/motions.png");
        }
        foreach (string name in names)
            FilmStrip.Save(Strips(parts.Where(p => p.Name == name || p.Name.StartsWith(name + "_")), 12, [0, 40, 90], 130), 1,
                $"{folder}/motion-{name}.png");
    }

    static IEnumerable<FilmStrip> Strips(IEnumerable<Part> parts, int phases, float[] yaws, float scale) =>
        [.. parts.AsParallel().AsOrdered().SelectMany(part =>
        {
            var clip = ClipMaker.Make(part.Name, part.Performance.Value);
            return yaws.Select(yaw => new FilmStrip(clip, phases, yaw, scale));
        })];
}
