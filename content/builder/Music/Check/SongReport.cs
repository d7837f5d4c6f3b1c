using System.Text;
using Engine;

namespace Content.Music;

/// <summary>Measures the finished recordings: a table for people who can't listen to everything.</summary>
public static class SongReport
{
    const string Legend = """
        peak   true peak in dB after decoding                                  lag    samples late after decoding
        width  left against right above 200 Hz: 1 is mono                      beats  heard within 10 ms by a blind onset detector
        lift   choruses over verses, LU                                        tune   over the rest where voices live, weakest section, dB
        rise   chorus tune over verse tune, semitones                          eq     largest tone correction at mastering, dB
        clash  beats with a semitone between parts                             slots  demonstrations and exercises in seconds, repetitions

        """;

    /// <summary>Prints the table and ends the process with an error when something is out of bounds.</summary>
    public static void Check(string[] names)
    {
        string[] paths = [.. MusicRoom.Scores().Where(path => names.Length == 0 || names.Contains(Path.GetFileNameWithoutExtension(path)))];
        var products = new Workshop(Repository.Root, Repository.PathOf("build/cache")).Run([.. MusicRoom.Jobs().Where(job => paths.Contains(job.Sources[0]))]);
        var rows = new (string Text, string[] Problems)[paths.Length];
        Parallel.For(0, paths.Length, i => rows[i] = Measure(SongReader.Read(paths[i]), products[i].Pack));
        string[] problems = [.. rows.SelectMany(row => row.Problems), .. PitchCheck.Broken()];
        Console.WriteLine(Legend);
        Console.WriteLine($"{"song",-20}{"id",4} {"key",-13}{"bpm",4}{"length",7}{"LUFS",7}{"peak",6}{"lag",4}{"width",6}{"beats",6}{"lift",5}{"tune",6}{"rise",5}{"eq",10}{"clash",6}{"KB",6}  slots");
        foreach (var (text, _) in rows) Console.WriteLine(text);
        Console.WriteLine(problems.Length == 0 ? "All is well." : string.Join('\n', problems));
        Environment.ExitCode = problems.Length == 0 ? 0 : 1;
    }

    static (string, string[]) Measure(Song song, AssetPack pack)
    {
        pack.TryGet(song.IsLoop ? $"bgm/{song.Name}" : $"songs/{song.Id}/song", AssetType.Sound, out var file);
        var heard = Listener.Decode(file);
        var master = Master.Of(song);
        var sheet = Arranger.Arrange(song, Style.Read(song.Style));
        double loudness = Loudness.Measure(heard), peak = Limiter.TruePeak(heard), width = Listener.Correlation(heard), lift = Lift(song, heard);
        int lag = Listener.Lag(master.Sound, heard), beats = Listener.BeatsHeard(song, heard);
        int octave = Enumerable.Range(1, 8).MaxBy(o => Math.Abs(master.ToneCorrection[o]));

        var row = new StringBuilder($"{song.Name,-20}{song.Id,4} {song.Key.Name,-13}{song.Tempo,4}{heard.Seconds,7:0.0}{loudness,7:0.0}{peak,6:0.0}{lag,4}{width,6:0.00}");
        row.Append($"{beats,5}%{lift,5:0.0}{master.TuneOverRest,6:0.0}{SheetRules.Rise(sheet),5:0}{master.ToneCorrection[octave],5:0.0}@{Spectrum.Octaves[octave],-4:0}");
        row.Append($"{SheetRules.Clashes(song, sheet, out _),6:0.0}{file.Length / 1024,6}");
        if (song.Form.Exists(s => s.Exercise != Begins.Nothing))
        {
            var room = ChartRules.Measure(BeatChart.Of(song));
            row.Append($"  {room.Slots}: {room.ShortestDemo:0}-{room.LongestDemo:0}, {room.ShortestExercise:0}-{room.LongestExercise:0}, {room.FewestRepetitions}x");
        }
        return (row.ToString(), [.. Problems().Select(problem => song.Line.Wrong(problem).Message)]);

        IEnumerable<string> Problems()
        {
            double wanted = master.Loudness, length = song.IsLoop ? song.Bars * 4 * song.BeatSeconds : song.Seconds;
            if (Math.Abs(loudness - wanted) > .4) yield return $"{loudness:0.0} LUFS instead of {wanted:0.0}";
            if (peak > -1) yield return $"true peaks reach {peak:0.0} dB";
            if (lag != 0) yield return $"{lag} samples late after decoding";
            if (Math.Abs(heard.Seconds - length) > .001) yield return $"lasts {heard.Seconds:0.000} s instead of {length:0.000}";
            if (beats < 90) yield return $"only {beats} % of the beats can be heard";
            if (width < .1) yield return $"left and right have little in common ({width:0.00})";
        }
    }

    static double Lift(Song song, Stereo heard)
    {
        double lift = Level(s => s.IsChorus) - Level(s => s.Energy == 3);
        return double.IsNaN(lift) ? 0 : lift;

        double Level(Func<Section, bool> belongs) => song.Form.Where(s => belongs(s) && s.Tune != "-" && s.Bars >= 4)
            .Select(s => Loudness.Measure(heard.Part((int)(song.TimeOf(s.FirstBeat) * Tone.Rate), Math.Min(heard.Length, (int)(song.TimeOf(s.FirstBeat + s.Bars * 4) * Tone.Rate)))))
            .DefaultIfEmpty(double.NaN).Average();
    }
}
