namespace Content.Music;

/// <summary>A chord: its tones as pitch classes (root first) and the pitch class of the bass.</summary>
public sealed record Chord(string Name, int Root, int[] Tones, int Bass)
{
    static readonly Dictionary<string, int[]> Qualities = new()
    {
        [""] = [0, 4, 7], ["m"] = [0, 3, 7], ["5"] = [0, 7], ["dim"] = [0, 3, 6], ["aug"] = [0, 4, 8],
        ["7"] = [0, 4, 7, 10], ["M7"] = [0, 4, 7, 11], ["m7"] = [0, 3, 7, 10], ["m7b5"] = [0, 3, 6, 10], ["dim7"] = [0, 3, 6, 9],
        ["6"] = [0, 4, 7, 9], ["m6"] = [0, 3, 7, 9], ["sus2"] = [0, 2, 7], ["sus4"] = [0, 5, 7], ["7sus"] = [0, 5, 7, 10],
        ["add9"] = [0, 4, 7, 14], ["madd9"] = [0, 3, 7, 14],
        ["9"] = [0, 4, 7, 10, 14], ["m9"] = [0, 3, 7, 10, 14], ["M9"] = [0, 4, 7, 11, 14],
    };

    /// <summary>Reads "F#m7" or "F/A".</summary>
    /// <exception cref="FormatException">There is no such chord.</exception>
    public static Chord Parse(string text)
    {
        string[] halves = text.Split('/');
        int root = Key.PitchClass(halves[0], out int used);
        if (!Qualities.TryGetValue(halves[0][used..], out int[]? intervals)) throw new FormatException($"there is no chord \"{text}\"");
        int bass = halves.Length > 1 ? Key.PitchClass(halves[1], out _) : root;
        return new(text, root, [.. intervals.Select(t => (root + t) % 12)], bass);
    }

    public bool Has(int pitch) => Tones.Contains((pitch % 12 + 12) % 12);

    public bool IsMinor => Tones.Length > 1 && (Tones[1] - Root + 12) % 12 == 3;
}
