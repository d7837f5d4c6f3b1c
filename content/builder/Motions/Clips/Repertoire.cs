namespace Content.Motions;

enum PartKind { Whole, Start, Loop, End }

/// <summary>A clip that is going to be made.</summary>
/// <param name="Name">As the game asks for it: "squat_2", "lunge_l_1".</param>
/// <param name="Kind">Which part of its motion.</param>
/// <param name="Performance">Solved when it is asked for: the rest is known from the text alone.</param>
sealed record Part(string Name, PartKind Kind, Motion Motion, Lazy<Performance> Performance)
{
    /// <summary>What may be played before it, without a fade.</summary>
    public Part[] Follows { get; init; } = [];
    /// <summary>The number of the instructor whose gesture it is, 0 for a gesture of all.</summary>
    public int Instructor { get; init; }
    /// <summary>Expressions that were performed for it, in place of those in its text.</summary>
    public Dictionary<string, Curve>? Face { get; init; }
}

/// <summary>The authored motions of each file and the clips that follow from them.</summary>
static class Repertoire
{
    public const string Folder = "content/motions", RoutesFile = $"{Folder}/routes.txt", GesturesFile = $"{Folder}/gestures.txt";
    public const string MirroredStep = "_mirrored";
    /// <summary>Ends the name of an exercise that is done for both sides.</summary>
    public const string Left = "_left";

    static readonly Motion Exercise = new("");

    static string[] Lines(string file) => File.ReadAllLines(Repository.PathOf(file));

    static List<Motion> Read(string file, Motion usual) => MotionReader.Read(file, Lines(file), usual);

    public static IEnumerable<string> Files(string folder) => Directory.EnumerateFiles(Repository.PathOf($"{Folder}/{folder}"), "*.txt")
        .Select(path => $"{Folder}/{folder}/{Path.GetFileName(path)}").Order(StringComparer.Ordinal);

    /// <summary>Start, loop and end of each exercise in a file, and the other side of two-sided ones.</summary>
    public static IEnumerable<Part> Exercises(string file)
    {
        var routes = new Routes(Read(RoutesFile, Exercise));
        return Read(file, Exercise).SelectMany(motion =>
        {
            if (!motion.Name.EndsWith(Left)) return Parts(motion, motion.Name);
            string name = motion.Name[..^Left.Length];
            Part[] left = Parts(motion, name + "_l");
            // The side changes from one loop to the next.
            return [.. left, .. Parts(motion.Mirrored(name), name + "_r", left[1])];
        });

        Part[] Parts(Motion motion, string name, params Part[] before)
        {
            var loop = new Lazy<Performance>(() => new(motion));
            Motion there = routes.Start(motion), back = routes.End(motion);
            var start = new Part(name + "_1", PartKind.Start, there, new(() => new(there, after: loop.Value)));
            var middle = new Part(name + "_2", PartKind.Loop, motion, loop) { Follows = [start, .. before] };
            return [start, middle, new(name + "_3", PartKind.End, back, new(() => new(back, before: loop.Value))) { Follows = [middle] }];
        }
    }

    /// <summary>
    /// Everything that one instructor does while he talks. Shared gestures carry his number ("wave_15"); the first clip plays once, the second
    /// one goes on for as long as he speaks.
    /// </summary>
    public static IEnumerable<Part> Gestures(string file)
    {
        var man = Instructor.Read(file, Lines(file));
        var idle = Loop($"{Instructor.Idle}_{man.Id}_1", man.Own.First(m => m.Name == Instructor.Idle));
        return
        [
            idle, .. man.Own.Where(m => m.Name != Instructor.Idle).SelectMany(m => Parts(m, m.Name)),
            .. man.ReadShared(GesturesFile, Lines(GesturesFile)).SelectMany(m => Parts(m, $"{m.Name}_{man.Id}")),
        ];

        Part Loop(string name, Motion motion) => new(name, PartKind.Loop, motion, new(() => new(motion))) { Instructor = man.Id };

        Part[] Parts(Motion motion, string name)
        {
            if (motion.Loops) return [Loop(name + "_1", motion)];
            var before = motion.Keys[0].IsStance ? idle : null;
            var then = motion.Then is { } loop ? Loop(name + "_2", loop) : motion.Keys[^1].IsStance ? idle with { Name = name + "_2" } : null;
            var first = new Part(name + "_1", PartKind.Start, motion,
                new(() => new(motion, before?.Performance.Value, then?.Performance.Value)))
            {
                Instructor = man.Id, Follows = before == null ? [] : [before], Face = RecordedFace.Find(Path.GetFileNameWithoutExtension(file), name + "_1"),
            };
            return then == null ? [first] : [first, then with { Follows = [first] }];
        }
    }

    /// <summary>The long stretches, each one clip.</summary>
    public static IEnumerable<Part> Stretches(string file) => Read(file, Exercise)
        .Select(m => new Part(m.Name, PartKind.Whole, m, new(() => new(m))));

    /// <summary>Loops of dances, each also for the other side of the stage.</summary>
    public static IEnumerable<Part> Steps(string file) => Read(file, Instructor.Usual)
        .SelectMany(step => (Motion[])[step, step.Mirrored(step.Name + MirroredStep)])
        .Select(step => new Part(step.Name, PartKind.Loop, step, new(() => new(step))));
}
