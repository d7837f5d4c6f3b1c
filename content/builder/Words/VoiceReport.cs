/*
 * Prints a row for each instructor: his speech against the loudest chorus of his songs, the spread
 * of his counts, and the voice nearest to his. Check measures all choruses and all voices before
 * the first row, because a row needs the songs and the other people too. Whatever is out of bounds
 * marks its row and sets the exit code, but the table still runs to its end.
 */
using Content.Music;
using Vemlo;

namespace Content.Words;

/// <summary>Measures whether the instructors are understood over the songs, and whether their counts come on the beat.</summary>
public static class VoiceReport
{
    /// <summary>
    /// Distance is in the units of VoicePitch, where 1 is just told apart, so voices may lie a
    /// little nearer than that.
    /// </summary>
    const double MostSpreadMs = 20, LeastDistance = .75;

    /// <summary>Where consonants live.</summary>
    static readonly double[] Octaves = [2000, 4000];

    /// <summary>Prints a table; the process ends with an error when something is out of bounds.</summary>
    public static void Check(string[] _)
    {
        var words = GameWords.Read();
        // Measured once per song and looked up by the music's id below, so each music with an
        // instructor among its singers must be among the songs heard.
        var choruses = SongReport.Heard().ToDictionary(heard => heard.Song.Id, heard => LoudestChorus(heard.Song, heard.Sound));
        Console.WriteLine("over music   how far his voice lies over his loudest chorus that has stepped back, dB at 2 and 4 kHz, with all sliders at\n"
            + "             the same height\nspread       of his counts around the beat, ms\npitch        median, Hz\n"
            + $"nearest      the voice most like his: 1 where pitch and size alone just tell them apart, {LeastDistance} at least\n\nvoice      over music    spread   pitch   nearest");
        // Counts are left out, and 40 lines are enough for a median. Whoever has no such recording
        // is missing here, which the loop takes as not recorded.
        var people = words.Spoken.All.Where(line => !line.IsOnBeat && File.Exists(SpokenLines.PathOf(line.Name))).GroupBy(line => line.Instructor)
            .ToDictionary(lines => lines.Key, lines => (Pitch: VoicePitch.MedianOf(lines.Take(40).Select(Decode)), Style: words.Voices[lines.Key]));
        // Goes through all written lines, not only the recorded ones, so that nobody without
        // recordings is passed over.
        foreach (var all in words.Spoken.All.GroupBy(line => line.Instructor))
        {
            var he = words.Rows.Characters.First(character => character.Id == all.Key);
            if (!people.TryGetValue(all.Key, out var his))
            {
                Console.WriteLine($"{he.AlphabetFirstName,-8}has not been recorded !");
                Environment.ExitCode = 1;
                continue;
            }
            SpokenLine[] lines = [.. all.Where(line => File.Exists(SpokenLines.PathOf(line.Name)))];
            // A song counts for each singer whose name stands in SingerName. At least one is
            // needed, as Max below throws on an empty list.
            var songs = words.Rows.Musics.Where(music => music.SingerName!.Contains(he.Name!)).Select(music => choruses[(int)music.Id]).ToArray();
            Stereo[] speech = [.. lines.Where(line => !line.IsOnBeat).Take(60).Select(line => AsPlayed(Decode(line), words.Voices[line.Instructor].Clarity))];
            double voice = Decibels.FromGain(WordRoom.VoiceVolume * SoundUtility.VoiceVolumeRate);
            double music = Decibels.FromGain(Sound.MusicBesideSpeech(1, SoundUtility.VoiceVolumeRate));
            // The files are measured as they are, so the game's gains are added in dB: speech at
            // -30 with -6, against a chorus at -34 with -10, lies 8 dB over it. Each octave may
            // have its loudest chorus in a different song.
            double[] over = [.. Octaves.Select((octave, i) =>
                Level(speech, Sound.Rate, octave) + voice - songs.Max(chorus => chorus[i]) - music)];
            // Without counts the single NaN passes through mean and spread.
            double[] beats = [.. lines.Where(line => line.IsOnBeat).Select(line => BeatMs(Decode(line))).DefaultIfEmpty(double.NaN)];
            // Deviation from his own mean, so an even delay costs nothing: 30, 40 and 50 ms give
            // 8.
            double mean = beats.Average(), spread = Math.Sqrt(beats.Average(beat => (beat - mean) * (beat - mean)));
            // Tuples compare by distance first, so the smallest brings the other's id along.
            var (distance, nearest) = people.Where(other => other.Key != all.Key).Min(other => (VoicePitch.Distance(his, other.Value), other.Key));
            string beat = double.IsNaN(spread) ? "no counts" : $"{spread:0}";
            // Written as a negation so that NaN, which fails every comparison, counts as wrong.
            bool isWrong = over.Min() < 0 || !(spread <= MostSpreadMs) || distance < LeastDistance;
            Console.WriteLine($"{he.AlphabetFirstName,-8}{over[0],8:0.0}{over[1],7:0.0}{beat,10}{his.Pitch,8:0}   {distance:0.00} "
                + $"{words.Rows.Characters.First(character => character.Id == nearest).AlphabetFirstName,-8}{(isWrong ? " !" : "")}");
            if (isWrong) Environment.ExitCode = 1;
        }
    }

