namespace Content.Music;

/// <summary>
/// Arranged song to stereo sound, as long as the song list says; a loop goes on until its last notes are gone. Every fader is set
/// before anything is added up: how loud each note is has been measured, so the loudness of a part, of the tune against the rest and of
/// a chorus against a verse is known from the score.
/// </summary>
public sealed class Mixer
{
    const double Reference = -23, LoopTail = 4, TuneAhead = 2;
    const float DuckSeconds = .26f;
    static readonly double[] EnergyGain = [-2, -2, -1.8, -1.6, 0, .4];

    readonly Song song;
    readonly Sheet sheet;
    readonly List<Placed> placed = [];
    readonly Heard tune, rest;
    readonly int samples;

    /// <summary>What some parts add up to per 50 ms: to the ear, and where voices live.</summary>
    readonly record struct Heard(float[] Loudness, float[] Voice);

    /// <summary>A recording at its place in the song.</summary>
    readonly record struct Placed(Recording Recording, int At, float Gain, PartSettings Part, int Section, int Number);

    public Mixer(Song song, Sheet sheet)
    {
        (this.song, this.sheet) = (song, sheet);
        samples = (int)((song.IsLoop ? song.TimeOf(song.Bars * 4) + LoopTail : song.Seconds) * Tone.Rate);
        int hops = samples / Loudness.Hop + 1;
        (tune, rest) = (new(new float[hops], new float[hops]), new(new float[hops], new float[hops]));
        foreach (var stem in sheet.Stems) Record(stem);
    }

    public Stereo Mix(bool soft)
    {
        float[] tuneGain = RideTheFader(), sectionGain = FollowEnergy(tuneGain);
        float[] duck = DuckCurve();
        Stereo mix = new(samples), reverb = new(samples), echo = new(samples);
        // In the order of time, what is added to stays in the processor's cache.
        foreach (var one in placed.OrderBy(p => p.At))
        {
            var part = one.Part;
            var (left, right) = part.SidesOf(one.Number);
            float gain = one.Gain * sectionGain[one.Section] * (part.IsTune ? tuneGain[one.Section] : 1);
            left *= gain;
            right *= gain;
            mix.Add(one.Recording.Sound, left, right, one.At, duck, part.Duck);
            if (part.Reverb > 0) reverb.Add(one.Recording.Sound, left * part.Reverb, right * part.Reverb, one.At);
            if (part.Echo > 0) echo.Add(one.Recording.Sound, left * part.Echo, right * part.Echo, one.At);
        }
        Echo.Run(echo, song.BeatSeconds * .75, .34f);
        mix.Add(echo);
        reverb.Add(echo, .25f);
        Biquad.Run(reverb, Biquad.HighPass(240));
        Reverb.Run(reverb, soft ? 2.6f : 1.5f);
        mix.Add(reverb);
        foreach (var section in song.Form)
            if (section.IsBuild) Sweeps.Lift(mix, At(section.FirstBeat), At(section.FirstBeat + section.Bars * 4));
            else if (section.Opens) Sweeps.Open(mix, At(section.FirstBeat), At(section.FirstBeat + section.Bars * 4));
        return mix;
    }

    /// <summary>Plays a stem's notes and brings them together to the loudness of their part.</summary>
    void Record(Stem stem)
    {
        var part = PartSettings.Of(stem.Part);
        var player = new Player(song, stem.Part);
        float[] loudness = new float[tune.Loudness.Length];
        int first = placed.Count;
        foreach (var note in stem.Notes)
        {
            var recording = player.Play(note, out float gain);
            int at = Math.Max(0, (int)Math.Round((song.TimeOf(note.Beat) + note.Late - Instruments.All[note.Sound].Early) * Tone.Rate));
            placed.Add(new(recording, at, gain, part, song.Form.FindLastIndex(s => s.FirstBeat <= note.Beat + .01), placed.Count - first));
            AddUp(recording.Loudness, loudness, at, gain);
        }
        double trim = Instruments.All[stem.Notes[0].Sound].Trim;
        float level = Decibels.ToGain(Reference + part.Level + trim - Loudness.Of(loudness));
        for (int i = first; i < placed.Count; i++)
        {
            placed[i] = placed[i] with { Gain = placed[i].Gain * level };
            var heard = part.IsTune ? tune : rest;
            AddUp(placed[i].Recording.Loudness, heard.Loudness, placed[i].At, placed[i].Gain);
            AddUp(placed[i].Recording.Voice, heard.Voice, placed[i].At, placed[i].Gain);
        }
    }

    static void AddUp(float[] energies, float[] to, int at, float gain)
    {
        int hop = (at + Loudness.Hop / 2) / Loudness.Hop;
        for (int i = 0; i < energies.Length && hop + i < to.Length; i++) to[hop + i] += energies[i] * gain * gain;
    }

    /// <summary>Section by section, moves the tune until it stands just over everything else where voices live.</summary>
    float[] RideTheFader()
    {
        float[] gains = new float[song.Form.Count];
        for (int s = 0; s < gains.Length; s++)
        {
            var (from, to) = Hops(s);
            double over = Decibels.FromPower(tune.Voice[from..to].Sum()) - Decibels.FromPower(rest.Voice[from..to].Sum());
            gains[s] = song.Form[s].Tune == "-" ? s > 0 ? gains[s - 1] : 1 : Decibels.ToGain(Math.Clamp(TuneAhead - over, -5, 3));
        }
        return gains;
    }

    /// <summary>Louder with rising energy; choruses stand 3.6 to 5 LU over the verses, whatever plays in them.</summary>
    float[] FollowEnergy(float[] tuneGain)
    {
        float[] loudness = [.. rest.Loudness];
        for (int s = 0; s < tuneGain.Length; s++)
            for (var (hop, end) = Hops(s); hop < end; hop++) loudness[hop] += tune.Loudness[hop] * tuneGain[s] * tuneGain[s];
        double lift = Level(s => s.IsChorus) - Level(s => s.Energy == 3);
        double more = double.IsNaN(lift) ? 0 : Math.Clamp(lift, 3.6, 5) - lift;
        return [.. song.Form.Select(s => Decibels.ToGain(EnergyGain[s.Energy] + (s.IsChorus ? more : 0)))];

        double Level(Func<Section, bool> belongs) => song.Form
            .Where(s => belongs(s) && s.Tune != "-" && s.Bars >= 4)
            .Select(s => (Section: s, Hops: Hops(song.Form.IndexOf(s))))
            .Select(s => Loudness.Of(loudness[s.Hops.From..s.Hops.To]) + EnergyGain[s.Section.Energy])
            .DefaultIfEmpty(double.NaN).Average();
    }

    int At(double beat) => (int)(song.TimeOf(beat) * Tone.Rate);

    (int From, int To) Hops(int section)
    {
        var form = song.Form[section];
        return (At(form.FirstBeat) / Loudness.Hop, At(form.FirstBeat + form.Bars * 4) / Loudness.Hop);
    }

    /// <summary>1 at every bass drum, falling to 0: the breathing that makes room for the beat.</summary>
    float[] DuckCurve()
    {
        float[] duck = new float[samples];
        int length = (int)(DuckSeconds * Tone.Rate);
        foreach (var kick in sheet.Part("kick"))
            for (int i = 0, at = At(kick.Beat); i < length && at + i < samples; i++)
            {
                float rest = 1 - i / (float)length;
                duck[at + i] = Math.Max(duck[at + i], Math.Min(1, i / 90f) * rest * rest);
            }
        return duck;
    }
}
