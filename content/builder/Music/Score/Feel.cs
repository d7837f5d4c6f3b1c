namespace Content.Music;

/// <summary>What separates a player from a machine: accents, phrases that swell, swing and small lateness.</summary>
public sealed class Feel(Song song)
{
    // Loudness of the sixteenths of a beat: the beat leads, the "and" answers, the rest whisper.
    static readonly double[] DrumWeight = [1, .70, .86, .72], NoteWeight = [1, .84, .92, .86];

    // Kick and clap carry the beat that people move to: they are never late.
    static readonly Dictionary<string, double> MostLateMs = new()
    {
        ["kick"] = 0, ["clap"] = 0, ["fx"] = 0, ["riser"] = 0, ["roll"] = 0, ["snare"] = 1.5, ["hat"] = 3, ["ohat"] = 3, ["bass"] = 3,
    };

    readonly Random random = new(song.Seed);

    /// <param name="mark">x a hit, X an accent, o a ghost note.</param>
    public double Velocity(double beatInSection, char mark, bool drum)
    {
        double accent = mark switch { 'X' => 1.05, 'o' => .42, _ => .82 };
        double[] weight = drum ? DrumWeight : NoteWeight;
        double metric = mark == 'o' ? 1 : weight[(int)Math.Round(beatInSection * 4) & 3];
        double phrase = 1 + .03 * ((int)(beatInSection / 4) % 4 - 1.5);      // four bars lean forward, then breathe
        return accent * metric * phrase * (.96 + .08 * random.NextDouble());
    }

    /// <summary>Seconds around the grid, most often close to it, never over 5 ms.</summary>
    public double Late(string part)
    {
        double spread = random.NextDouble() + random.NextDouble() - 1;
        return spread * MostLateMs.GetValueOrDefault(part, 5) / 1000;
    }

    /// <summary>Delays every second sixteenth.</summary>
    public double Swing(double beat)
    {
        if (song.Swing == 0) return beat;
        double eighth = Math.Floor(beat * 2), within = beat * 2 - eighth, middle = .5 * (1 + song.Swing);
        return (eighth + (within <= .5 ? within * 2 * middle : middle + (within - .5) * 2 * (1 - middle))) / 2;
    }
}
