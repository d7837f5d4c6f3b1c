using System.Globalization;
using System.Text;

namespace Content.Motions;

/// <summary>What the rest of the game has to know about a motion.</summary>
/// <param name="Name">The beginning of its clips' names. An exercise "squat" has squat_1, squat_2 and squat_3 for start, loop and end, a two-sided
/// one lunge_l_1 to lunge_r_3. A gesture has wave_15_1 and, when it goes on, wave_15_2. A stretch is one clip of just this name.</param>
/// <param name="Seconds">The length of the loop, of a gesture's first clip, of the whole stretch.</param>
/// <param name="Beats">Beat keys of the song that one repetition takes; 0 for what follows no beat.</param>
/// <param name="StartSeconds">From standing to the first repetition.</param>
/// <param name="Wide">Needs more than a small room.</param>
/// <param name="Posture">"stand", or how the exercise begins on the floor ("plank", "supine"): that is seen best from the side.</param>
public sealed record MotionRow(string Name, MotionUse Use, float Seconds)
{
    public int Beats { get; init; }
    public float StartSeconds { get; init; }
    public float EndSeconds { get; init; }
    public bool TwoSided { get; init; }
    /// <summary>A gesture has a second clip, which goes on for as long as he speaks.</summary>
    public bool GoesOn { get; init; }
    public bool Wide { get; init; }
    public string Posture { get; init; } = "stand";
    /// <summary>Names of the things that have clips of their own: "props/mat/pushup_1".</summary>
    public IReadOnlyList<string> Things { get; init; } = [];
}

public enum MotionUse { Exercise, Gesture, Stretch }

/// <summary>All motions with their lengths, known from the texts alone: no clip has to be made for it.</summary>
public static class MotionTable
{
    public static List<MotionRow> Read() =>
    [
        .. Repertoire.Files("exercises").SelectMany(file => Exercises([.. Repertoire.Exercises(file)])),
        .. Repertoire.Files("instructors").SelectMany(file => Gestures([.. Repertoire.Gestures(file)])),
        .. Repertoire.Files("stretches").SelectMany(Repertoire.Stretches).Select(p => new MotionRow(p.Name, MotionUse.Stretch, p.Motion.Length)),
    ];

    static IEnumerable<MotionRow> Exercises(Part[] parts)
    {
        for (int i = 0; i < parts.Length; i += 3)
        {
            Part start = parts[i], loop = parts[i + 1], end = parts[i + 2];
            string name = loop.Name[..^2];
            if (name.EndsWith("_r")) continue;
            bool twoSided = name.EndsWith("_l");
            yield return new(twoSided ? name[..^2] : name, MotionUse.Exercise, loop.Motion.Length)
            {
                Beats = (int)(loop.Motion.Period / Motion.ExerciseBeat),
                StartSeconds = start.Motion.Length, EndSeconds = end.Motion.Length - end.Motion.Rest, TwoSided = twoSided,
                Wide = loop.Motion.Wide, Posture = loop.Motion.Keys[0].Posture, Things = [.. Props.Of(loop.Motion).Select(t => t.Name)],
            };
        }
    }

    static IEnumerable<MotionRow> Gestures(Part[] parts) => parts.Where(p => p.Name.EndsWith("_1"))
        .Select(p => new MotionRow(p.Name[..^2], MotionUse.Gesture, p.Motion.Length)
        {
            GoesOn = parts.Any(other => other.Name == p.Name[..^1] + "2"), Things = [.. Props.Of(p.Motion).Select(t => t.Name)],
        });

    /// <summary>As comma-separated values with a title line.</summary>
    public static string ToText()
    {
        var text = new StringBuilder("name,use,seconds,beats,start_seconds,end_seconds,two_sided,goes_on,wide,posture,things\n");
        foreach (var row in Read())
            text.Append(CultureInfo.InvariantCulture, $"{row.Name},{row.Use},{row.Seconds:0.###},{row.Beats},{row.StartSeconds:0.##},{row.EndSeconds:0.##},")
                .Append(CultureInfo.InvariantCulture,
                    $"{YesNo(row.TwoSided)},{YesNo(row.GoesOn)},{YesNo(row.Wide)},{row.Posture},{string.Join(' ', row.Things)}\n");
        return text.ToString();

        static string YesNo(bool value) => value ? "yes" : "no";
    }
}
