namespace Content.Music;

/// <summary>Measures the finished recordings: a table for people who can't listen to everything.</summary>
public static class SongReport
{
    /// <summary>Of a hundred vowels, over all songs.</summary>
    const int UnderstoodAlone = 80, UnderstoodWithBand = 60;

    /// <summary>Heading, width of the column, and what it says.</summary>
    static readonly (string Heading, int Width, string Meaning)[] Columns =
    [
        ("song", -20, ""),
        ("key", -14, ""),
        ("bpm", 4, ""),
        ("length", 8, "seconds"),
        ("LUFS", 7, "loudness"),
        ("peak", 6, "true peak in dB"),
        ("lag", 5, "samples late after decoding"),
        ("width", 7, "left against right above 200 Hz: 1 is mono"),
        ("beats", 7, "heard within 10 ms by a blind onset detector"),
        ("tune", 6, "notes that are the strongest pitch around"),
        ("rise", 6, "chorus tune over verse tune, semitones"),
        ("lift", 6, "choruses over verses, LU"),
        ("sung", 11, "vowels of the title that are understood, alone and with the band, %"),
        ("tone", 11, "largest correction at mastering, dB"),
        ("rubs", 6, "beats with a semitone between parts"),
        ("KB", 6, ""),
        ("slots", 7, "exercises, and the fewest repetitions that fit"),
    ];

    /// <summary>Prints the table; the process ends with an error when something is out of bounds.</summary>
    /// <param name="names">Of the songs, or nothing for all.</param>
    public static void Check(string[] names)
    {
        string[] paths = [.. MusicRoom.Scores().Where(path => names.Length == 0 || names.Contains(Path.GetFileNameWithoutExtension(path)))];
        if (paths.Length < names.Length)
        {
            Console.Error.WriteLine($"Not all of these are scores: {string.Join(", ", names)}. A song is called like its file, without the ending.");
            Environment.ExitCode = 1;
            return;
        }
        Job[] jobs = [.. MusicRoom.Jobs().Where(job => paths.Contains(job.Sources[0]))];
        var products = new Workshop(Repository.Root, Repository.PathOf("build/cache")).Run(jobs);
        var rows = new (string Text, string[] Problems, (int Sung, int Alone, int WithBand) Title)[paths.Length];
        Parallel.For(0, paths.Length, i => rows[i] = Measure(SongReader.Read(paths[i]), products[i].Pack));

        foreach (var (heading, _, meaning) in Columns.Where(column => column.Meaning != "")) Console.WriteLine($"{heading,-8}{meaning}");
        Console.WriteLine('\n' + Row([.. Columns.Select(column => column.Heading)]));
        foreach (var (text, _, _) in rows) Console.WriteLine(text);
        int sung = Math.Max(1, rows.Sum(row => row.Title.Sung));
        int alone = 100 * rows.Sum(row => row.Title.Alone) / sung, withBand = 100 * rows.Sum(row => row.Title.WithBand) / sung;
        Console.WriteLine($"Of {sung} sung vowels {alone} % are understood alone, {withBand} % with the band.");
        string[] titles = names.Length == 0 && (alone < UnderstoodAlone || withBand < UnderstoodWithBand) ? ["The titles are hard to understand."] : [];
        string[] problems = [.. titles, .. rows.SelectMany(row => row.Problems), .. PitchCheck.Broken(), .. DrumCheck.Broken()];
        Console.WriteLine(problems.Length == 0 ? "All is well." : string.Join('\n', problems));
        Environment.ExitCode = problems.Length == 0 ? 0 : 1;
    }

    /// <summary>All songs as a player hears them.</summary>
    public static IEnumerable<(Song Song, Stereo Sound)> Heard()
    {
        Song[] songs = [.. MusicRoom.Scores().Select(SongReader.Read).Where(song => !song.IsLoop)];
        Job[] jobs = [.. MusicRoom.Jobs().Where(job => songs.Any(song => job.Sources[0] == song.Line.File))];
        var products = new Workshop(Repository.Root, Repository.PathOf("build/cache")).Run(jobs);
        foreach (var (song, product) in songs.Zip(products))
            if (product.Pack.TryGet($"songs/{song.Id}/song", AssetType.Sound, out var file)) yield return (song, Listener.Decode(file));
    }

