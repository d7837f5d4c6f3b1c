using Content.Words;

namespace Content.Music;

/// <summary>Whether a sung title is understood: the listener that moves the instructors' lips names its vowels.</summary>
static class TitleListener
{
    const double Longest = .25;

    static readonly CueSettings Singer = new("", "", Throat: 1);

    /// <returns>How many vowels are sung, and how many are heard rightly when the friends sing alone and with the band.</returns>
    public static (int Sung, int Alone, int WithBand) Listen(Song song, Sheet sheet, Stereo heard)
    {
        (Note Note, char Vowel)[] notes = [.. from note in sheet.Part("voice").Where(note => note.Sung != null).DistinctBy(note => Math.Round(note.Beat, 2))
            let vowel = Kana.VowelOf(song.Words.AsSpan(0, Array.IndexOf(song.Sung, note.Sung) + 1))
            where vowel != null
            select (note, vowel.Value)];
        if (notes.Length == 0) return default;
        return (notes.Length, Understood(new SongMixer(song, sheet).Mix(only: "voice")), Understood(heard));

        int Understood(Stereo sound) => notes.Count(sung => Loudest(sound, Moments(sung.Note)) == sung.Vowel);

        // The vowel is held behind its consonant; nobody judges it by a single moment.
        double[] Moments(Note note) =>
            [.. new[] { .3, .5, .7 }.Select(share => song.TimeOf(note.Beat) + note.Late + share * Math.Min(Longest, note.Length * song.BeatSeconds))];
    }

    static char Loudest(Stereo sound, double[] moments)
    {
        var analyser = new VowelAnalyser { SilenceThreshold = -90 };
        var heard = moments.Select(moment => analyser.Hear(Speech(sound, moment), Singer)).ToArray();
        return new[]
        {
            (heard.Sum(v => v.A), 'a'), (heard.Sum(v => v.I), 'i'),
            (heard.Sum(v => v.U), 'u'), (heard.Sum(v => v.E), 'e'), (heard.Sum(v => v.O), 'o'),
        }
            .MaxBy(vowel => vowel.Item1).Item2;
    }

    /// <summary>What is heard round a moment. The singers are as bright as the game makes speech, so the listener takes them as they are.</summary>
    static float[] Speech(Stereo sound, double time)
    {
        float[] samples = new float[VowelAnalyser.Listened];
        double start = time * Tone.Rate - samples.Length / 2.0 * Tone.Rate / Sound.Rate;
        for (int i = 0; i < samples.Length; i++)
        {
            double place = Math.Clamp(start + (double)i * Tone.Rate / Sound.Rate, 0, sound.Length - 2);
            int before = (int)place;
            samples[i] = float.Lerp(sound.Left[before] + sound.Right[before], sound.Left[before + 1] + sound.Right[before + 1], (float)(place - before)) / 2;
        }
        return samples;
    }
}
