using System.Globalization;

namespace Content.Motions;

/// <summary>One instructor's own file: his temperament, how he stands, and the gestures that only he has.</summary>
/// <param name="Idle">What he does when he does nothing. Its first pose is his stance.</param>
sealed record Instructor(int Id, Temperament Temperament, List<Motion> Own)
{
    public const string Idle = "idle";
    const float Liveliness = .35f;

    public static readonly Motion Usual = new("") { Beat = Motion.GestureBeat, Liveliness = Liveliness };

    public Key Stance => Own.First(m => m.Name == Idle).Keys[0];

    /// <summary>The first line is "instructor 15 energy 1.25 width 1.1 tempo 1.12 weight -.25"; in a thick jacket also "sleeves .08".</summary>
    public static Instructor Read(string file, string[] lines)
    {
        int title = Array.FindIndex(lines, l => l.StartsWith("instructor "));
        if (title < 0) throw new FormatException($"{file}:1: no line \"instructor\" with his number.");
        string[] words = lines[title].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var temperament = new Temperament(Value("energy"), Value("width"), Value("tempo"), Value("weight"), Value("sleeves", 0));
        var own = MotionReader.Read(file, lines.Select((line, i) => i == title ? "" : line), Usual);
        if (own.All(m => m.Name != Idle)) throw new FormatException($"{file}:1: no motion \"{Idle}\".");
        return new(int.Parse(words[1], CultureInfo.InvariantCulture), temperament, own);

        float Value(string name, float? usual = null) => Array.IndexOf(words, name) is > 0 and var i && i + 1 < words.Length ? Words.Number(words[i + 1])
            : usual ?? throw new FormatException($"{file}:{title + 1}: no {name}.");
    }

    /// <summary>A gesture that all share, the way he does it.</summary>
    public List<Motion> ReadShared(string file, string[] lines) =>
        MotionReader.Read(file, lines, Usual with { Liveliness = Liveliness * Temperament.Energy }, Temperament, Stance);
}
