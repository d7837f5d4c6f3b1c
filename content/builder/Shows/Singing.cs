using Content.Motions;
using Content.Music;
using Content.Words;

namespace Content.Shows;

/// <summary>When the friends sing their song's title, and what their mouths do meanwhile.</summary>
sealed class Singing(Song song)
{
    /// <summary>Seconds in which a mouth takes its next shape.</summary>
    public const float Change = .07f;

    const string Closed = "closed";
    static readonly string[] Shapes = ["a", "i", "u", Closed, "e", "o"];

    /// <summary>Seconds of the song in which the title is sung once.</summary>
    public sealed record Phrase(double Start, double End, Note[] Notes);

    public IEnumerable<Phrase> Phrases => song.Words.Length == 0 ? [] : Arranger.Arrange(song, Style.Read(song.Style)).Part("voice")
        .OrderBy(note => note.Beat).Chunk(song.Words.Length)
        .Select(notes => new Phrase(song.TimeOf(notes[0].Beat), song.TimeOf(notes[^1].Beat + notes[^1].Length), notes));

    /// <summary>From a moment before the first syllable until the mouth is closed again.</summary>
    public AnimationClip Mouth(Phrase phrase)
    {
        var shapes = Shapes.ToDictionary(shape => shape, _ => new List<CurveKey> { new(0, 0) });
        for (int i = 0; i < phrase.Notes.Length; i++)
        {
            var note = phrase.Notes[i];
            float start = (float)(song.TimeOf(note.Beat) - phrase.Start) + Change;
            float end = start + (float)Math.Max(note.Length * song.BeatSeconds - Change, Change);
            var keys = shapes[Kana.VowelOf(song.Words.AsSpan(0, i + 1))?.ToString() ?? Closed];
            // For the same vowel again the mouth stays open.
            if (keys[^1].Time > start - Change) keys.RemoveAt(keys.Count - 1); else keys.Add(new(start - Change, 0));
            keys.AddRange([new(start, 1), new(end, .8f), new(end + Change, 0)]);
        }
        return new()
        {
            Name = "Singing", Length = (float)(phrase.End - phrase.Start) + 2 * Change,
            Values = [.. Faces.Sing(shapes.ToDictionary(shape => shape.Key, shape => new Curve(shape.Value)))],
        };
    }
}
