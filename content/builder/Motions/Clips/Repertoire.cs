namespace Content.Motions;

/// <summary>A clip that is going to be made.</summary>
/// <param name="Name">As the game asks for it: "squat_2", "lunge_l_1".</param>
/// <param name="Kind">Which part of its motion.</param>
sealed record Part(string Name, PartKind Kind, Lazy<Performance> Performance)
{
    public Part(string name, PartKind kind, Func<Performance> make) : this(name, kind, new Lazy<Performance>(make)) { }
}

enum PartKind { Whole, Start, Loop, End }

/// <summary>The authored motions of each file and the clips that follow from them.</summary>
static class Repertoire
{
    public const string Folder = "content/motions", RoutesFile = $"{Folder}/routes.txt", GesturesFile = $"{Folder}/gestures.txt";
    const string Left = "_left";

    static readonly Motion Exercise = new("") { File = "" };

    static string[] Lines(string file) => File.ReadAllLines(Repository.PathOf(file));

    static List<Motion> Read(string file, Motion usual) => MotionReader.Read(file, Lines(file), usual);

    public static IEnumerable<string> Files(string folder) => Directory.EnumerateFiles(Repository.PathOf($"{Folder}/{folder}"), "*.txt")
        .Select(path => $"{Folder}/{folder}/{Path.GetFileName(path)}").Order(StringComparer.Ordinal);

    /// <summary>Start, loop and end of each exercise in a file, and the other side of two-sided ones.</summary>
    public static IEnumerable<Part> Exercises(string file)
    {
        var routes = new Routes(Read(RoutesFile, Exercise));
        foreach (var loop in Read(file, Exercise))
        {
            if (!loop.Name.EndsWith(Left))
            {
                foreach (var part in Parts(loop, loop.Name)) yield return part;
                continue;
            }
            string name = loop.Name[..^Left.Length];
            foreach (var part in Parts(loop, name + "_l")) yield return part;
            foreach (var part in Parts(loop.Mirrored(name), name + "_r")) yield return part;
        }

        IEnumerable<Part> Parts(Motion motion, string name)
        {
            var loop = new Part(name + "_2", PartKind.Loop, () => new(motion));
            return
            [
                new(name + "_1", PartKind.Start, () => new(routes.Start(motion), after: loop.Performance.Value)), loop,
                new(name + "_3", PartKind.End, () => new(routes.End(motion), before: loop.Performance.Value)),
            ];
        }
    }

    /// <summary>
    /// Everything that one instructor does while he talks. Shared gestures carry his number ("wave_15"); the first clip plays once, the second
    /// one goes on for as long as he speaks.
    /// </summary>
    public static IEnumerable<Part> Gestures(string file)
    {
        var man = Instructor.Read(file, Lines(file));
        Part? idle = null;
        foreach (var motion in man.Own.OrderBy(m => m.Name != Instructor.Idle))
            if (motion.Loops)
            {
                string name = motion.Name == Instructor.Idle ? $"{motion.Name}_{man.Id}_1" : motion.Name + "_1";
                var loop = new Part(name, PartKind.Loop, () => new(motion));
                idle ??= loop;
                yield return loop;
            }
            else foreach (var part in Parts(motion, motion.Name)) yield return part;
        foreach (var motion in man.ReadShared(GesturesFile, Lines(GesturesFile)))
            foreach (var part in Parts(motion, $"{motion.Name}_{man.Id}")) yield return part;

        IEnumerable<Part> Parts(Motion motion, string name)
        {
            var stance = idle!.Performance;
            var then = motion.Then is { } loop ? new(() => new(loop)) : motion.Keys[^1].IsStance ? stance : null;
            yield return new(name + "_1", PartKind.Start, () =>
                new(motion, motion.Keys[0].IsStance ? stance.Value : null, then?.Value));
            if (then != null) yield return new(name + "_2", PartKind.Loop, then);
        }
    }

    /// <summary>The long stretches, each one clip.</summary>
    public static IEnumerable<Part> Stretches(string file) =>
        Read(file, Exercise with { BeatsPerSecond = Motion.GestureTempo }).Select(m => new Part(m.Name, PartKind.Whole, () => new(m)));
}
