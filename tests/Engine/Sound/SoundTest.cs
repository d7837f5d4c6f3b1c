using System.Text;

namespace Tests.Engine;

/// <summary>Banks made of plain tones, and what is heard of them in the frames that a test steps.</summary>
public abstract class SoundTest : WorldTest, IDisposable
{
    static int banks;
    readonly string folder = Directory.CreateTempSubdirectory("vemlo-sound").FullName;

    protected SoundTest()
    {
        Sound.Close();
        // What the last test started dies away.
        Step(60);
        Recording = Sound.Record();
    }

    protected Recording Recording { get; }

    /// <summary>Frames heard so far.</summary>
    protected int Heard => Recording.Samples.Length / 2;

    public new void Dispose()
    {
        Recording.Dispose();
        Directory.Delete(folder, true);
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    protected SoundBank Bank(params (CueSettings Settings, ReadOnlyMemory<byte> Sound)[] cues)
    {
        string file = Path.Combine(folder, $"{banks++}");
        AssetPack bank = new(), waves = new();
        SoundBank.WriteList(bank, cues.Select(c => c.Settings));
        foreach (var (settings, sound) in cues) (settings.IsStreamed ? waves : bank).Add(settings.Name, AssetType.Sound, sound);
        File.WriteAllBytes(file, bank.ToBytes());
        File.WriteAllBytes(file + ".waves", waves.ToBytes());
        var loading = SoundBank.Register(file, file, file + ".waves");
        Loop.Wait(Frames.Until(() => loading.Status != BankStatus.Loading).AsTask());
        return loading;
    }

    /// <summary>
    /// A streamed sound is decoded while it plays. Steps may pass faster than that, so a test that listens for gaps waits for all of it first.
    /// </summary>
    protected static void AwaitWhole(Cue cue)
    {
        using var player = new CuePlayer { Cue = cue, StartTime = (int)(cue.Length * 1000) - 1 };
        var end = player.Prepare();
        Loop.Wait(Frames.Until(() => end.Status == PlaybackStatus.Playing).AsTask());
    }

    /// <summary>A sound whose every sample is the same, or follows from its frame.</summary>
    internal static byte[] Wav(double seconds, Func<int, float> left, Func<int, float>? right = null, int rate = Sound.Rate)
    {
        int frames = (int)(seconds * rate), channels = right == null ? 1 : 2;
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(Encoding.ASCII.GetBytes("RIFF"));
        writer.Write(36 + frames * channels * 4);
        writer.Write(Encoding.ASCII.GetBytes("WAVEfmt "));
        writer.Write(16);
        writer.Write((short)3);
        writer.Write((short)channels);
        writer.Write(rate);
        writer.Write(rate * channels * 4);
        writer.Write((short)(channels * 4));
        writer.Write((short)32);
        writer.Write(Encoding.ASCII.GetBytes("data"));
        writer.Write(frames * channels * 4);
        for (int i = 0; i < frames; i++)
        {
            writer.Write(left(i));
            if (right != null) writer.Write(right(i));
        }
        return stream.ToArray();
    }

    protected static void Step(int frames)
    {
        for (int i = 0; i < frames; i++) Loop.Step();
    }
}
