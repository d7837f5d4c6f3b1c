using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;

namespace Content.Words;

/// <summary>The two programs that speak: one knows how a Japanese text is read, the other gives it a voice.</summary>
/// <param name="voices">The folder of the voices.</param>
/// <param name="dictionary">The folder of the dictionary.</param>
public sealed class Synthesiser(string voices, string dictionary)
{
    const float TraceTime = 1e7f;

    string MainVoice => $"{voices}/main.htsvoice";

    /// <summary>The sounds of a text, each with all that decides how it is spoken.</summary>
    public string[] Read(string text)
    {
        string trace = Path.GetTempFileName();
        try
        {
            Programs.Call("open_jtalk", Encoding.UTF8.GetBytes(text), "-x", dictionary, "-m", MainVoice,
                "-r", "50", "-ow", "/dev/null", "-ot", trace);                          // it speaks as well, so let it be quick
            string[] labels = [.. File.ReadLines(trace).SkipWhile(line => line != "[Output label]").Skip(1).TakeWhile(line => line.Length > 0)
                .Select(line => line.Split(' ')[2])];
            return labels.Length >= 3 ? labels : throw new InvalidDataException($"Nothing can be said for \"{text}\".");
        }
        finally
        {
            File.Delete(trace);
        }
    }

    public Speech Speak(IEnumerable<string> labels, VoiceStyle style, params string[] options)
    {
        string folder = Directory.CreateTempSubdirectory("speech").FullName;
        try
        {
            File.WriteAllLines($"{folder}/labels", labels);
            string[] blend = style.Blend.Split(' ');
            string[] mixed = [];
            if (blend is [var other, var share])
            {
                string rest = Share(1 - decimal.Parse(share, CultureInfo.InvariantCulture));
                mixed = ["-m", $"{voices}/mei_{other}.htsvoice", "-i", "2", rest, share];
            }
            // Eight decibels less than usual keep loud words from being clipped; they are levelled afterwards.
            Programs.Call("hts_engine", [], ["-m", MainVoice, .. mixed, "-fm", style.Pitch, "-a", style.Timbre, "-r", style.Speed, "-jf", style.Intonation,
                "-g", "-8", .. options, "-ow", $"{folder}/sound", "-om", $"{folder}/shapes",
                "-of", $"{folder}/pitch", "-od", $"{folder}/times", $"{folder}/labels"]);
            return new([.. File.ReadLines($"{folder}/times").Where(line => line.Length > 0).Select(Parse)], ReadWave($"{folder}/sound"),
                ReadFloats($"{folder}/shapes"), ReadFloats($"{folder}/pitch"));
        }
        finally
        {
            Directory.Delete(folder, true);
        }
    }

    /// <summary>With a short consonant before the first vowel, and that one never whispered: people take it for the beat.</summary>
    public Speech SpeakAtOnce(string[] labels, VoiceStyle style)
    {
        const int frame = 50_000;
        labels = [.. labels.Select(Voice)];
        var sounds = Speak(labels, style).Sounds;
        int vowel = Array.FindIndex(sounds, sound => sound.IsSyllable);
        float time = 0;
        // The pace is in the times already.
        return Speak([.. labels.Select((label, i) =>
        {
            float start = time, length = sounds[i].End - sounds[i].Start;
            time += i < vowel && !sounds[i].IsSilence ? Math.Min(length, Speech.LongestConsonant) : length;
            return $"{Trace(start)} {Trace(time)} {label}";
        })], style with { Speed = "1" }, "-vp");

        // The first part of a label names the sound and its neighbours; whispered vowels are capitals.
        static string Voice(string label)
        {
            int end = label.IndexOf('/');
            return string.Concat(label[..end].Select(c => "AIUEO".Contains(c) ? char.ToLowerInvariant(c) : c)) + label[end..];
        }

        static long Trace(float seconds) => (long)MathF.Round(seconds * (TraceTime / frame)) * frame;
    }

    static string Share(decimal share) => share.ToString(CultureInfo.InvariantCulture);

    static SpokenSound Parse(string line)
    {
        string[] parts = line.Split(' ');
        string name = parts[2].Split('-', 2)[1].Split('+', 2)[0];
        return new(name, long.Parse(parts[0], CultureInfo.InvariantCulture) / TraceTime, long.Parse(parts[1], CultureInfo.InvariantCulture) / TraceTime);
    }

    static float[] ReadFloats(string file) => MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(file)).ToArray();

    static float[] ReadWave(string file)
    {
        const int header = 44;
        var samples = MemoryMarshal.Cast<byte, short>(File.ReadAllBytes(file).AsSpan(header));
        float[] result = new float[samples.Length];
        for (int i = 0; i < result.Length; i++) result[i] = samples[i] / 32768f;
        return result;
    }
}

/// <summary>One sound of a text and the seconds from and to which it is heard.</summary>
public readonly record struct SpokenSound(string Name, float Start, float End)
{
    public bool IsSilence => Name is "sil" or "pau";

    public bool IsVowel => Name is "a" or "i" or "u" or "e" or "o";

    /// <summary>What takes a beat of its own in Japanese: vowels, also whispered ones, and the last sound of "san".</summary>
    public bool IsSyllable => IsVowel || Name is "A" or "I" or "U" or "E" or "O" or "N";
}

/// <param name="Shapes">What the mouth does, <see cref="FramesPerSecond"/> times a second: a cepstrum of <see cref="ShapeSize"/> numbers.</param>
/// <param name="Pitch">As often; not above 0 where the throat is silent.</param>
public sealed record Speech(SpokenSound[] Sounds, float[] Samples, float[] Shapes, float[] Pitch)
{
    public const int FramesPerSecond = 200, ShapeSize = 35;

    /// <summary>Seconds before the first vowel of what is called on the beat.</summary>
    public const float LongestConsonant = .045f;

    /// <summary>Where a word must begin to be heard on the beat, whatever its first sound. A bare vowel swells as slowly as a consonant.</summary>
    public float BeatStart
    {
        get
        {
            int vowel = Array.FindIndex(Sounds, sound => sound.IsSyllable);
            return Sounds[vowel].Start - (vowel == 0 || Sounds[vowel - 1].IsSilence ? 0 : LongestConsonant);
        }
    }
}
