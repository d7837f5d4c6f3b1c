namespace Content.Music;

/// <summary>Phones and small speakers add both sides up: what is only wide must not vanish there.</summary>
public static class DrumCheck
{
    const double MostLost = 1.5;

    public static IEnumerable<string> Broken()
    {
        foreach (var (name, instrument) in Instruments.All)
            if (instrument is Drum && Lost(instrument) is > MostLost and var lost) yield return $"{name} loses {lost:0.0} dB on one loudspeaker";
    }

    /// <summary>How much weaker the sum of both sides is than the sides.</summary>
    public static double Lost(Instrument drum)
    {
        var sound = Player.Play(drum, 60, .25f, .8f, 1);
        double sides = 0, sum = 0;
        for (int i = 0; i < sound.Length; i++)
        {
            float left = sound.Left[i], right = sound.Right[i];
            sides += (left * left + right * right) / 2;
            sum += (left + right) * (left + right) / 4;
        }
        return Decibels.FromPower(sides) - Decibels.FromPower(sum);
    }
}
