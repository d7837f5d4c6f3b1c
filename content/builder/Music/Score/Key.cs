namespace Content.Music;

/// <summary>The key of a song: its tonic as pitch class and the seven scale steps in semitones.</summary>
public sealed record Key(string Name, int Tonic, int[] Steps)
{
    static readonly Dictionary<string, int[]> Modes = new()
    {
        ["major"] = [0, 2, 4, 5, 7, 9, 11], ["minor"] = [0, 2, 3, 5, 7, 8, 10], ["dorian"] = [0, 2, 3, 5, 7, 9, 10],
        ["mixolydian"] = [0, 2, 4, 5, 7, 9, 10], ["lydian"] = [0, 2, 4, 6, 7, 9, 11],
    };

    /// <exception cref="FormatException">There is no such note or scale.</exception>
    public static Key Parse(string tonic, string mode)
    {
        if (!Modes.TryGetValue(mode, out int[]? steps)) throw new FormatException($"there is no scale \"{mode}\"");
        return new($"{tonic} {mode}", PitchClass(tonic, out _), steps);
    }

    /// <param name="used">Characters that name the note: "F#m" has 2.</param>
    public static int PitchClass(string text, out int used)
    {
        int pitch = text.Length == 0 || text[0] == ' ' ? -1 : "C D EF G A B".IndexOf(text[0]);
        if (pitch < 0) throw new FormatException($"\"{text}\" begins with no note");
        used = text.Length > 1 && text[1] is '#' or 'b' ? 2 : 1;
        if (used == 2) pitch += text[1] == '#' ? 1 : 11;
        return pitch % 12;
    }

    public bool Has(int pitch) => Steps.Contains(((pitch - Tonic) % 12 + 12) % 12);

    public Chord TonicChord => Chord.Parse(Name.Split(' ')[0] + (Steps[2] == 3 ? "m" : ""));

    /// <summary>Scale step to pitch; step 1 is the tonic between G3 and F#4.</summary>
    /// <remarks>A step bends to the chord's altered tone (G becomes G# over E), so that a tune never fights a borrowed chord.</remarks>
    public int Pitch(int step, Chord over)
    {
        int octave = (int)Math.Floor((step - 1) / 7.0);
        int pitch = Tonic + Steps[step - 1 - octave * 7];
        if (!over.Has(pitch))
            foreach (int shift in (int[])[1, -1])
                if (over.Has(pitch + shift) && !Has(pitch + shift)) { pitch += shift; break; }
        return pitch + 12 * octave + (Tonic > 6 ? 48 : 60);
    }
}
