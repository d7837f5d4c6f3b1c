namespace Content.Music;

/// <summary>Measures the pitch of every instrument: a wrong filter delay or octave is easily written and hard to see.</summary>
public static class PitchCheck
{
    const int Size = 32768;

    /// <summary>Detuned clusters may be 12 cents off, because one of their voices wins.</summary>
    public static IEnumerable<string> Broken()
    {
        foreach (var (name, instrument) in Instruments.All)
            foreach (int pitch in (int[])[45, 57, 69, 81])
            {
                bool bass = name.EndsWith("bass") || name is "reese" or "tuba";
                if (instrument is Drum || bass != (pitch == 45)) continue;
                double cents = Cents(instrument, pitch);
                if (Math.Abs(cents) > 15) yield return $"{name} at {pitch}: {cents:+0;-0} cents";
            }
    }

    /// <summary>How far the first partial of a held note lies above the written pitch.</summary>
    public static double Cents(Instrument instrument, int pitch)
    {
        var sound = Player.Play(instrument, pitch, 1.5f, .8f, 1);
        double[] real = new double[Size], imaginary = new double[Size];
        int start = Tone.Rate / 10;                                                 // after the slide into the note
        for (int i = 0; i < Size; i++)
            real[i] = (sound.Left[start + i] + sound.Right[start + i]) * (.5 - .5 * Math.Cos(2 * Math.PI * i / Size));
        Spectrum.Transform(real, imaginary);
        double expected = 440 * Math.Pow(2, (pitch - 69) / 12.0 + instrument.Octave) * Size / Tone.Rate;
        int from = (int)(expected * .95), to = (int)(expected * 1.055) + 1;
        int top = Enumerable.Range(from, to - from + 1).MaxBy(Power);
        double a = Power(top - 1), b = Power(top), c = Power(top + 1), exact = top + .5 * (a - c) / (a - 2 * b + c);
        return 1200 * Math.Log2(exact / expected);

        double Power(int k) => Math.Log(real[k] * real[k] + imaginary[k] * imaginary[k] + 1e-20);
    }
}
