using System.Diagnostics;
using System.Text;

namespace Content.Words;

/// <summary>
/// Speaks the lines that have no sound file yet and removes the files that no line needs any more. "content/speak" calls it; the game
/// and the builder never do.
/// </summary>
public static class Speaker
{
    /// <summary>Counted up when every line has to be spoken anew.</summary>
    public const int Recipe = 1;

    /// <summary>Vowels are kept for one instructor: enough to test whether lips follow a voice.</summary>
    const int VowelInstructor = 15;

    public const string VowelFile = $"{SpokenLines.Folder}/vowels.txt";

    /// <param name="arguments">The voice and the folder of the dictionary for open_jtalk.</param>
    public static void Run(string[] arguments)
    {
        string voice = arguments[0], dictionary = arguments[1];
        var words = GameWords.Read();
        var lines = words.Spoken.All.ToDictionary(line => SpokenLines.PathOf(line.Name));
        foreach (int id in words.Voices.Keys)
        {
            string silence = SpokenLines.PathOf(SpokenLines.SilenceOf(id));
            Directory.CreateDirectory(Path.GetDirectoryName(silence)!);
            if (!File.Exists(silence)) Encode(new float[2 * VoiceLevel.Rate], silence);
            foreach (string file in Directory.EnumerateFiles(Path.GetDirectoryName(silence)!))
                if (file != silence && !lines.ContainsKey(file)) File.Delete(file);
        }

        string vowelFile = Repository.PathOf(VowelFile);
        var vowels = File.Exists(vowelFile) ? File.ReadLines(vowelFile).ToDictionary(line => line.Split(' ')[0]) : [];
        var todo = lines.Where(line => !File.Exists(line.Key) || line.Value.Instructor == VowelInstructor && !vowels.ContainsKey(line.Value.Name)).ToArray();
        int done = 0;
        Parallel.ForEach(todo, new() { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount / 2) }, next =>
        {
            var (path, line) = next;
            var speech = Synthesise(line, words.Voices[line.Instructor], voice, dictionary);
            VoiceLevel.Level(speech.Samples);
            Encode(speech.Samples, path);
            lock (vowels)
            {
                if (line.Instructor == VowelInstructor) vowels[line.Name] = $"{line.Name} {string.Join(' ', speech.Vowels)}";
                Console.Write($"\r{++done} of {todo.Length} lines spoken");
            }
        });
        var kept = words.Spoken.All.Where(line => line.Instructor == VowelInstructor).Select(line => vowels[line.Name]);
        File.WriteAllLines(vowelFile, kept.Order(StringComparer.Ordinal));
        Console.WriteLine(todo.Length == 0 ? "Every line has been spoken." : "");
    }

    /// <summary>The line without the silence around it, and its vowels with the milliseconds from and to which they sound.</summary>
    static (float[] Samples, List<string> Vowels) Synthesise(SpokenLine line, VoiceStyle style, string voice, string dictionary)
    {
        string sound = Path.GetTempFileName(), trace = Path.GetTempFileName();
        try
        {
            // Eight decibels less than usual keep loud words from being clipped; they are levelled afterwards.
            Call("open_jtalk", Encoding.UTF8.GetBytes(line.Text), "-x", dictionary, "-m", voice, "-fm", style.Pitch, "-a", style.Timbre,
                "-r", style.Speed, "-jf", style.Intonation, "-g", "-8", "-ow", sound, "-ot", trace);
            var sounds = File.ReadLines(trace).SkipWhile(l => l != "[Output label]").Skip(1).TakeWhile(l => l.Length > 0).Select(Sound.Parse).ToArray();
            if (sounds.Length < 3) throw new InvalidDataException($"Nothing can be said for \"{line.Text}\".");

            var all = ReadWave(sound);
            var heard = VoiceLevel.Heard(all);
            var samples = all[heard];
            Fade(samples, .005f, .04f);
            var vowels = sounds.Where(s => s.Name is "a" or "i" or "u" or "e" or "o").Select(s => $"{s.Name}{Milliseconds(s.Start)}-{Milliseconds(s.End)}");
            return (samples, vowels.ToList());

            int Milliseconds(float time) => Math.Max(0, (int)MathF.Round((time - heard.Start.Value / (float)VoiceLevel.Rate) * 1000));
        }
        finally
        {
            File.Delete(sound);
            File.Delete(trace);
        }
    }

    /// <summary>One sound of a line with its seconds. The trace counts time in ten millionths.</summary>
    readonly record struct Sound(string Name, float Start, float End)
    {
        public static Sound Parse(string label)
        {
            string[] parts = label.Split(' ');
            string name = parts[2].Split('-', 2)[1].Split('+', 2)[0];
            return new(name, long.Parse(parts[0]) / 1e7f, long.Parse(parts[1]) / 1e7f);
        }
    }

    static float[] ReadWave(string file)
    {
        const int header = 44;
        var bytes = File.ReadAllBytes(file);
        var samples = new float[(bytes.Length - header) / 2];
        for (int i = 0; i < samples.Length; i++) samples[i] = BitConverter.ToInt16(bytes, header + i * 2) / 32768f;
        return samples;
    }

    static void Fade(float[] samples, float inSeconds, float outSeconds)
    {
        int first = (int)(inSeconds * VoiceLevel.Rate), last = (int)(outSeconds * VoiceLevel.Rate);
        for (int i = 0; i < first; i++) samples[i] *= i / (float)first;
        for (int i = 0; i < last; i++) samples[^(i + 1)] *= i / (float)last;
    }

    static void Encode(float[] samples, string path)
    {
        var bytes = new byte[samples.Length * sizeof(float)];
        Buffer.BlockCopy(samples, 0, bytes, 0, bytes.Length);
        // "bitexact" leaves out dates and random numbers: the same line gives the same file.
        Call("ffmpeg", bytes, "-v", "error", "-y", "-f", "f32le", "-ar", $"{VoiceLevel.Rate}", "-ac", "1", "-i", "-",
            "-ar", "24000", "-c:a", "libvorbis", "-q:a", "0", "-cutoff", "10000", "-fflags", "+bitexact", "-flags:a", "+bitexact", "-f", "ogg", path + ".new");
        File.Move(path + ".new", path, overwrite: true);
    }

    static void Call(string program, byte[] input, params string[] arguments)
    {
        using var process = Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardInput = true, RedirectStandardError = true })!;
        process.StandardInput.BaseStream.Write(input);
        process.StandardInput.Close();
        string complaint = process.StandardError.ReadToEnd();
        process.WaitForExit();
        if (process.ExitCode != 0) throw new InvalidOperationException($"{program} failed: {complaint}");
    }
}
