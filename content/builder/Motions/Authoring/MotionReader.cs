using static Content.Motions.Words;

namespace Content.Motions;

/// <summary>
/// Reads a file of motions. "= name" begins one: with a number of beats it is a loop, else it is played once. Every other line is a
/// key: "time clause; clause; ...", which changes the key before. "loop 8" begins the loop in which a gesture goes on.
/// </summary>
sealed class MotionReader
{
    readonly string file;
    readonly Temperament temperament;
    readonly Clauses clauses;
    readonly List<Motion> motions = [];
    int line;
    /// <summary>The seconds of a unit of time in the text.</summary>
    float unit = 1;

    MotionReader(string file, Temperament temperament, Key? stance)
    {
        (this.file, this.temperament) = (file, temperament);
        clauses = new(temperament, () => stance ?? motions.Find(m => m.Name == Instructor.Idle)?.Keys[0]);
    }

    /// <param name="file">For messages.</param>
    /// <param name="usual">Tempo and liveliness of all motions in the text.</param>
    /// <param name="stance">The word "stance"; without it the first pose of the text's own idle motion.</param>
    /// <exception cref="FormatException">Something is not understood; the message names file and line.</exception>
    public static List<Motion> Read(string file, IEnumerable<string> lines, Motion usual, Temperament? temperament = null, Key? stance = null)
    {
        var reader = new MotionReader(file, temperament ?? new(), stance);
        foreach (string raw in lines)
        {
            reader.line++;
            string text = raw.Split('#')[0].Trim();
            if (text == "") continue;
            try
            {
                reader.ReadLine(text, usual);
            }
            catch (FormatException e)
            {
                throw new FormatException($"{file}:{reader.line}: {e.Message}.", e);
            }
        }
        return [.. reader.motions.Select(Finish)];
    }

    void ReadLine(string text, Motion usual)
    {
        if (text.StartsWith('=')) motions.Add(ReadTitle(text[1..], usual));
        else if (motions.Count == 0) throw new FormatException("a key before the first motion");
        else if (text.StartsWith("loop ")) BeginLoop(Number(text[5..]));
        else ReadKey(motions[^1].Then ?? motions[^1], text);
    }

    Motion ReadTitle(string text, Motion usual)
    {
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var motion = usual with { Name = words[0], Keys = [] };
        unit = usual.Beat / temperament.Tempo;
        foreach (string word in words[1..])
            if (char.IsDigit(word[0])) motion = motion with { Loops = true, Period = Number(word) * unit };
            else if (word == "seconds") unit = 1;
            else if (word == "wide") motion = motion with { Wide = true };
            else if (Props.Names.Contains(word)) motion = motion with { Prop = word };
            else throw new FormatException($"\"{word}\" is no prop");
        // A thing has one movement for both sides: his hands would leave it in the air.
        if (motion.Name.EndsWith(Repertoire.Left) && Props.Of(motion).Any(thing => thing.Holder != Holder.None))
            throw new FormatException($"\"{motion.Prop}\" can't change sides with him");
        return motion;
    }

    void BeginLoop(float beats)
    {
        var motion = motions[^1];
        if (motion.Loops || motion.Then != null) throw new FormatException("this motion loops already");
        var first = motion.Keys[^1].At(0);
        first.Source = $"{file}:{line}";
        motions[^1] = motion with { Then = motion with { Loops = true, Period = beats * unit, Keys = [first] } };
    }

    void ReadKey(Motion motion, string text)
    {
        int space = (text + " ").IndexOf(' ');
        float time = Number(text[..space]) * unit;
        string[] parts = text[space..].Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        if (motion.Keys.Count > 0 && time < motion.Keys[^1].Time) throw new FormatException("the key comes before the one above");
        if (parts is [var again] && again.StartsWith("again ") && again.Split(' ') is [_, var from, var to])
        {
            Repeat(motion, Number(from) * unit, Number(to) * unit, time);
            return;
        }
        Key key;
        if (parts.Length > 0 && parts[0].StartsWith('@'))
        {
            float source = Number(parts[0][1..]) * unit;
            key = (motion.Keys.Find(k => MathF.Abs(k.Time - source) < .001f) ?? throw new FormatException($"no key at {parts[0][1..]}"))
                .At(time);
            parts = parts[1..];
        }
        else key = motion.Keys.Count > 0 ? motion.Keys[^1].At(time) : Postures.Make("stand").At(time);
        (key.Source, key.Hold, key.Hop, key.ArmPasses, key.IsStance) = ($"{file}:{line}", 0, 0, [false, false], false);
        foreach (string clause in parts) clauses.Apply(key, clause);
        // A loop says its first pose once more when it begins at 0.
        if (motion.Keys.Count > 0 && motion.Keys[^1].Time == time) motion.Keys.RemoveAt(motion.Keys.Count - 1);
        motion.Keys.Add(key);
        if (key.Hold <= 0) return;
        var held = key.At(time + key.Hold * unit);
        held.Hop = 0;
        motion.Keys.Add(held);
    }

    /// <summary>"again 51 55" plays all keys from 51 up to 55 once more.</summary>
    static void Repeat(Motion motion, float from, float to, float time) => motion.Keys.AddRange(motion.Keys
        .Where(k => k.Time >= from - .001f && k.Time < to - .001f).Select(k => k.At(k.Time - from + time)).ToArray());

    static Motion Finish(Motion motion)
    {
        foreach (var key in motion.Keys) key.MeasureGait();
        if (motion.Loops && motion.Keys[^1].Time > motion.Period - .001f)
        {
            // A closing key exists only to say how the loop returns.
            motion.Keys[0].Hop = motion.Keys[^1].Hop;
            motion.Keys.RemoveAt(motion.Keys.Count - 1);
        }
        return motion.Then == null ? motion : motion with { Then = Finish(motion.Then) };
    }
}