    static string Row(string[] cells) =>
        string.Concat(cells.Zip(Columns, (cell, column) => column.Width < 0 ? cell.PadRight(-column.Width) : cell.PadLeft(column.Width)));

    static (string, string[], (int, int, int)) Measure(Song song, AssetPack pack)
    {
        pack.TryGet(song.IsLoop ? $"bgm/{song.Name}" : $"songs/{song.Id}/song", AssetType.Sound, out var file);
        var heard = Listener.Decode(file);
        var master = Master.Of(song);
        var sheet = Arranger.Arrange(song, Style.Read(song.Style));
        double loudness = Loudness.Measure(heard), peak = SongLimiter.TruePeak(heard), width = Listener.Correlation(heard);
        int lag = Listener.Lag(master.Sound, heard), beats = Listener.BeatsHeard(song, heard), tune = Listener.TuneHeard(song, sheet, heard);
        int octave = Enumerable.Range(1, 8).MaxBy(o => Math.Abs(master.ToneCorrection[o]));
        var room = song.Form.Exists(s => s.Exercise != Begins.Nothing) ? ChartRules.Measure(BeatChart.Of(song)) : null;
        var title = TitleListener.Listen(song, sheet, heard);
        string row = Row(
        [
            song.Name, song.Key.Name, $"{song.Tempo}", $"{heard.Seconds:0.0}", $"{loudness:0.0}", $"{peak:0.0}", $"{lag}", $"{width:0.00}",
            $"{beats} %", $"{tune} %", $"{SheetRules.Rise(sheet):0}", $"{Lift(song, heard):0.0}",
            title.Sung == 0 ? "" : $"{100 * title.Alone / title.Sung} / {100 * title.WithBand / title.Sung}",
            $"{master.ToneCorrection[octave]:0.0}@{Spectrum.Octaves[octave]:0}", $"{SheetRules.Clashes(song, sheet, out _):0.0}",
            $"{file.Length / 1024}", room == null ? "" : $"{room.Slots}, {room.FewestRepetitions}x",
        ]);
        return (row, [.. Problems().Select(problem => song.Line.Wrong(problem).Message)], title);

        IEnumerable<string> Problems()
        {
            double length = song.IsLoop ? song.Bars * 4 * song.BeatSeconds : song.Seconds;
            if (Math.Abs(loudness - master.Loudness) > .4) yield return $"{loudness:0.0} LUFS instead of {master.Loudness:0.0}";
            if (peak > -1) yield return $"true peaks reach {peak:0.0} dB";
            if (lag != 0) yield return $"{lag} samples late after decoding";
            if (Math.Abs(heard.Seconds - length) > .001) yield return $"lasts {heard.Seconds:0.000} s instead of {length:0.000}";
            if (beats < 90) yield return $"only {beats} % of the beats can be heard";
            if (tune < 70) yield return $"only {tune} % of the tune stands out";
            if (width < .1) yield return $"left and right have little in common ({width:0.00})";
        }
    }

    static double Lift(Song song, Stereo heard)
    {
        double lift = Level(s => s.IsChorus) - Level(s => s.Energy == 3);
        return double.IsNaN(lift) ? 0 : lift;

        double Level(Func<Section, bool> belongs) => song.Form.Where(s => belongs(s) && s.Tune != "-" && s.Bars >= 4)
            .Select(s => Loudness.Measure(heard.Part(At(s.FirstBeat), At(s.FirstBeat + s.Bars * 4)))).DefaultIfEmpty(double.NaN).Average();

        int At(double beat) => Math.Min(heard.Length, (int)(song.TimeOf(beat) * Tone.Rate));
    }
}
