using Content;
using Content.Words;

namespace Tests.Engine;

/// <summary>A line of an instructor, and when each of its vowels sounds: the speech synthesiser wrote it down.</summary>
public sealed record SpokenLine(string Name, (char Vowel, double From, double To)[] Vowels)
{
    const string Folder = "content/voices";

    public string Instructor => Name.Split('_')[1];

    /// <summary>As the game's own banks list it.</summary>
    public CueSettings Cue => new(Name, "Voices", Throat: SpokenLines.StyleOf(Name).Throat, Clarity: SpokenLines.StyleOf(Name).Clarity);

    public byte[] Sound => File.ReadAllBytes(Repository.PathOf($"{Folder}/{Instructor}/{Name}.ogg"));

    public static IEnumerable<SpokenLine> All => File.ReadLines(Repository.PathOf($"{Folder}/vowels.txt")).Select(line =>
    {
        string[] parts = line.Split(' ');
        return new SpokenLine(parts[0], [.. parts[1..].Select(part =>
        {
            string[] times = part[1..].Split('-');
            return (part[0], int.Parse(times[0]) / 1000.0, int.Parse(times[1]) / 1000.0);
        })]);
    });

    /// <summary>The line in which an instructor says this.</summary>
    public static SpokenLine Of(int instructor, string text)
    {
        var known = GameWords.Read().Spoken.All.Where(line => line.Instructor == instructor)
            .Join(All, line => line.Name, heard => heard.Name, (line, heard) => (line.Text, Line: heard)).ToArray();
        return known.FirstOrDefault(line => line.Text == text).Line ?? throw new KeyNotFoundException(
            $"It isn't known when the vowels of \"{text}\" sound, only those of: {string.Join(" ", known.Select(line => line.Text))}");
    }

    /// <summary>The vowel that sounds at a time, if one does.</summary>
    public char? VowelAt(double time)
    {
        foreach (var (vowel, from, to) in Vowels)
            if (time >= from && time < to) return vowel;
        return null;
    }
}
