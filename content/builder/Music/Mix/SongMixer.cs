namespace Content.Music;

/// <summary>
/// Arranged song to stereo sound, as long as the song list says; a loop goes on until its last notes are gone. Every fader is set
/// before anything is added up: how loud each note is has been measured, so the loudness of a part, of the tune against the rest and of
/// a chorus against a verse is known from the score.
/// </summary>
public sealed class SongMixer
{
    const double Reference = -23, LoopTail = 4, TuneAhead = 2;
    const float DuckSeconds = .26f;

    /// <summary>Per energy, how many LU a section may stand over the verses: breaks breathe, choruses lift, whatever plays in them.</summary>
    static readonly (double Least, double Most)[] Over = [(0, 0), (-6, -4), (-4, -2), (-1, 1), (3.8, 4.6), (4.2, 5)];

    /// <summary>Per energy, how wide the stage is.</summary>
    static readonly float[] Width = [1, 1, .9f, .9f, 1.15f, 1.2f];

    readonly Song song;
    readonly Sheet sheet;
    readonly List<Placed> placed = [];
    readonly Heard tune, rest;
    readonly int samples;

    /// <summary>What some parts add up to per 50 ms: to the ear, and where voices live.</summary>
    readonly record struct Heard(float[] Loudness, float[] Voice);

    /// <summary>A recording at its place in the song.</summary>
    readonly record struct Placed(PlayedNote Played, int At, float Gain, PartSettings Part, int Section, int Number);

    public SongMixer(Song song, Sheet sheet)
    {
        (this.song, this.sheet) = (song, sheet);
        samples = (int)((song.IsLoop ? song.TimeOf(song.Bars * 4) + LoopTail : song.Seconds) * Tone.Rate);
        int hops = samples / Loudness.Hop + 1;
        (tune, rest) = (new(new float[hops], new float[hops]), new(new float[hops], new float[hops]));
        foreach (var stem in sheet.Stems) Record(stem);
    }

    /// <param name="only">Leaves out all other parts; this one sounds as it does among them.</param>
    public Stereo Mix(string? only = null)
    {
        float[] tuneGain = RideTheFader(), sectionGain = FollowEnergy(tuneGain);
        float[] duck = DuckCurve();
        Stereo mix = new(samples), reverb = new(samples), echo = new(samples);
        // In the order of time, what is added to stays in the processor's cache.
        foreach (var one in placed.Where(one => only == null || one.Part == PartSettings.Of(only)).OrderBy(p => p.At))
        {
            var part = one.Part;
            var (left, right) = part.SidesOf(one.Number);
            float gain = one.Gain * sectionGain[one.Section] * (part.IsTune ? tuneGain[one.Section] : 1);
            left *= gain;
            right *= gain;
            mix.Add(one.Played.Sound, left, right, one.At, duck, part.Duck);
            if (part.Reverb > 0) reverb.Add(one.Played.Sound, left * part.Reverb, right * part.Reverb, one.At);
            if (part.Echo > 0) echo.Add(one.Played.Sound, left * part.Echo, right * part.Echo, one.At);
        }
        Echo.Run(echo, song.BeatSeconds * .75, .34f);
        mix.Add(echo);
        reverb.Add(echo, .25f);
        Biquad.Run(reverb, Biquad.HighPass(240));
        Reverb.Run(reverb, 3 * song.BeatSeconds);
        mix.Add(reverb);
        SetTheStage(mix);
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
            AddUp(placed[i].Played.Loudness, heard.Loudness, placed[i].At, placed[i].Gain);
            AddUp(placed[i].Played.Voice, heard.Voice, placed[i].At, placed[i].Gain);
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

    /// <summary>Moves whole sections until each is as loud against the verses as its energy says.</summary>
    float[] FollowEnergy(float[] tuneGain)
    {
        double[] levels = new double[tuneGain.Length];
        for (int s = 0; s < levels.Length; s++)
        {
            var (from, to) = Hops(s);
            float gain = tuneGain[s] * tuneGain[s];
            levels[s] = Loudness.Of([.. rest.Loudness[from..to].Zip(tune.Loudness[from..to], (other, sung) => other + sung * gain)]);
        }
        double verse = levels.Where((_, s) => song.Form[s].Energy == 3 && song.Form[s].Tune != "-").DefaultIfEmpty(levels.Average()).Average();
        return [.. song.Form.Select((section, s) =>
        {
            var (least, most) = Over[section.Energy];
            return Decibels.ToGain(Math.Clamp(levels[s] - verse, least, most) - levels[s] + verse);
        })];
    }

    /// <summary>Moves the sides together in quiet sections and apart in choruses, within some 50 ms.</summary>
    void SetTheStage(Stereo mix)
    {
        float width = Width[song.Form[0].Energy];
        for (int s = 0, i = 0; s < song.Form.Count; s++)
            for (int end = s + 1 < song.Form.Count ? At(song.Form[s + 1].FirstBeat) : mix.Length; i < end; i++)
            {
                width += (Width[song.Form[s].Energy] - width) * .0005f;
                mix.Widen(i, width);
            }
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
