using System.Globalization;

namespace Content.Words;

/// <summary>How an instructor's voice differs from the one that all share.</summary>
/// <param name="Pitch">Semitones.</param>
/// <param name="Timbre">Around 0.55; less sounds smaller, more sounds bigger.</param>
/// <param name="Speed">1 is the pace of the recordings.</param>
/// <param name="Intonation">How far the melody of speech swings; 1 is usual.</param>
/// <param name="Blend">"happy 0.35": how much of which other voice is mixed in; empty for none.</param>
public sealed record VoiceStyle(string Pitch, string Timbre, string Speed, string Intonation, string Blend)
{
    /// <summary>Decibels by which the game makes his consonants stronger. Nothing has to be spoken anew for it.</summary>
    public float Clarity { get; init; }

    /// <summary>The table of the instructors.</summary>
    public const string File = "content/words/characters.csv";

    /// <summary>How much higher than with the usual timbre the vowels lie, which the lips have to know.</summary>
    public float Throat => Width(.55f) / Width(float.Parse(Timbre, CultureInfo.InvariantCulture));

    /// <summary>The voice of each instructor.</summary>
    public static Dictionary<int, VoiceStyle> Read() => Of(SheetRow.ReadAll(File, System.IO.File.ReadAllText(Repository.PathOf(File)), new()));

    public static Dictionary<int, VoiceStyle> Of(IEnumerable<SheetRow> people) =>
        people.ToDictionary(
            p => p.Number("id"),
            p => new VoiceStyle(p["pitch"], p["timbre"], p["speed"], p["intonation"], p["blend"]) { Clarity = p.Number("clarity") });

    static float Width(float timbre) => (1 + timbre) / (1 - timbre);
}
