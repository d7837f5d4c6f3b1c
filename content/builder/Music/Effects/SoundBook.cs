namespace Content.Music;

/// <summary>
/// Interface sounds from text: "name layer + layer …". A layer is "voice notes-or-sweep milliseconds [dB] [@delay]"; notes are steps of
/// F major, the key of the page music, so that every sound is in tune with it.
/// </summary>
public static class SoundBook
{
    const int Rate = Tone.Rate, LongestSeconds = 5;
    static readonly Key FMajor = Key.Parse("F", "major");

    /// <returns>Per sound its name and the finished sound.</returns>
    /// <exception cref="FormatException">With file and line.</exception>
    public static IEnumerable<(string Name, Stereo Sound)> Read(string path)
    {
        foreach (var line in TextLine.Read(path))
        {
            Stereo sound;
            try
            {
                sound = Make(line);
            }
            catch (FormatException e) when (!e.Message.StartsWith(line.File))
            {
                throw line.Wrong(e.Message);
            }
            yield return (line.Keyword, sound);
        }
    }

    static Stereo Make(TextLine line)
    {
        var sum = new Stereo(LongestSeconds * Rate);
        double room = 0, level = 0, loop = 0;
        int seed = 1;
        foreach (string text in string.Join(' ', line.Words[1..]).Split(" + "))
        {
            var layer = line with { Words = text.Split(' ') };
            if (layer.Keyword == "room") room = layer.Value(1);
            else if (layer.Keyword == "level") level = layer.Value(1);
            else if (layer.Keyword == "loop") loop = layer.Value(1);
            else AddLayer(layer, sum, seed++);
        }
        if (room > 0) AddRoom(sum, (float)room);
        Biquad.Run(sum, Biquad.HighPass(60), Biquad.LowPass(11000));                  // nothing that hurts in headphones
        var sound = loop > 0 ? Fold(sum, (int)(loop * Rate)) : Trim(sum);
        Level(sound, level);
        return sound;
    }

    static void AddLayer(TextLine layer, Stereo sum, int seed)
    {
        string voice = layer.Keyword, what = layer.Word(1);
        double seconds = layer.Value(2) / 1000, level = 0, delay = 0;
        foreach (string option in layer.Words[3..])
            if (option[0] == '@') delay = layer.ParseValue(option[1..]) / 1000; else level = layer.ParseValue(option);
        float gain = Decibels.ToGain(level);
        int start = (int)(delay * Rate);
        if (voice is "sine" or "noise")
        {
            double[] ends = [.. what.Split('>').Select(layer.ParseValue)];
            sum.Add(Glide(voice == "noise", ends[0], ends[^1], seconds, seed), gain, start);
            return;
        }
        if (voice == "crowd") { sum.Add(Crowd.Cheer(seconds), gain, start); return; }
        var instrument = Instruments.All[layer.Sound(voice)];
        string[] notes = what.Split(',');
        for (int i = 0; i < notes.Length; i++)
        {
            if (notes[i] == ".") continue;
            double length = seconds * (i == notes.Length - 1 ? 2.5 : .95);            // the last one rings
            var note = Player.Play(instrument, Pitch(notes[i]), (float)length, notes[i] == "o" ? .5f : .85f, seed + i);
            sum.Add(note, gain, start + (int)(i * seconds * Rate));
        }

        int Pitch(string note) => note is "x" or "o" ? 60
            : Tune.Step(note[0]) is { } step ? FMajor.Pitch(step, FMajor.TonicChord)
            : throw layer.Wrong($"there is no note \"{note}\"");
    }

    /// <summary>A sine or a band of noise from one frequency to the other. Short ones are taps, long noises swell, long tones fade.</summary>
    static Stereo Glide(bool noise, double from, double to, double seconds, int seed)
    {
        bool tap = seconds < .04;
        int n = (int)(seconds * Rate);
        var sound = new Stereo(tap ? 3 * n : n);
        var random = new Noise(seed);
        var band = new SweptFilter();
        double turns = 0;
        for (int i = 0; i < sound.Length; i++)
        {
            double share = Math.Min(1, i / (double)n), hertz = from * Math.Pow(to / from, share);
            turns += hertz / Rate;
            if (noise && i % 16 == 0) band.Tune((float)hertz, 1.1f);
            double wave = noise ? 1.3 * band.BandPass(random.Next()) : Math.Sin(2 * Math.PI * turns) + .15 * Math.Sin(4 * Math.PI * turns);
            double shape = tap ? Math.Exp(-3.0 * i / n) : noise ? Math.Sin(Math.PI * share) : Math.Pow(1 - share, 1.3);
            sound.Left[i] = sound.Right[i] = (float)(.5 * wave * shape * Math.Min(1, i / 60.0));
        }
        return sound;
    }

    static void AddRoom(Stereo sound, float amount)
    {
        var room = sound.Part(0, sound.Length);
        Biquad.Run(room, Biquad.HighPass(300));
        Reverb.Run(room, .9);
        sound.Add(room, amount);
    }

    /// <summary>What sounds on after the end is heard at the beginning.</summary>
    static Stereo Fold(Stereo sound, int length)
    {
        var loop = new Stereo(length);
        for (int i = 0; i < sound.Length; i++)
        {
            loop.Left[i % length] += sound.Left[i];
            loop.Right[i % length] += sound.Right[i];
        }
        return loop;
    }

    static Stereo Trim(Stereo sound)
    {
        float quiet = sound.Peak() * .0015f;
        int end = sound.Length;
        while (end > 900 && Math.Abs(sound.Left[end - 1]) < quiet && Math.Abs(sound.Right[end - 1]) < quiet) end--;
        var trimmed = sound.Part(0, end);
        trimmed.FadeEnds(0, Math.Min(.25, trimmed.Seconds / 3));
        return trimmed;
    }

    /// <summary>What is heard often is quieter: -18 LUFS for taps, -17 for occasions, -14 for fanfares. Short peaks hurt more than
    /// they measure.</summary>
    static void Level(Stereo sound, double more)
    {
        double wanted = sound.Seconds < .45 ? -18 : sound.Seconds < 1.1 ? -17 : -14, highest = sound.Seconds < .45 ? -6 : -2;
        var padded = new Stereo(Math.Max(sound.Length, Rate / 2));
        padded.Add(sound);
        sound.Gain(Math.Min(wanted - Loudness.Measure(padded), highest - Decibels.FromGain(sound.Peak())) + more);
    }
}
