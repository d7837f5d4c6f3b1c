using System.Globalization;

namespace Content.Music;

/// <summary>A line of authored text that is neither empty nor a comment ("//"), cut into words. It knows where it stands.</summary>
public sealed record TextLine(string File, int Number, string[] Words)
{
    public string Keyword => Words[0];

    public static List<TextLine> Read(string path) => Parse(System.IO.File.ReadAllText(Repository.PathOf(path)), path);

    public static List<TextLine> Parse(string text, string file)
    {
        var lines = new List<TextLine>();
        int number = 0;
        foreach (string line in text.Split('\n'))
        {
            number++;
            string[] words = line.Split("//")[0].Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
            if (words.Length > 0) lines.Add(new(file, number, words));
        }
        return lines;
    }

    /// <exception cref="FormatException">The line is shorter.</exception>
    public string Word(int index) => index < Words.Length ? Words[index] : throw Wrong($"\"{Keyword}\" needs {index} more words");

    public double Value(int index) => ParseValue(Word(index));

    public double ParseValue(string word) =>
        double.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out double value) ? value
            : throw Wrong($"\"{word}\" is no number");

    public int Whole(int index) => int.TryParse(Word(index), out int value) ? value : throw Wrong($"\"{Word(index)}\" is no whole number");

    /// <summary>All numbers behind the keyword.</summary>
    public int[] Wholes() => [.. Enumerable.Range(1, Math.Max(1, Words.Length - 1)).Select(Whole)];

    /// <summary>The name of an instrument that exists.</summary>
    public string Sound(string name) => Instruments.All.ContainsKey(name) ? name : throw Wrong($"there is no instrument \"{name}\"");

    public FormatException Wrong(string problem) => new($"{File}({Number}): {problem}");
}
