using NVorbis;

namespace Content.Music;

/// <summary>Hears what a player will really hear: the encoded file, decoded again.</summary>
public static class Listener
{
    const int Hop = 88;                                                             // 2 ms

    public static Stereo Decode(ReadOnlyMemory<byte> file)
    {
        using var reader = new VorbisReader(new MemoryStream(file.ToArray()));
        List<float> left = [], right = [];
        float[] buffer = new float[16384];
        for (int n; (n = reader.ReadSamples(buffer, 0, buffer.Length)) > 0;)
            for (int i = 0; i < n; i += reader.Channels)
            {
                left.Add(buffer[i]);
                right.Add(buffer[i + reader.Channels - 1]);
            }
        return new([.. left], [.. right]);
    }

    /// <summary>Samples by which the decoded sound is late, from a piece in the middle.</summary>
    public static int Lag(Stereo original, Stereo decoded)
    {
        int start = original.Length / 3, best = 0;
        double most = double.MinValue;
        for (int lag = -1100; lag <= 1100; lag++)
        {
            double sum = 0;
            for (int i = start; i < start + 12000; i += 3) sum += original.Left[i] * decoded.Left[Math.Min(decoded.Length - 1, i + lag)];
            if (sum > most) (most, best) = (sum, lag);
        }
        return best;
    }

    /// <summary>Correlation of left and right above 200 Hz: 1 is mono, under 0 falls apart on one loudspeaker.</summary>
    public static double Correlation(Stereo sound)
    {
        var high = sound.Part(0, sound.Length);
        Biquad.Run(high, Biquad.HighPass(200));
        double ll = 1e-9, rr = 1e-9, lr = 0;
        for (int i = 0; i < high.Length; i++)
        {
            ll += high.Left[i] * high.Left[i];
            rr += high.Right[i] * high.Right[i];
            lr += high.Left[i] * high.Right[i];
        }
        return lr / Math.Sqrt(ll * rr);
    }

    /// <summary>How many of a song's beats a stranger hears within 10 ms.</summary>
    public static int BeatsHeard(Song song, Stereo sound)
    {
        double[] onsets = [.. Onsets(sound)];
        int found = 0, beats = 0;
        foreach (var section in song.Form.Where(s => s.Energy >= 2))
            for (int beat = 0; beat < section.Bars * 4; beat++)
            {
                if (song.IsLastBar(section, beat / 4) && beat % 4 > 0) break;
                double time = song.TimeOf(section.FirstBeat + beat);
                beats++;
                if (onsets.Any(onset => Math.Abs(onset - time) < .010)) found++;
            }
        return 100 * found / Math.Max(1, beats);
    }

    /// <summary>Per cent of the tune's notes whose pitch, in any octave, is the strongest of all that sounds.</summary>
    public static int TuneHeard(Song song, Sheet sheet, Stereo sound)
    {
        const int size = 8192;
        double[] real = new double[size], imaginary = new double[size];
        int heard = 0, notes = 0;
        foreach (var note in sheet.Part("lead").Concat(sheet.Part("hook")))
        {
            double seconds = Math.Min(note.Length * song.BeatSeconds, .2);
            int start = (int)((song.TimeOf(note.Beat) + seconds * .6) * Tone.Rate) - size / 2;
            if (seconds < .09 || start < 0 || start + size > sound.Length) continue;
            for (int i = 0; i < size; i++)
            {
                real[i] = (sound.Left[start + i] + sound.Right[start + i]) * (.5 - .5 * Math.Cos(2 * Math.PI * i / size));
                imaginary[i] = 0;
            }
            Spectrum.Transform(real, imaginary);
            notes++;
            if ((Enumerable.Range(57, 36).MaxBy(Strength) - note.Pitch) % 12 == 0) heard++;
        }
        return 100 * heard / Math.Max(1, notes);

        // A pitch is as strong as its first six partials together.
        double Strength(int pitch)
        {
            double hertz = 440 * Math.Pow(2, (pitch - 69) / 12.0), sum = 0;
            for (int partial = 1; partial <= 6; partial++)
            {
                int near = (int)Math.Round(hertz * partial * size / Tone.Rate);
                double power = Enumerable.Range(near - 1, 3).Max(k => real[k] * real[k] + imaginary[k] * imaginary[k]);
                sum += Math.Pow(.75, partial) * Math.Pow(power, .3) * Math.Pow(hertz * partial, .3);
            }
            return sum;
        }
    }

    /// <summary>Moments where the bass or the treble jumps up by 3 dB or more, in seconds.</summary>
    static IEnumerable<double> Onsets(Stereo sound)
    {
        int count = sound.Length / Hop;
        double[] rise = new double[count];
        foreach (bool bass in (bool[])[true, false])
        {
            float[] x = [.. sound.Left.Zip(sound.Right, (l, r) => (l + r) * .5f)];
            (bass ? Biquad.LowPass(150) : Biquad.HighPass(2500)).Run(x);
            double[] level = new double[count];
            for (int i = 0; i < count * Hop; i++) level[i / Hop] += x[i] * x[i];
            for (int h = 0; h < count; h++) level[h] = 10 * Math.Log10(level[h] / Hop + 1e-7);
            int before = bass ? 10 : 5, after = bass ? 6 : 3;
            for (int h = before; h + after < count; h++)
            {
                double past = level[(h - before)..h].Max(), now = level[h..(h + after)].Average();
                rise[h] = Math.Max(rise[h], (now - past) * (bass ? .7 : 1));
            }
        }
        for (int h = 10; h + 10 < count; h++)
            if (rise[h] >= 3 && rise[h] > rise[(h - 10)..h].Max() && rise[h] >= rise[(h + 1)..(h + 11)].Max())
                yield return h * Hop / (double)Tone.Rate;
    }
}
