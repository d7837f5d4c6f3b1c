namespace Content.Music;

/// <summary>Gives every song the same tone, density and loudness.</summary>
public static class Mastering
{
    /// <param name="lufs">The loudness to reach.</param>
    /// <param name="ceiling">For true peaks, in dB.</param>
    /// <param name="toneShare">How much of the difference to the target spectrum is taken out.</param>
    /// <param name="tone">How far each octave may lie over that spectrum, in dB.</param>
    /// <returns>What the tone correction had to do per octave in dB: over 4 an instrument is wrong.</returns>
    public static double[] Run(Stereo sound, double lufs, double ceiling, double toneShare, double[] tone)
    {
        CentreTheBass(sound);
        double[] correction = CorrectTone(sound, toneShare, tone);
        sound.Gain(-18 - Loudness.Measure(sound));
        Compress(sound);
        for (int round = 0; round < 3; round++)
        {
            double missing = lufs - Loudness.Measure(sound);
            if (round > 0 && Math.Abs(missing) < .12) break;
            sound.Gain(missing);
            if (round == 0) { SoftClip(sound.Left); SoftClip(sound.Right); }
            SongLimiter.Run(sound, ceiling);
        }
        return correction;
    }

    /// <summary>Nothing below 28 Hz, one side below 110: wide bass cancels on small speakers.</summary>
    static void CentreTheBass(Stereo sound)
    {
        float[] middle = sound.Left, side = sound.Right;
        for (int i = 0; i < sound.Length; i++) (middle[i], side[i]) = ((middle[i] + side[i]) * .5f, (middle[i] - side[i]) * .5f);
        Biquad.HighPass(28).Run(middle);
        Biquad.HighPass(110).Run(side);
        for (int i = 0; i < sound.Length; i++) (middle[i], side[i]) = (middle[i] + side[i], middle[i] - side[i]);
    }

    static double[] CorrectTone(Stereo sound, double share, double[] tone)
    {
        double[] wanted = [.. Spectrum.Deviation(sound).Zip(tone, (d, more) => Math.Clamp((more - d) * share, -6, 6))], gains = new double[10];
        // Neighbouring bands overlap: each takes only what the others leave.
        for (int round = 0; round < 20; round++)
            for (int octave = 1; octave < 10; octave++)
                gains[octave] += .7 * (wanted[octave] - Band(gains).Sum(band => band.DecibelsAt(Centre(octave))));
        Biquad.Run(sound, [.. Band(gains)]);
        return gains;

        static IEnumerable<Biquad> Band(double[] gains) =>
            Enumerable.Range(1, 9).Select(octave => Biquad.Peak(Centre(octave), 1.1, gains[octave]));
        static double Centre(int octave) => Math.Min(Spectrum.Octaves[octave], 14000);
    }

    /// <summary>5:3 over -15 dB, slow enough to let the drums through.</summary>
    static void Compress(Stereo sound)
    {
        const int step = 16;
        double power = 0, reduction = 0, follow = Share(.01, 1), attack = Share(.015, step), release = Share(.16, step);
        float gain = 1;
        for (int i = 0; i < sound.Length; i++)
        {
            float l = sound.Left[i], r = sound.Right[i];
            power += follow * ((l * l + r * r) * .5 - power);
            if (i % step == 0)
            {
                double wanted = Math.Min(0, (Decibels.FromPower(power) + 15) * -.4);
                reduction += (wanted < reduction ? attack : release) * (wanted - reduction);
                gain = Decibels.ToGain(reduction);
            }
            sound.Left[i] = l * gain;
            sound.Right[i] = r * gain;
        }

        static double Share(double seconds, int samples) => 1 - Math.Exp(-samples / (seconds * Tone.Rate));
    }

    static void SoftClip(float[] x)
    {
        const float knee = .72f, top = 1.12f;
        for (int i = 0; i < x.Length; i++)
        {
            float size = Math.Abs(x[i]);
            if (size > knee) x[i] = MathF.CopySign(knee + (top - knee) * Waves.Soft((size - knee) / (top - knee)), x[i]);
        }
    }
}
