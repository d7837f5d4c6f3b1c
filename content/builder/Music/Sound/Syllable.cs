namespace Content.Music;

/// <summary>A sung syllable: the shapes that a mouth goes through, a hundred a second.</summary>
/// <param name="Shapes">Each is a cepstrum and, last, whether the throat sounds.</param>
/// <param name="Consonant">How many of them come before the vowel.</param>
public sealed record Syllable(float[][] Shapes, int Consonant)
{
    public const int Coefficients = 24;

    const float LoudnessSteps = 12, ShapeSteps = 64;

    /// <summary>One byte per number is enough.</summary>
    public static void Write(string path, IReadOnlyList<Syllable> syllables)
    {
        using var file = new BinaryWriter(File.Create(path));
        file.Write((byte)syllables.Count);
        foreach (var syllable in syllables)
        {
            file.Write((byte)syllable.Shapes.Length);
            file.Write((byte)syllable.Consonant);
            foreach (float[] shape in syllable.Shapes)
                for (int i = 0; i < shape.Length; i++) file.Write((sbyte)Math.Clamp(MathF.Round(shape[i] * Steps(i)), -127, 127));
        }
    }

    public static Syllable[] Read(string path)
    {
        using var file = new BinaryReader(File.OpenRead(path));
        var syllables = new Syllable[file.ReadByte()];
        for (int s = 0; s < syllables.Length; s++)
        {
            var shapes = new float[file.ReadByte()][];
            int consonant = file.ReadByte();
            for (int i = 0; i < shapes.Length; i++)
            {
                shapes[i] = new float[Coefficients + 1];
                for (int c = 0; c < shapes[i].Length; c++) shapes[i][c] = file.ReadSByte() / Steps(c);
            }
            syllables[s] = new(shapes, consonant);
        }
        return syllables;
    }

    static float Steps(int number) => number == 0 ? LoudnessSteps : number < Coefficients ? ShapeSteps : 1;

    /// <summary>How far a mouth of this shape lets a frequency through.</summary>
    public static float LetsThrough(float[] shape, float hertz)
    {
        // The scale of the ear, as the shapes were measured on it.
        const float warp = .55f, rate = 48000;
        float angle = 2 * MathF.PI * hertz / rate;
        angle += 2 * MathF.Atan(warp * MathF.Sin(angle) / (1 - warp * MathF.Cos(angle)));
        // cos(n·x) from the two before it
        float twice = 2 * MathF.Cos(angle), before = 1, now = twice / 2, sum = shape[0];
        for (int i = 1; i < Coefficients; i++)
        {
            sum += shape[i] * now;
            (before, now) = (now, twice * now - before);
        }
        return MathF.Exp(sum);
    }

    /// <summary>The shape at a moment, and how far the throat sounds.</summary>
    /// <param name="after">Hundredths of a second after the vowel began.</param>
    /// <param name="held">How long the vowel lasts.</param>
    /// <returns>No shape before the consonant.</returns>
    public (float[]? Shape, float Voiced) At(float after, float held)
    {
        // A consonant keeps its own pace and so does the beginning of the vowel; the rest of it is stretched over the note.
        const int attack = 3;
        float last = Shapes.Length - 1, stretched = Math.Clamp((after - attack) / Math.Max(.5f, held - attack), 0, 1);
        float at = Math.Min(last, Consonant + Math.Min(after, attack) + stretched * Math.Max(0, last - Consonant - attack));
        if (at < 0) return (null, 0);
        float[] from = Shapes[(int)at], to = Shapes[(int)Math.Min(at + 1, last)], shape = new float[Coefficients + 1];
        for (int i = 0; i < shape.Length; i++) shape[i] = float.Lerp(from[i], to[i], at - (int)at);
        return (shape, after >= 1 ? 1 : shape[^1]);
    }
}
