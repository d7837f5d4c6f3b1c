namespace Content.Music;

/// <summary>
/// A melody in text: one character per equal part of a bar. Digits are scale steps (8 the octave, a = 10, b = 11 …; z, y, x, w lie
/// below the tonic), "-" holds, "." rests. A bar may offer another ending for every second pass.
/// </summary>
/// <param name="Bars">Per bar its endings.</param>
public sealed record Tune(TextLine Line, string[][] Bars)
{
    public static Tune Read(TextLine line) =>
        new(line, [.. string.Concat(line.Words[2..]).Split('|').Select(bar => bar.Split('/'))]);

    /// <summary>The characters of a bar, counted from the start of the section that plays the tune.</summary>
    /// <param name="passes">How often the tune counts as played before.</param>
    public string Bar(int bar, int passes)
    {
        string[] endings = Bars[bar % Bars.Length];
        return endings[(passes + bar / Bars.Length) % endings.Length];
    }

    public IEnumerable<string> FirstPass => Bars.Select(endings => endings[0]);

    /// <summary>The scale step of a character; none for rests and holds.</summary>
    public static int? Step(char c) => c switch
    {
        >= '0' and <= '9' => c - '0',
        >= 'a' and <= 'h' => c - 'a' + 10,
        >= 'w' and <= 'z' => c - 'z',
        _ => null,
    };
}