    /// <returns>Per octave, the level that is highest.</returns>
    static double[] LoudestChorus(Song song, Stereo sound)
    {
        // With a Stretch above 0 every section is taken, not only choruses. Bars have four beats,
        // and a section that outlasts the sound is cut at its end.
        Stereo[] choruses =
        [
            .. song.Form.Where(s => s.IsChorus || song.Stretch > 0)
                .Select(s => sound.Part(At(s.FirstBeat), Math.Min(sound.Length, At(s.FirstBeat + s.Bars * 4)))),
        ];
        return [.. Octaves.Select(octave => choruses.Max(chorus => Level([chorus], Tone.Rate, octave)))];

        int At(double beat) => (int)(song.TimeOf(beat) * Tone.Rate);
    }

    static Stereo Decode(SpokenLine line) => Listener.Decode(File.ReadAllBytes(SpokenLines.PathOf(line.Name)));

    /// <summary>With the tone that the game gives to speech.</summary>
    static Stereo AsPlayed(Stereo line, float clarity)
    {
        // Whole steps only: Sound.Rate has to be a multiple of Speaker.Rate.
        const int times = Sound.Rate / Speaker.Rate;
        short[] samples = new short[line.Length * times];
        for (int i = 0; i < samples.Length; i++)
        {
            // The last sample has no successor and is held.
            float next = line.Left[Math.Min(i / times + 1, line.Length - 1)];
            samples[i] = (short)(float.Lerp(line.Left[i / times], next, i % times / (float)times) * short.MaxValue);
        }
        SpeechTone.Apply(samples, clarity);
        float[] played = [.. samples.Select(sample => sample / (float)short.MaxValue)];
        return new(played, played);
    }

    /// <summary>Mean power of an octave in dB, without the pauses.</summary>
    static double Level(IEnumerable<Stereo> sounds, int rate, double octave)
    {
        const int size = 2048;
        var blocks = new List<(double All, double Octave)>();
        double[] real = new double[size], imaginary = new double[size];
        foreach (var sound in sounds)
            for (int start = 0; start + size <= sound.Length; start += size)
            {
                for (int i = 0; i < size; i++)
                {
                    // The window fades both ends of the block, so that its edges don't spill power
                    // into other octaves. Left goes in as the real part and right as the imaginary
                    // one, so one transform covers both channels.
                    double window = .5 - .5 * Math.Cos(2 * Math.PI * i / size);
                    (real[i], imaginary[i]) = (sound.Left[start + i] * window, sound.Right[start + i] * window);
                }
                Spectrum.Transform(real, imaginary);
                double all = 0, inside = 0;
                // Starts at 1 to leave out the constant part. Bins k and size - k are the same
                // frequency, and only their sum gives the power of both channels.
                for (int k = 1; k < size; k++)
                {
                    double hertz = Math.Min(k, size - k) * (double)rate / size, power = real[k] * real[k] + imaginary[k] * imaginary[k];
                    all += power;
                    // Half an octave to each side: 2000 Hz takes in about 1414 to 2828.
                    if (Math.Abs(Math.Log2(hertz / octave)) < .5) inside += power;
                }
                blocks.Add((all, inside));
            }
        // Blocks more than 30 dB below the loudest are pauses. They are judged by their whole
        // power, so a block with few consonants still counts.
        double loudest = blocks.Max(block => block.All);
        return Decibels.FromPower(blocks.Where(block => block.All > loudest / 1000).Average(block => block.Octave));
    }

    /// <summary>When a word is heard as a beat: its first vowel swells.</summary>
    static double BeatMs(Stereo word)
    {
        const int hop = Speaker.Rate / 500;
        float[] voice = [.. word.Left];
        // The cutoff is scaled by the two rates so that it lies at 100 Hz in speech. Rumble below
        // it would pass for an early swell.
        Biquad.HighPass(100.0 * Tone.Rate / Speaker.Rate).Run(voice);
        double[] levels = [.. voice.Chunk(hop).Select(part => Math.Sqrt(part.Average(x => x * x)))];
        double[] smooth = [.. levels.Select((_, i) => levels[Math.Max(0, i - 2)..Math.Min(levels.Length, i + 3)].Average())];
        // Looks only at the first 100 steps of 2 ms, so a louder vowel later in the word doesn't
        // raise the bar.
        double vowel = smooth.Take(100).Max();
        return Array.FindIndex(smooth, level => level > vowel * .3) * 1000.0 * hop / Speaker.Rate;
    }
}
