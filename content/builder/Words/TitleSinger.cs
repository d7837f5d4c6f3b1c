/*
 * Has the synthesiser speak all words of a song in one go, then deals the sounds out to the words
 * again by counting syllables, and stores one Syllable per word at the song's SungPath. Cut and
 * Shape have run for the whole song before Write is called, so a mismatch between words and sounds
 * throws without touching that file.
 */
using Content.Music;

namespace Content.Words;

/// <summary>Speaks what is sung in the songs and keeps only the shapes of the mouth; the score gives them their pitch.</summary>
static class TitleSinger
{
    static readonly VoiceStyle Style = new("0", "0.55", "0.9", "1", "normal 0.25");

    /// <summary>Characters that belong to the syllable before them.</summary>
    const string Small = "ゃゅょぁぃぅぇぉっャュョァィゥェォッ";

    public static void Speak(Synthesiser synthesiser)
    {
        var songs = MusicRoom.Scores().Select(SongReader.Read).Where(song => song.Words.Length > 0).ToArray();
        Parallel.ForEach(songs, song =>
        {
            Directory.CreateDirectory(Path.GetDirectoryName(song.SungPath)!);
            var speech = synthesiser.Speak(synthesiser.Read(string.Concat(song.Words)), Style);
            Syllable.Write(song.SungPath, [.. Cut(song, speech.Sounds).Select(sounds => Shape(speech, sounds))]);
        });
    }

    /// <summary>The sounds of each word.</summary>
    static IEnumerable<SpokenSound[]> Cut(Song song, SpokenSound[] all)
    {
        var sounds = all.Where(sound => !sound.IsSilence).ToArray();
        int at = 0;
        foreach (string word in song.Words)
        {
            int start = at;
            // Takes sounds until the word has as many syllables as characters that aren't small:
            // "きゃっと" needs two.
            for (int missing = word.Count(c => !Small.Contains(c)); missing > 0 && at < sounds.Length; at++)
                if (sounds[at].IsSyllable) missing--;
            // A small っ at the end isn't counted, so its sound would otherwise open the next word.
            if (at < sounds.Length && sounds[at].Name == "cl") at++;
            yield return start < at ? sounds[start..at] : throw song.Line.Wrong($"\"{word}\" can't be sung");
        }
        if (at < sounds.Length) throw song.Line.Wrong("not all of the words can be sung");
    }

    static Syllable Shape(Speech speech, SpokenSound[] sounds)
    {
        // Every second shape is enough.
        int first = Frame(sounds[0].Start), last = Frame(sounds[^1].End), vowel = Frame(sounds.First(sound => sound.IsSyllable).Start);
        var shapes = new List<float[]>();
        for (int frame = first; frame < last; frame += 2)
            shapes.Add([.. speech.Shapes.AsSpan(frame * Speech.ShapeSize, Syllable.Coefficients), speech.Pitch[frame] > 0 ? 1 : 0]);
        // Rounds up to the first kept shape that isn't before the vowel: 3 frames after the start
        // gives shape 2, which is frame 4.
        return new([.. shapes], (vowel - first + 1) / 2);

        static int Frame(float seconds) => (int)MathF.Round(seconds * Speech.FramesPerSecond);
    }
}
